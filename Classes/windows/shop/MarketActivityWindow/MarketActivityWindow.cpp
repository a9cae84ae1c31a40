/*
 * Keeps the tabs and the pages in step with the shared data manager, which holds the selected
 * index and the refresh flags. A tap on a tab stores its index and asks for the details; when a
 * change event arrives, showPage makes the page of that tab's kind visible and lets it fill
 * itself. The pages are loaded in onLoad, which has to come before this. Between changes onTick
 * updates the times on the tabs and the countdown of the selected page.
 */
#include "windows/shop/MarketActivityWindow/MarketActivityWindow.h"

#include "state/MarketActivityDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/TimeSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/GotoLinks.h"
#include "ui/WindowTopTitle.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

using engine::Color3B;

namespace {

const Color3B kChosenName(119, 56, 0), kOtherName(201, 210, 244);
const Color3B kRunning(117, 135, 245), kNotYetOpen(219, 46, 0), kChosenTime(253, 255, 102);

}  // namespace

MarketActivityWindow::MarketActivityWindow() : IWindow("MarketActivityWindow") {
    // The place in this list is the tab's kind, by which page() looks it up: kind 3 finds the hero
    // page. Changing the order would show a tab with a page that reads another record.
    m_pages.push_back(std::make_unique<TimesActivityStruct>());
    m_pages.push_back(std::make_unique<AnnoucesActivityStruct>());
    m_pages.push_back(std::make_unique<GoodsActivityStruct>());
    m_pages.push_back(std::make_unique<HeroRecruitActivityStruct>());
    m_pages.push_back(std::make_unique<ExchangeActivityStruct>());
    m_pages.push_back(std::make_unique<SevenDaysShopActivityStruct>());
    m_pages.push_back(std::make_unique<VIPWeekShopActivityStruct>());
    m_pages.push_back(std::make_unique<TopUpSignActivityStruct>());

    fillScreen();
    comeBackBy(EventId::kShowMarketActivity);
    // Destroys the window without touching what LinkToSystem has saved for it, which the leave
    // event cleans first.
    const auto leaveAtOnce = [this] { Destroy(); };
    handle({
        {EventId::kShowMarketActivity, Opens, [this] { show(); }},
        {EventId::kMarketActivityChanged, WhileOpen, [this] { showPage(); }},
        {EventId::kMarketEntryChanged, WhileOpen, [this] { showPage(); }},
        {EventId::kLeaveMarketActivity, WhileOpen,
         [this] {
             LinkToSystem::m_pMySelf->cleanSaveWindows(LinkToSystem::kMarketActivity);
             Destroy();
         }},
        {EventId::kCloseMarketActivity, WhileOpen, leaveAtOnce},
        {EventId::kCloseMarketActivityInRuins, WhileOpen, leaveAtOnce},
        {EventId::kSaveMarketActivity, WhileOpen, [this] { saveForReturn(); }},
        {EventId::kSaveDayMissions, WhileOpen,  // the missions lie over it, and lead on
         [this] {
             LinkToSystem::m_pMySelf->saveWindow(LinkToSystem::kDayMissions, GetWindowName(),
                                                 EventId::kShowMarketActivity);
         }},
    });
}

// Defined here because the unique_ptr members need the whole Page class to delete it, and the
// window's header just declares it.
MarketActivityWindow::~MarketActivityWindow() = default;

// Ways in and out

void MarketActivityWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/MarketActivity_zi_huodong.png", [this] { leave(); },
        WindowTopTitle::Diamonds, WindowTopTitle::Gold);
    m_tabs = TemplateList(*this, "TabList");
    for (const auto& page : m_pages)
        page->load(*this);
    // A request left from an earlier opening would make the first SetData of a list page jump to
    // the top.
    marketActivities().m_bDetailRequested = false;
}

void MarketActivityWindow::onClose() {
    marketActivities().SaveViews();
    marketActivities().setTips();
    PushEvent(EventId::kRemindersChanged);
}

// With fresh tabs the first one's details have just come. Who returns through a link finds the page that he
// left, and what he has done elsewhere may have changed it.
void MarketActivityWindow::show() {
    LinkToSystem::m_pMySelf->arrive();
    // The flag has to be read before the next line clears it; otherwise each opening would count
    // as a return and ask for the details once more.
    const bool isReturn = !marketActivities().m_bPanelRefreshed;
    marketActivities().m_bPanelRefreshed = false;
    showTabs();
    showPage();
    if (isReturn) marketActivities().AskForDetail(marketActivities().m_nSelectedTab);
}

