/*
 * Turns events, taps and ticks into calls on the pages of the hero screen, and keeps what they
 * share: the selected hero and the open tab. The constructor lists the events, onLoad loads the
 * pages and binds the buttons, and an opening event then fills the bag before a tab is shown. Taps
 * enter by tapTab, which checks and may wait for news; showTab makes the change, sliding the
 * panels and refreshing the page that comes in. While the window is loaded, a check for a vanished
 * hero precedes each event and new red dots follow it.
 */
#include "windows/hero/HeroWindow/HeroWindow.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/AwakeTables.h"
#include "tables/ItemTables.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

constexpr float kSlide = 0.15f;
constexpr int kDeepLight = 2501;
constexpr int kInjectGuide = 57;

struct TabRow {
    HeroTab tab;
    int function;
    const char* dot;
};
// Unions has no row: tapTab finds nothing to check for it, and bindTabs binds its three buttons
// separately.
const TabRow kTabs[] = {
    {HeroTab::LevelUp, FunctionId::HeroLevel, "herobag/tishi/levelup"},
    {HeroTab::Skills, FunctionId::HeroSkill, "herobag/tishi/skill"},
    {HeroTab::Stars, FunctionId::HeroStar, "herobag/tishi/upstar"},
    {HeroTab::Advance, FunctionId::HeroAdvance, "herobag/tishi/upadv"},
    {HeroTab::Awakening, FunctionId::Awakening, "herobag/tishi/awake"},
};

// The layout names the menu buttons by the number of the tab, so the values of HeroTab can't
// change without the layout.
std::string buttonOf(HeroTab tab) {
    return "herobag/menu/" + std::to_string(int(tab));
}

}  // namespace

HeroWindow::HeroWindow() : IWindow("HeroWindow") {
    fillScreen();
    // kReopenHeroes below reads these two back. They are kept apart from m_tab because onClose
    // resets that one.
    comeBackBy(EventId::kReopenHeroes, [this] {
        m_savedTab = m_tab;
        m_savedPlace = m_bag.place();
    });
    handle({
        {EventId::kShowHeroes, Opens, [this](const Params& params) { open(params.number(0)); }},
        {EventId::kShowHeroesAtUnions, Opens,
         [this] {
             m_levelPage.show();
             m_bag.fill();
             showTab(HeroTab::Unions);
         }},
        {EventId::kReopenHeroes, Opens,
         [this] {
             m_levelPage.show();
             m_bag.restore(m_savedPlace);
             returnTo(m_savedTab);
         }},
        {EventId::kShowAwakeChallenge, Opens, [this] { openAwakeChallenge(); }},
        {EventId::kCloseHeroes, WhileOpen,
         [this] {
             PushEvent(EventId::kCloseAwakeChallenge);
             Destroy();
         }},

        {EventId::kPlayerChanged, WhileOpen},  // the red dots follow every event
        {EventId::kHeroChanged, WhileOpen, [this] { m_sheet.rollExperience(); }},
        {EventId::kHeroSkillChanged, WhileOpen,
         [this](const Params& params) { m_skillPage.showSkill(params.number(0)); }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { onItemsChanged(); }},
        {EventId::kHeroItemUsed, WhileOpen},

        {EventId::kHeroStarRaised, WhileOpen, [this] { m_starPage.rise(); }},
        {EventId::kStarShown, WhileOpen,
         [this] {
             m_starPage.finishRise();
             onGrown();
         }},
        {EventId::kHeroAdvanced, WhileOpen, [this] { PushEvent(EventId::kShowGrowth, "1", "1", m_heroId); }},
        {EventId::kAdvanceShown, WhileOpen,
         [this] {
             // onGrown leaves the star and advance pages alone, so this page is refreshed
             // separately.
             onGrown();
             m_advancePage.show();
         }},
        {EventId::kAwakePanelChanged, WhileOpen,
         [this] {
             // Set before tapTab, which otherwise would push this same event again instead of
             // opening the tab. The wish stays until the window closes, so later news brings the
             // player back to this tab too, unless another hero than the lead is selected, the
             // unions are shown or the skill groups are open.
             m_isAwakeReady = true;
             const bool isWanted = m_wantsAwakening || m_tab == HeroTab::Awakening;
             if (isWanted && isLead() && m_tab != HeroTab::Unions && !m_groups.isOpen())
                 tapTab(HeroTab::Awakening);
         }},
        {EventId::kAwakeChallengeDone, WhileOpen, [this] { m_awakePage.show(); }},
        {EventId::kAwakened, WhileOpen, [this] { m_awakePage.awaken(); }},
        {EventId::kAwakeShown, WhileOpen, [this] { m_awakePage.finishAwaken(); }},
        {EventId::kSkillGroupChosen, WhileOpen, [this] { m_groups.onSaved(); }},
    });
}

