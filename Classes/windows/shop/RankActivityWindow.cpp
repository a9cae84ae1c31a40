/*
 * Runs a window whose four pages share one list: two pages of rewards out of local tables, the
 * current ranking from the server, and the rules, for which the list is hidden. Opening selects
 * the first page and sends a request; onArrived() then sets m_hasArrived, starts the countdown and
 * redraws the ranking if it is the page in view. The answer itself lies in rankings() and is read
 * through race(), which is used only once m_hasArrived is set. onClose() has the data cleaned.
 */
#include "windows/shop/RankActivityWindow.h"

#include "messages/Rankings.pb.h"
#include "state/RankingDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/MissionTables.h"
#include "ui/GotoLinks.h"
#include "ui/IconRows.h"
#include "ui/Texts.h"

namespace {

const engine::Color3B kChosen(191, 255, 248), kOther(128, 179, 236);
const char* const kButtons[] = {"Button_bt_0", "Button_bt_1", "Button_bt_2", "Button_bt_3"};
const char* const kTitles[] = {"Image_Title_0", "Image_Title_1", "Image_Title_2"};
constexpr int kDay = 86400;

const SC23314& race() {
    return rankings().getActivityRankData();
}

}  // namespace

RankActivityWindow::RankActivityWindow() : IWindow("RankActivityWindow") {
    comeBackBy(EventId::kShowRankActivity);
    handle({
        {EventId::kShowRankActivity, Opens,
         [this] {
             m_pages.select(RankRewards);
             ask();
         }},
        {EventId::kFightingRankArrived, WhileOpen, [this] { onArrived(); }},
        {EventId::kCloseRankActivity, WhileOpen, [this] { Destroy(); }},
        {EventId::kCloseLinkWindow, WhileOpen, [this] { Destroy(); }},  // from a hero's card
        {EventId::kLeaveForGood, WhileOpen,
         [this] {
             Destroy();
             VariableSystem::m_pMySelf->SetVariable(SettingKey::kLinkToLottery, true);
         }},
    });
}

void RankActivityWindow::onLoad() {
    // The templates come in the order of Page, since the update methods pass their page to fill()
    // as the number of the template.
    m_rows = GrowingList(
        TemplateList(*this, "ListView_Vertical",
                     {"Image_RankReward_Template", "Image_PowerReward_Template", "Image_Ranking_Template"}),
        GrowingList::kRarelyLong);
    m_pages = Tabs(*this, {std::begin(kButtons), std::end(kButtons)});
    m_pages.onSelect([this](int page) { updateShow(page); });
    for (const char* name : {"Panel_empty", "Button_Back"})
        bindClick(name, [] {
            returnThroughLink();
            PushEvent(EventId::kCloseRankActivity);
        });
    bindClick("Button_bt_4", [this] {
        constexpr int kLinksLeadAway = 5;
        // The hero's id comes with the answer, so until then a tap asks for it again.
        if (!m_hasArrived) return ask();
        PushEvent(EventId::kShowHeroView, race().showheroid(), kLinksLeadAway);
    });
    setShown("Image_AcivityTime", false);
    // The window object outlives its closing, which cleans the data, so each loading starts
    // without an answer.
    m_hasArrived = false;
}

void RankActivityWindow::ask() {
    send(CS23313());
    waitForReply();
}

void RankActivityWindow::onClose() {
    rankings().cleanData();
}

void RankActivityWindow::onArrived() {
    m_hasArrived = true;
    const Countdown left(race().actcountdown());
    setShown("Image_AcivityTime", left.isRunning());
    countDown("Image_AcivityTime", left, [this](int seconds) {
        // Whole days, rounded down: 200000 seconds give 2.
        setText("BitmapLabel_Day", seconds / kDay);
        setText("Label_LittleTime", clockText(seconds));
        if (seconds == 0) setShown("Image_AcivityTime", false);
    });
    // The other pages don't depend on the answer, and redrawing would clear their list and stop
    // its scrolling.
    if (m_pages.selected() == Ranking) updateShow(Ranking);
}

void RankActivityWindow::updateShow(int page) {
    for (int i = 0; i < int(std::size(kButtons)); ++i)
        setTextColor(kButtons[i], i == page ? kChosen : kOther);
    // There is no title for Rules, so on that page all three are hidden.
    for (int i = 0; i < int(std::size(kTitles)); ++i)
        setShown(kTitles[i], i == page);
    setShown("Label_NoPeople", false);
    setShown("Image_AcvitityRule", page == Rules);
    // The rows of the last page must go before the next ones are filled in from another template.
    m_rows.clear();
    m_rows.list()->stopScrolling();
    m_rows.list()->setVisible(page != Rules);
    if (page == RankRewards) updateType0();
    if (page == PowerRewards) updateType1();
    if (page == Ranking) updateType2();
}

void RankActivityWindow::updateType0() {
    const auto& rewards = *TDataManager<AcvitityFightingRankRewardData>::m_pMySelf;
    // Refers to the table itself and not to something local, so it stays valid if rows are filled
    // in later.
    const auto fillIn = [&rewards](const Form& row, int i) {
        const AcvitityFightingRankRewardData& reward = *rewards.GetDataByPos(unsigned(i));
        row.setText("BitmapLabel_Ranking_Value", rankText(reward.m_nId));
        showIcons(row, "Image_Reward_", reward.m_vecReward);
    };
    m_rows.fill(int(rewards.GetDataNumber()), fillIn, RankRewards);
}

void RankActivityWindow::updateType1() {
    const auto& rewards = *TDataManager<AcvitityFightingRewardData>::m_pMySelf;
    const auto fillIn = [&rewards](const Form& row, int i) {
        const AcvitityFightingRewardData& reward = *rewards.GetDataByPos(unsigned(i));
        row.setText("BitmapLabel_Power_Value", reward.m_nFighting);
        showIcons(row, "Image_Reward_", reward.m_vecReward);
    };
    m_rows.fill(int(rewards.GetDataNumber()), fillIn, PowerRewards);
}

void RankActivityWindow::updateType2() {
    if (!m_hasArrived) {  // a refusal doesn't say that nobody is there
        // Asks once more unless a request is under way. The rows come when onArrived() calls
        // updateShow() again.
        if (!isWaiting()) ask();
        return;
    }
    // The players are copied, as the answer may be cleaned or replaced while the rows still need
    // it. Index 0 is rank 1.
    const auto fillIn = [players = race().rankviews()](const Form& row, int i) {
        const PB_RankView& player = players[i];
        row.setText("BitmapLabel_Ranking_Value", i + 1);
        row.setFittingText("Label_Player_Name", player.name());
        row.setText("Label_Player_Lv", player.rolelevel());
        row.setText("Label_Player_Power", player.value());
    };
    m_rows.fill(race().rankviews_size(), fillIn, Ranking);
    setShown("Label_NoPeople", race().rankviews().empty());
}
