/*
 * Shows the gift bags of the server, one page at a time, and always from the last answer kept in
 * the welfare data. Choosing a page only sends a request; kShowWelfare then leads to showPage,
 * which takes m_page from the answer and rebuilds first the page buttons and then the content.
 * Events that change what can be had lead back to sendReOpenMsg, so nothing is altered locally in
 * the hope that the server agrees. On the last page m_variant tells which of its two bags is
 * meant.
 */
#include "windows/shop/WelfareWindow/WelfareWindow.h"

#include <algorithm>

#include "engine/Log.h"
#include "messages/Gifts.pb.h"
#include "state/FunctionOpen.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "state/WelfareDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/WelfareTables.h"
#include "ui/FitText.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Times.h"

using namespace engine;

namespace {

// Functions and pages are matched by adding: Online is 23, Level 24 and OpenServer 25. A new page
// among the first three would shift this.
constexpr int kFirstFunction =
    23;  // of the first three pages, one after the other; the others are always open
constexpr int kFunctionPages = 3;
constexpr int kOpenServerGuide = 26;
constexpr int kPause = 10;  // seconds between two questions for the next gift
const Color3B kChosen(119, 56, 0), kOther(128, 179, 236);

const SC22902& panel() {
    return welfare().getWelfareData();
}

// The pages stand in the order of their gift bags. Two bags share the last page.
int pageOf(PB_GiftBagType bag) {
    // Bag types count from 1 and pages from 0, so type 2 is page 1. Every type from
    // people_normal_gift on is cut to that value and lands on the last page.
    return std::min(int(bag), int(people_normal_gift)) - 1;
}

bool isOpen(int page) {
    return page >= kFunctionPages || UtilityHelpFunction::isFunctionOpen(kFirstFunction + page);
}

}  // namespace

WelfareWindow::WelfareWindow() : IWindow("WelfareWindow") {
    // Opening and the closing of a reward lead to the first page. A change asks for the page on
    // display again, while a bought fund leads to the fund's page from wherever the player is.
    handle({
        {EventId::kShowWelfarePage, Opens, [this] { sendReOpenMsg(Online); }},
        {EventId::kWelfareRewardClosed, WhileOpen, [this] { sendReOpenMsg(Online); }},
        {EventId::kCloseWelfare, WhileOpen, [this] { Destroy(); }},
        {EventId::kShowWelfare, WhileOpen, [this] { showPage(); }},
        {EventId::kWelfareChanged, WhileOpen, [this] { sendReOpenMsg(m_page); }},
        {EventId::kGrowthFundBought, WhileOpen, [this] { sendReOpenMsg(GrowthFund); }},
    });
}

void WelfareWindow::onLoad() {
    m_page = Online;
    m_variant = people_normal_gift;
    // An empty list also means that no answer has been shown yet; sendReOpenMsg closes the window
    // on the strength of it.
    m_buttonPages.clear();
    m_pageButtons = TemplateList(*this, "ListView_PageBt",
                                 {"Button_Bt_0", "Button_Bt_1", "Button_Bt_2", "Button_Bt_3", "Button_Bt_4"});
    // The order matters: showGifts hands m_page to fill, and Online, Level and OpenServer are 0, 1
    // and 2 here as well.
    m_gifts = GrowingList(TemplateList(*this, "ListView_RewardList",
                                       {"Image_Item_Template_0", "Image_Item_Template_1",
                                        "Image_Item_Template_2", "Image_Item_Template_4"}),
                          kGiftPace);
    m_fundLevels = TemplateList(*this, "ListView_RewardHorizontal", {"Image_Item_Template_3"});
    for (const char* name : {"Panel_empty", "Button_Back"})
        bindClick(name, [] {
            GuideSystem::m_pMySelf->Next();
            PushEvent(EventId::kCloseWelfare);
        });
    setShownIfThere("Image_Item_Template_5", false);  // no page uses them
    setShownIfThere("Button_Bt_5", false);
    setShown("Image_WelfareTitle", false);
    for (const char* name : {"ListView_RewardHorizontal", "Panel_Fund_Special", "Panel_Fund_NotBuy",
                             "Panel_AllHasReward_Special"})
        setShown(name, false);
}

void WelfareWindow::onClose() {
    welfare().cleanData();
    PushEvent(EventId::kAskForReminders);
}