void HeroWindow::OnEventHandler(int id, EventParams& params) {
    // First, so that the handlers don't work on a hero who has gone. IsLoad is asked again
    // afterwards, as a handler may have opened or destroyed the window.
    if (IsLoad()) leaveLostHero();
    IWindow::OnEventHandler(id, params);
    if (IsLoad()) showRedDots();
}

// The shown hero may leave the bag, decomposed or sent away: the tab about him closes, and the first of the
// others comes.
void HeroWindow::leaveLostHero() {
    if (m_heroId == 0 || hero()) return;
    // With 0 in it, an id after fill() proves that the bag has selected somebody; still 0 means
    // that nobody is left, and the lobby comes. The tab closes last, because its buttons depend on
    // the new hero. If he is the lead, showHero may have closed the level tab already.
    m_heroId = 0;
    m_bag.fill();
    if (m_heroId == 0) return PushEvent(EventId::kShowLobby);
    if (m_tab != HeroTab::None) closeTab();
}

std::array<HeroPage*, 9> HeroWindow::parts() {
    return {&m_stage,  &m_sheet,    &m_bag,         &m_levelPage, &m_skillPage,
            &m_groups, &m_starPage, &m_advancePage, &m_awakePage};
}

void HeroWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_yingxiong.png", [this] { back(); }, WindowTopTitle::Diamonds,
        WindowTopTitle::Gold, WindowTopTitle::Energy);
    keepTouchesAway(false);
    setShown("herobag/prop/lvbar/bg", false);  // it comes with its tab
    for (HeroPage* part : parts())
        part->load(widget());
    bindTabs();
}

void HeroWindow::bindTabs() {
    for (const TabRow& row : kTabs) {
        const HeroTab tab = row.tab;
        Widget* button = find(buttonOf(tab));
        button->setTag(int(tab));
        ::bindClick(button, [this, tab] { tapTab(tab); });
        // The lock is just a picture: the button keeps its click, and tapTab turns the player
        // away. On a button of 100 by 80 it is set at (87, 35).
        if (UtilityHelpFunction::isFunctionOpen(row.function)) continue;
        auto* lock = ImageView::create("ql_resource/image/ui/ui_common_lock.png");
        const Size size = button->getContentSize();
        lock->setPosition(1 + 0.86f * size.width, 0.45f * size.height - 1);
        button->addChild(lock);
    }
    for (const char* name :
         {"herobag/bag/union", "herobag/prop/union/detail", "herobag/prop/union/detail/panel"})
        bindClick(name, [this] { tapTab(HeroTab::Unions); });
}

void HeroWindow::onTick() {
    leaveLostHero();
    if (!IsLoad()) return;
    m_stage.tick(m_awakePage.isAwakening());
    m_levelPage.tick();
    m_sheet.tick();
    if (GuideSystem::m_pMySelf->IsGuiding()) m_bag.scrollToFirst();
}

void HeroWindow::onClose() {
    for (HeroPage* part : parts())
        part->onClose();
    // Nobody is selected while the window is closed, which also makes leaveLostHero return at once
    // in onTick. The saved tab and place stay, since the way back from a link needs them.
    m_heroId = 0;
    m_tab = m_tabBehindUnions = HeroTab::None;
    m_isAwakeReady = m_wantsAwakening = false;
    PushEvent(EventId::kCloseHeroUnion);
}