void MarketActivityWindow::leave() {
    if (returnThroughLink({LinkToSystem::kItemBag})) return;
    PushEvent(EventId::kLeaveMarketActivity);
    PushEvent(EventId::kShowLobby);
}

void MarketActivityWindow::saveForReturn() {
    LinkToSystem::m_pMySelf->beginJump(LinkToSystem::kMarketActivity, GetWindowName(),
                                       EventId::kShowMarketActivity);
}

void MarketActivityWindow::DealLeaveFor(int link) {
    followLink(link, kFromMarketActivity);
}

// The tabs

void MarketActivityWindow::showTabs() {
    m_tabs.fill(int(marketActivities().getTabs().size()),
                [this](const Form& row, int i) { showTab(row, i); });
}

void MarketActivityWindow::showTab(const Form& row, int index) {
    const MarketActivityDataManager::TabDataStruct& tab = marketActivities().getTabs()[size_t(index)];
    row.setImage("tabIcon", tab.m_strIcon);
    row.setShown("tabCornIcon", !tab.m_strCornerSign.empty());
    if (!tab.m_strCornerSign.empty()) row.setImage("tabCornIcon", tab.m_strCornerSign);
    row.setFittingText("tabName", tab.m_strLabel);
    row.bindClick("tabTemplate", [this, index] { onTabClick(index); });
}

// Without an answer the page stays, and its tab is the chosen one again.
void MarketActivityWindow::onTabClick(int index) {
    // Going from tab 2 to tab 5 sets the index to 5 at once. If no answer comes, 2 is put back and
    // the flag cleared, so that a later change does not count as the answer to this tap.
    const int before = marketActivities().m_nSelectedTab;
    marketActivities().m_nSelectedTab = index;
    marketActivities().m_bDetailRequested = true;
    marketActivities().ViewTab(index);
    marketActivities().AskForDetail(index);
    waitForReply([this, before] {
        marketActivities().m_nSelectedTab = before;
        marketActivities().m_bDetailRequested = false;
        showPage();
    });
    selectTab(index);
    showRedDots();
}

void MarketActivityWindow::selectTab(int index) {
    for (int i = 0; i < m_tabs.count(); ++i) {
        // The chosen tab is disabled, so a second tap on it does not ask again.
        m_tabs.row(i).setEnabled("tabTemplate", i != index);
        m_tabs.row(i).setTextColor("tabName", i == index ? kChosenName : kOtherName);
    }
}

void MarketActivityWindow::showRedDots() {
    const auto& tabs = marketActivities().getTabs();  // some may have ended since the rows were made
    // With six rows and five tabs left, rows 0 to 4 are updated and the last one keeps its mark.
    for (int i = 0; i < m_tabs.count() && i < int(tabs.size()); ++i)
        m_tabs.row(i).setShown("tabTip", tabs[size_t(i)].m_bHasRewardTip || tabs[size_t(i)].m_bNew);
}

// The pages

MarketActivityWindow::Page* MarketActivityWindow::page() {
    const auto& tabs = marketActivities().getTabs();
    const int selected = marketActivities().m_nSelectedTab;
    // An index outside the tabs gives null, as does an unknown kind, so callers test the result
    // before they use it.
    if (selected < 0 || selected >= int(tabs.size())) return nullptr;
    const int kind = tabs[size_t(selected)].m_nKind;
    return kind >= 0 && kind < int(m_pages.size()) ? m_pages[size_t(kind)].get() : nullptr;
}

void MarketActivityWindow::showPage() {
    selectTab(marketActivities().m_nSelectedTab);
    showRedDots();
    // Without a page for the tab the comparison fails for each one, and the window shows none.
    for (const auto& each : m_pages)
        each->widget()->setVisible(each.get() == page());
    if (page()) page()->SetData();
}

void MarketActivityWindow::onTick() {
    const auto& tabs = marketActivities().getTabs();
    // Opening times are in milliseconds, so the seconds are brought to that unit before they are
    // compared.
    const int64_t now = TimeSystem::GetCurrentSecond() * 1000;
    for (int i = 0; i < m_tabs.count() && i < int(tabs.size()); ++i) {
        const MarketActivityDataManager::TabDataStruct& tab = tabs[size_t(i)];
        m_tabs.row(i).setText("tabDesc", tab.GetSubName());
        m_tabs.row(i).setTextColor("tabDesc", i == marketActivities().m_nSelectedTab ? kChosenTime
                                              : now < tab.m_llOpenTime               ? kNotYetOpen
                                                                                     : kRunning);
    }
    if (page()) page()->UpdateSubName();
}