void WelfareWindow::onTick() {
    // Repeated on every tick, so that the list returns to its top however it is scrolled while a
    // guide is running.
    if (GuideSystem::m_pMySelf->IsGuiding()) m_pageButtons.list()->jumpToTop();
}

// The pages

void WelfareWindow::onPageBtnClick(int page) {
    // A tap on a button starts with the normal bag. Other ways of asking for the last page keep
    // the bag that was looked at.
    m_variant = people_normal_gift;
    if (page < kFunctionPages && !isOpenOrTell(kFirstFunction + page)) return;
    sendReOpenMsg(page);
}

void WelfareWindow::sendReOpenMsg(int page) {
    // The button is marked before the answer is there, but m_page still names the page on display
    // until showPage runs.
    updatePageBtClick(page);
    CS22901 request;
    // Page and bag type differ by one, so Level, page 1, asks for type 2. The last page has two
    // types and needs m_variant instead.
    request.set_giftbagtype(page == AllPeople ? PB_GiftBagType(m_variant) : PB_GiftBagType(page + 1));
    send(request);
    waitForReply([this] {  // the page stays, and with it whose gifts it shows
        if (m_buttonPages.empty()) return PushEvent(EventId::kCloseWelfare);  // there is none yet
        // The request may have been for the other bag, so the variant is taken back from the
        // answer that is still on display.
        if (m_page == AllPeople) m_variant = panel().giftbagtype();
        // Takes back the mark that was set when the request went out.
        updatePageBtClick(m_page);
    });
}

void WelfareWindow::showPage() {
    // Must come first, since the buttons and the content are both chosen by m_page.
    m_page = pageOf(panel().giftbagtype());
    updatePageBt();
    updatePageInfo();
    GuideSystem::m_pMySelf->Next();
    const bool hasFirstGifts = localPlayer().getHeartUpdateTag().hasOpenerServerReward;
    // StartGuide stands last in the condition because it acts: it is reached only on an open
    // OpenServer page with gifts waiting.
    if (m_page == OpenServer && hasFirstGifts && isOpen(OpenServer) &&
        GuideSystem::m_pMySelf->StartGuide(kOpenServerGuide))
        log("GuideSystem::GUIDE_TYPE_OPENSEVERGIFT  true");
}

bool WelfareWindow::isOffered(int page) const {
    const auto& bags = panel().giftbagstates();
    // For the last page it is enough that one of its two bags is enabled.
    return isOpen(page) && std::any_of(bags.begin(), bags.end(), [page](const PB_GiftBagState& bag) {
               return pageOf(bag.giftbagtype()) == page && bag.labelenable();
           });
}

bool WelfareWindow::hasGifts(int page) const {
    const auto& bags = panel().giftbagstates();
    return isOpen(page) && std::any_of(bags.begin(), bags.end(), [page](const PB_GiftBagState& bag) {
               return pageOf(bag.giftbagtype()) == page && bag.hasgifts();
           });
}

void WelfareWindow::updatePageBt() {
    m_buttonPages.clear();
    // Pages that aren't offered leave no gap among the buttons, so a button's index is not its
    // page. Without Level, button 1 stands for page 2, and m_buttonPages keeps that link.
    for (int page = Online; page < Count; ++page)
        if (isOffered(page)) m_buttonPages.push_back(page);
    m_pageButtons.fill(m_buttonPages, [this](const Form& button, int i) {
        const int page = m_buttonPages[size_t(i)];
        button.setShown("Image_Tag", hasGifts(page));
        ::bindClick(button.widget(), [this, page] { onPageBtnClick(page); });
    });
    updatePageBtClick(m_page);
}

void WelfareWindow::updatePageBtClick(int page) {
    for (int i = 0; i < m_pageButtons.count(); ++i) {
        // Relies on m_buttonPages having an entry for each button; updatePageBt fills both
        // together. The chosen button is disabled, so that a second tap doesn't ask for the same
        // page again.
        const bool isChosen = m_buttonPages[size_t(i)] == page;
        ::setEnabled(m_pageButtons.row(i).widget(), !isChosen);
        m_pageButtons.row(i).setTextColor("Label_Item_Name", isChosen ? kChosen : kOther);
    }
}