// Ways in

void HeroWindow::open(int tab) {
    m_levelPage.show();
    m_bag.fill();
    // The number comes from an event. Out of this range it opens the window without a tab.
    if (tab <= int(HeroTab::None) || tab > int(HeroTab::Awakening)) return;
    const bool isLevelUp = tab == int(HeroTab::LevelUp);
    if (isLevelUp && heroes().GetBagHeroNumber() == 1) return;  // the lead has no such tab
    // Levelling selects place 1 of the bag instead of 0, and the return above makes sure that
    // there is a second hero.
    m_bag.tap(isLevelUp ? 1 : 0);
    returnTo(HeroTab(tab));
}

// Tutorials count the way to these two tabs as a step, whoever opens them.
void HeroWindow::returnTo(HeroTab tab) {
    showTab(tab);
    if (tab == HeroTab::LevelUp || tab == HeroTab::Skills) GuideSystem::m_pMySelf->Next();
}

void HeroWindow::openAwakeChallenge() {
    constexpr float kPause = 0.15f;
    m_levelPage.show();
    m_bag.fill();
    // The state counts as known here, so tapTab opens the tab at once instead of waiting for
    // kAwakePanelChanged.
    m_isAwakeReady = true;
    tapTab(HeroTab::Awakening);
    keepTouchesAway(true);
    // The pause is as long as kSlide: touches come back when the panels have arrived.
    after(kPause, [this] { keepTouchesAway(false); });
    if (!GuideSystem::m_pMySelf->IsGuiding() && awakening().m_nRemainChallengeTimes.left() > 0)
        PushEvent(EventId::kAwakeChallengeArrived);
}

// The hero

HeroData* HeroWindow::hero() const {
    return heroes().GetDataByUId(m_heroId);
}

bool HeroWindow::isLead() const {
    return m_heroId == heroes().GetMainHeroID();
}

std::vector<int> HeroWindow::skills() const {
    if (isLead()) return heroes().getPlayerSkillListOrder(m_groups.viewed());
    const HeroItemData* model = hero() ? hero()->getHeroModel() : nullptr;
    if (!model) return {};
    // Entry 0 of the model's list is left out; the role skill stands in its place.
    return {model->m_nRoleSkillId, model->m_arrSkillId[1], model->m_arrSkillId[2], model->m_arrSkillId[3]};
}

void HeroWindow::showHero(int64_t heroId) {
    if (heroId != m_heroId) {
        PushEvent(EventId::kHeroUnionFollows, heroId);
        m_tabBehindUnions = HeroTab::None;  // it was about the other one
    }
    m_heroId = heroId;
    // Needs the new m_heroId, which isLead reads. The lead has no level tab, so selecting him
    // while it is open closes it.
    if (isLead() && m_tab == HeroTab::LevelUp) closeTab();
    m_sheet.show();
    m_skillPage.show();
    m_starPage.show();
    m_advancePage.show();
}

void HeroWindow::onHeroTapped(int64_t heroId) {
    showHero(heroId);
    showRedDots();
    GuideSystem::m_pMySelf->Next();
    // showHero forgets this tab for another hero only. A tap on the same one drops it too, so
    // leaving the unions then opens no tab.
    if (m_tab == HeroTab::Unions) m_tabBehindUnions = HeroTab::None;
}

void HeroWindow::showButtons() const {
    setShown(buttonOf(HeroTab::LevelUp), !isLead());
    setShown(buttonOf(HeroTab::Awakening), isLead());
    setShown("Button_open_player_skill_panel", m_tab == HeroTab::Skills && isLead());
    setShown("Button_hero_comment", m_tab == HeroTab::None && !isLead());
}

