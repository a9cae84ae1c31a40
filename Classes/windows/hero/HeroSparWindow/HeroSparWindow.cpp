/*
 * Joins three tabs, for wearing, compounding and decomposing spars, around one shared grid. The
 * window itself only keeps the current tab, passes events and touches on to the part concerned and
 * fills the grid; m_wear, m_compound and m_decompose do the rest. Costly redraws are put off:
 * handlers set m_hasTakenOff or m_hasHeard, and onTick() acts on them once.
 */
#include "windows/hero/HeroSparWindow/HeroSparWindow.h"

#include "state/HeroSparDataManager.h"
#include "state/Places.h"
#include "systems/LinkToSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/WindowTopTitle.h"
#include "windows/hero/HowToPanel.h"

HeroSparWindow::HeroSparWindow() : IWindow("HeroSparWindow") {
    fillScreen();
    // What is saved here is put back by reopen(), once the compound tab is selected again.
    comeBackBy(EventId::kReopenHeroSpar, [this] { m_compound.save(); });
    handle({
        {EventId::kShowHeroSpar, Opens, [this](const Params& params) { open(params); }},
        {EventId::kReopenHeroSpar, Opens, [this] { reopen(); }},
        {EventId::kCloseHeroSpar, WhileOpen, [this] { Destroy(); }},
        {EventId::kPlayerChanged, WhileOpen},  // the red dots follow every event

        {EventId::kSparsChanged, WhileOpen, [this] { m_wear.showSpar(); }},
        {EventId::kSparRaised, WhileOpen,
         [this] {
             // The raised spar has changed the bag, so the old choice is dropped and the order
             // renewed before the tab is drawn; the grid follows in showSpars().
             if (m_tab == Compound) {
                 m_compound.clear();
                 sortSpars();
                 m_compound.show();
             }
             showSpars();
         }},
        {EventId::kSparRaisedOnHero, WhileOpen, [this] { m_wear.showHero(); }},
        {EventId::kSparRaiseShow, WhileOpen, [this] { m_wear.onRaised(); }},
        {EventId::kSparWorn, WhileOpen,
         [this](const Params& params) {
             showSpars();
             m_wear.onWorn(params.number(0));
         }},
        {EventId::kSparTakenOff, WhileOpen,
         [this] {
             m_wear.onTakenOff();
             // Several spars can be taken off in a row; the hero and the grid are then drawn once
             // at the next tick instead of once for each.
             m_hasTakenOff = true;
         }},
        {EventId::kSparsRemoved, WhileOpen,
         [this] {
             m_wear.unselect();
             showSpars();
             m_decompose.onRemoved();
         }},
    });
}

void HeroSparWindow::OnEventHandler(int id, EventParams& params) {
    IWindow::OnEventHandler(id, params);
    // Any event that arrives may change a red dot, so all are noted, and the dots are brought up
    // to date at the next tick.
    m_hasHeard = true;
}

void HeroSparWindow::onTick() {
    // The flag is read and cleared in one step, so one taking off leads to one redraw.
    if (std::exchange(m_hasTakenOff, false)) {
        m_wear.showHero();
        showSpars();
    }
    if (!std::exchange(m_hasHeard, false)) return;
    m_wear.showRedDots();
    if (m_tab == Wear) m_wear.showMarks();
}

void HeroSparWindow::onLoad() {
    m_tab = Wear;
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_jingshi.png", [this] { leave(); }, WindowTopTitle::SparEnergy,
        WindowTopTitle::Gold, WindowTopTitle::Diamonds, -1);
    // The grid comes first, since each of the three tabs is given it when it loads.
    m_grid.load(
        *this, [this](int index) { tapSpar(index); },
        [](int64_t sparId) { return spars().GetSparByUId(sparId); });
    m_wear.load(*this, m_grid, m_light);
    m_compound.load(*this, m_grid);
    m_decompose.load(*this, m_grid, m_light);
    bindHowToPanel(*this, "herospar");
    for (const char* around : {"herospar/bg", "herospar/item/list"}) {
        find(around)->setTouchEnabled(true);
        find(around)->setTouchHandler([this](engine::Widget*, engine::TouchPhase phase) {
            // A touch beside the info closes it, but only when the finger is lifted.
            if (phase == engine::TouchPhase::Ended) m_wear.hideInfo();
        });
    }
    bindClick("herospar/bottom/charge", [] { enter(Place::SparLottery); });

    m_tabs = Tabs(
        *this,
        {"herospar/itembag/tab/spar", "herospar/itembag/tab/compound", "herospar/itembag/tab/decompound"},
        {"herospar/heroinfo/node", "herospar/compound/node", "herospar/decompound/node"});
    // Selected before the handler is bound, so showTab() doesn't run for it; that is why the
    // bottom bar is shown by hand in the next line.
    m_tabs.select(Wear);
    setShown("herospar/bottom", true);
    m_tabs.onSelect([this](int tab) { showTab(tab); });
    sortSpars();
}

void HeroSparWindow::onClose() {
    m_hasTakenOff = false;
    // The tabs let go before the grid that they work on.
    m_wear.unload();
    m_compound.unload();
    m_decompose.unload();
    m_grid.unload();
    spars().m_vecChargeReward.clear();
}

// Coming and going

void HeroSparWindow::open(const Params& params) {
    m_wear.fillHeroes();
    showSpars();
    m_wear.showSpar();
    if (params.number(0) == 1) m_tabs.select(Compound);
}

void HeroSparWindow::reopen() {
    m_wear.fillHeroes();
    m_tabs.select(Compound);
    // Restoring has to follow the selection of the tab, because showTab() clears the compound.
    m_compound.restore();
    m_compound.showMarks();
    m_compound.show();
}

void HeroSparWindow::leave() {
    PushEvent(EventId::kShowLobby);
    returnThroughLink({LinkToSystem::kDayMissions, LinkToSystem::kMarketActivity, LinkToSystem::kItemBag});
    GuideSystem::m_pMySelf->Next();
}

// The tabs

void HeroSparWindow::showTab(int tab) {
    // The compound tab lists other spars than the two others, so an old scroll position would mean
    // nothing there. Between wearing and decomposing the list is the same and stays where it was.
    if (tab == Compound || m_tab == Compound) m_grid.jumpToTop();
    // Set before showSpars(), which picks the list and the marks by it.
    m_tab = tab;
    setShown("herospar/bottom", tab == Wear);
    m_light.hide();
    // Nothing chosen on one tab may reach into the next, so the choices are dropped whichever tab
    // is left.
    m_wear.unselect();
    m_wear.hideInfo();
    m_compound.clear();
    if (tab == Decompose) m_decompose.show(-1);
    sortSpars();
    showSpars();
    if (tab == Compound) m_compound.show();
}

void HeroSparWindow::sortSpars() const {
    spars().ClearUnsortBagData();
}

void HeroSparWindow::showSpars() {
    // The grid is filled first, then the current tab puts its marks on what is shown.
    m_grid.show(m_tab == Compound ? spars().GetSparList_CanCompound() : spars().GetSparList());
    if (m_tab == Compound) m_compound.showMarks();
    if (m_tab == Wear) m_wear.showMarks();
}

// The index is a place in the grid, and only the current tab hears of it.
void HeroSparWindow::tapSpar(int index) {
    if (m_tab == Wear) m_wear.tapGrid(index);
    if (m_tab == Compound) m_compound.tapGrid(index);
    if (m_tab == Decompose) m_decompose.tapGrid(index);
}