void WelfareWindow::updatePageInfo() {
    // The pictures count from 1: page 0 has the one that ends in 01.
    setImage("Image_WelfareTitle",
             formatText("ql_resource/image/WelfareTitle/WelfareTitle_tip_fuli_0%d.png", m_page + 1));
    setShown("Image_WelfareTitle", true);
    m_gifts.clear();
    m_fundLevels.clear();
    setShown("ListView_RewardList", m_page != GrowthFund);
    for (const char* name : {"ListView_RewardHorizontal", "Panel_Fund_Special", "Panel_Fund_NotBuy",
                             "Panel_AllHasReward_Special"})
        setShown(name, false);
    // An empty countdown under the name that showOnlineGifts uses takes the place of the old one.
    // Left running, it would ask for Online and pull the player away from another page.
    countDown("next gift", Countdown(), [](int) {});
    switch (m_page) {
        case Online:
            return showOnlineGifts();
        case Level:
            return showGifts(idsOfTable<GiftLevelData>(), "BitmapLabel_Level", &GiftLevelData::m_nLevel);
        case OpenServer:
            return showGifts(idsOfTable<GiftOpenServerData>(), "BitmapLabel_Open_Day",
                             &GiftOpenServerData::m_nDay);
        case GrowthFund:
            return showGrowthFund();
        case AllPeople:
            return showAllPeople();
    }
}

// Gifts

template <class Data>
void WelfareWindow::showGifts(const std::vector<int>& ids, const char* label, int Data::*condition) {
    const std::vector<WelfareItemData> gifts = welfareItems(ids);
    // Captures by value, because rows of a growing list may be built after this method has
    // returned, when its locals are gone.
    const auto showGift = [=](const Form& row, int i) {
        const WelfareItemData& gift = gifts[size_t(i)];
        const Data& data = *TDataManager<Data>::m_pMySelf->GetDataByID(gift.m_nId);
        // The member pointer picks the column that holds the condition: minutes, a level or a day,
        // depending on the table.
        row.setText(label, data.*condition);
        // Not every template has this mark, hence the search that may find nothing.
        if (Widget* mark = row.findIfThere("Image_Level_Fix_0")) placeInRow({row.find(label), mark}, 0);
        showIcons(row, "Image_item_", data.m_vecReward);
        showGiftState(row, gift, [this, id = gift.m_nId] { onRecvReward(id); });
        if (m_page == Online) showWaiting(row, gift.m_nId);
    };
    m_gifts.fill(int(gifts.size()), showGift, m_page);
}

void WelfareWindow::showOnlineGifts() {
    showGifts(WelfareDataManager::getOnlineIdsByLevel(panel().playerloginlevel()), "BitmapLabel_Time",
              &GiftOnlineData::m_nMinutes);
    if (!panel().has_nextgiftreceivetime()) return;
    // The time of a gift that he hasn't taken may have passed long ago: it is asked for, but not on and on.
    const int64_t left = panel().nextgiftreceivetime().revgiftcountdown();
    // With 90000 milliseconds left the label starts at 01:30, and the page is asked for when they
    // are over. With 0 or less m_pause sets the wait, so that an answer that stays the same can't
    // cause one request after another.
    countDown(
        "next gift", Countdown(left > 0 ? left : m_pause.milliseconds()),
        [this, left](int seconds) {
            // The label is held weakly and may be missing: its row may not be built yet, or be
            // gone already.
            if (m_nextGift)
                m_nextGift->setString(utility::time::to_format_time(left > 0 ? seconds : 0, "mm:ss"));
        },
        [this] {
            // Set before the request, so that the answer to it already finds the pause.
            m_pause = Countdown::ofSeconds(kPause);
            sendReOpenMsg(Online);
        });
}

// These gifts come by themselves. The next one says how long it takes.
void WelfareWindow::showWaiting(const Form& row, int giftId) {
    const bool isNext = panel().has_nextgiftreceivetime() && panel().nextgiftreceivetime().giftid() == giftId;
    placeInRow({row.find("BitmapLabel_Time"), row.find("Image_Time_Min")});
    row.setShown("Image_CannotGet", false);
    row.setShown("Label_Need_Time", isNext);
    // Rows come one by one, so the running countdown picks up its label here as soon as the row
    // exists.
    if (isNext) m_nextGift = row.find<Text>("Label_Need_Time");
}

void WelfareWindow::onRecvReward(int giftId) {
    CS22903 request;
    // The same rule as in sendReOpenMsg, but with the page on display, since the gift was tapped
    // there.
    request.set_giftbagtype(m_page == AllPeople ? PB_GiftBagType(m_variant) : PB_GiftBagType(m_page + 1));
    request.set_giftid(giftId);
    send(request);
}