void HeroWindow::showRedDots() const {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    // A hero outside the main formation gets no dots on his tabs, whatever he could afford.
    const bool isInLineUp = formations().IsOnFormation(m_heroId, FormationType::Main);
    const bool canAwake = isInLineUp && heroes.IsCanAwake();
    const bool canChallenge = isInLineUp && heroes.IsCanAwakeChallenge();
    setShown("herobag/tishi/levelup", isInLineUp && heroes.IsCanLevelUp(m_heroId));
    setShown("herobag/tishi/skill", isInLineUp && heroes.IsSkillCanLevelUp(m_heroId));
    setShown("herobag/tishi/upstar", isInLineUp && heroes.IsCanUpStar(m_heroId));
    setShown("herobag/tishi/upadv", isInLineUp && heroes.IsCanUpAdv(m_heroId));
    setShown("herobag/tishi/awake", canAwake || canChallenge);
    setShown("herobag/awake/ins/tishi", canAwake);
    setShown("herobag/awake/bottom/challenge/tish", canChallenge);
    if (isInLineUp) m_bag.showRedDots();
}

// Tabs

void HeroWindow::tapTab(HeroTab tab) {
    for (const TabRow& row : kTabs)
        if (row.tab == tab && !isOpenOrTell(row.function)) return;
    if (tab == HeroTab::Awakening) {
        // The wish is noted before the state is asked for. If that isn't known yet, the tap ends
        // here, and the handler of the pushed event calls tapTab again once it is.
        m_wantsAwakening = true;
        if (!m_isAwakeReady) return PushEvent(EventId::kAwakePanelChanged);
    }
    const bool isNew = tab != m_tab;
    // Must come before showTab, which overwrites m_tab.
    if (tab == HeroTab::Unions) m_tabBehindUnions = m_tab;
    showTab(tab);
    if (tab == HeroTab::Unions) return PushEvent(EventId::kShowHeroUnion, m_heroId);
    // A second tap on the open tab doesn't count as a tutorial step.
    if (isNew) GuideSystem::m_pMySelf->Next();
    if (tab == HeroTab::Awakening && HeroAwakePage::isFirstStepOpen() &&
        items().GetItemAmount(kDeepLight) > 0)
        GuideSystem::m_pMySelf->StartGuide(kInjectGuide);
}

void HeroWindow::showTab(HeroTab tab) {
    if (m_tab == HeroTab::Awakening && tab != m_tab) m_awakePage.close();
    // Set before the calls below, because arrange and showButtons read it to decide what is
    // visible.
    m_tab = tab;
    arrange();
    m_sheet.showAttackKind();
    showButtons();
    if (tab == HeroTab::Skills) m_skillPage.show();
    if (tab == HeroTab::Stars) m_starPage.show();
    if (tab == HeroTab::Advance) m_advancePage.show();
    if (tab == HeroTab::Awakening) m_awakePage.open();
}

// Where the panels are while a tab is open. The others wait behind the edges.
void HeroWindow::arrange() const {
    struct Panel {
        const char* name;
        std::vector<HeroTab> tabs;
    };
    static const Panel kLeft[] = {
        {"herobag/panel/prop", {HeroTab::None, HeroTab::LevelUp, HeroTab::Awakening}},
        {"herobag/panel/skilldetail", {HeroTab::Skills}},
        {"herobag/panel/upstartalent", {HeroTab::Stars}},
        {"herobag/panel/upadvskill", {HeroTab::Advance}},
    };
    static const Panel kRight[] = {
        {"herobag/panel/menu", {HeroTab::None}},     {"herobag/panel/levelup", {HeroTab::LevelUp}},
        {"herobag/panel/skill", {HeroTab::Skills}},  {"herobag/panel/upstar", {HeroTab::Stars}},
        {"herobag/panel/upadv", {HeroTab::Advance}}, {"herobag/panel/awake", {HeroTab::Awakening}},
    };
    static const Panel kBottom[] = {
        {"herobag/panel/awake/bottom", {HeroTab::Awakening}},
        {"herobag/panel/bag",
         {HeroTab::None, HeroTab::LevelUp, HeroTab::Skills, HeroTab::Stars, HeroTab::Advance,
          HeroTab::Unions}},
    };
    // Unions stands in neither the left nor the right list, so both sides are empty then and the
    // bag alone remains.
    auto isIn = [this](const Panel& panel) {
        return std::count(panel.tabs.begin(), panel.tabs.end(), m_tab) > 0;
    };
    // Hidden panels wait just outside. With a screen 1280 wide, a right panel of 400 stands at 880
    // and waits at 1280; a left one of 300 waits at -300.
    const float edge = Director::get().getVisibleSize().width;
    for (const Panel& panel : kLeft)
        slide(panel.name, {isIn(panel) ? 0 : -find(panel.name)->getContentSize().width, 0}, isIn(panel));
    for (const Panel& panel : kRight)
        slide(panel.name, {isIn(panel) ? edge - find(panel.name)->getContentSize().width : edge, 0},
              isIn(panel));
    for (const Panel& panel : kBottom)
        slide(panel.name, {0, isIn(panel) ? 0 : -find(panel.name)->getContentSize().height}, isIn(panel));

    const bool isLevelUp = m_tab == HeroTab::LevelUp, isAwakening = m_tab == HeroTab::Awakening;
    for (const char* name : {"herobag/show/zizhi/des", "herobag/show/star", "herobag/show/profession"})
        setShown(name, !isLevelUp);
    setShown("herobag/prop/lvbar/bg", isLevelUp);
    setShown("herobag/show/name_star/bg", !isAwakening);
    setShown("herobag/bag/union", m_tab == HeroTab::None || isAwakening);
    Node* show = find("herobag/show");
    show->stopAllActions();
    show->runAction(easeSineInOut(
        moveTo(kSlide, find(isAwakening ? "herobag/show/left" : "herobag/show/right")->getPosition())));
}

void HeroWindow::slide(const char* panel, Vec2 position, bool isIn) const {
    Widget* widget = find(panel);
    // Also drops the hide() of a slide still under way, which would make a panel vanish that has
    // just been called back. A panel becomes visible before it moves in, and hidden only after it
    // has moved out.
    widget->stopAllActions();
    if (isIn) widget->setVisible(true);
    widget->runAction(sequence({moveTo(kSlide, position), isIn ? show() : hide()}));
}

void HeroWindow::closeTab() {
    HeroTab next = HeroTab::None;
    if (m_tab == HeroTab::Unions) {
        PushEvent(EventId::kCloseHeroUnion);
        // Coming from skills to the unions and back, for example, leads to the plain window; these
        // two tabs alone are restored.
        if (m_tabBehindUnions == HeroTab::LevelUp || m_tabBehindUnions == HeroTab::Awakening)
            next = m_tabBehindUnions;
    }
    showTab(next);
    // After showTab, because arrange hides this button when the level tab comes back.
    setShown("herobag/bag/union", true);
}

void HeroWindow::back() {
    // One press undoes one layer: a followed link first, then the skill groups, then the tab, then
    // the window. During an awakening it does nothing, not even for the tutorial.
    if (m_awakePage.isAwakening()) return;
    GuideSystem::m_pMySelf->Next();
    if (LinkToSystem::m_pMySelf->isLinkState(LinkToSystem::kItemBag))
        return LinkToSystem::m_pMySelf->reshowSaveWindows(LinkToSystem::kItemBag);
    if (m_groups.isOpen()) return m_groups.close();
    if (m_tab != HeroTab::None) return closeTab();
    PushEvent(EventId::kShowLobby);
    PushEvent(EventId::kCloseHeroes);
}

// What has changed

void HeroWindow::onItemsChanged() {
    // A roll of the experience under way isn't disturbed by items that change meanwhile.
    if (!m_sheet.isRolling()) m_sheet.show();
    m_levelPage.onAmountsChanged();
    m_starPage.onAmountsChanged();
    // The awakening and advance pages are refreshed only while open; showTab brings them up to
    // date when they are opened later.
    if (m_tab == HeroTab::Awakening) m_awakePage.show();
    if (m_tab == HeroTab::LevelUp || m_tab == HeroTab::Stars) m_starPage.chooseForLinks();
    if (m_tab != HeroTab::Advance) return;
    m_advancePage.show();
    m_advancePage.chooseForLinks();
}

void HeroWindow::onGrown() {
    m_sheet.show();
    m_skillPage.show();
    m_levelPage.show();
    m_bag.showHero(m_heroId);
}
