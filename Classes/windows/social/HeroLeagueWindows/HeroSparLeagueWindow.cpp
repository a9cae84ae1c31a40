/*
 * Shows the spars a hero wears in one league line-up, next to the bag of spars to choose from.
 * Events reach either the wearer, which draws the hero and asks the server for changes, or
 * showBag, which refills the grid. The line-up kept in the wearer serves the bag, the lookups and
 * the requests alike, so it has to be set before anything is shown. Work that several events may
 * call for is noted in flags and done in onTick.
 */
#include "windows/social/HeroLeagueWindows/HeroSparLeagueWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/Requests.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"

static constexpr float kRowsInView = 3;

HeroSparLeagueWindow::HeroSparLeagueWindow() : IWindow("HeroSparLeagueWindow") {
    handle({
        {EventId::kShowLeagueSpar, Opens,
         [this](const Params& params) { open(params.number(0), params.id(1, -1)); }},
        {EventId::kLeagueWearerChosen, WhileOpen,
         [this](const Params& params) { m_wearer.selectHero(params.id(0, -1)); }},
        {EventId::kLeagueEquipSparTouched, WhileOpen, [this] { m_wearer.hideInfo(); }},
        {EventId::kSparsChanged, WhileOpen, [this] { m_wearer.showSpar(); }},
        {EventId::kSparRaised, WhileOpen, [this] { showBag(); }},
        {EventId::kSparRaisedOnHero, WhileOpen, [this] { m_wearer.showHero(); }},
        {EventId::kSparWorn, WhileOpen,
         [this](const Params& params) {
             showBag();
             m_wearer.onWorn(params.number(0));
         }},
        {EventId::kSparTakenOff, WhileOpen,
         [this] {
             m_wearer.onTakenOff();
             m_hasTakenOff = true;
         }},
        {EventId::kCloseHeroSpar, WhileOpen, [this] { Destroy(); }},
    });
}

// Notes each event that arrives, whether or not it has an entry in the list, so the dots and marks
// need no list of the events that could change them.
void HeroSparLeagueWindow::OnEventHandler(int id, EventParams& params) {
    IWindow::OnEventHandler(id, params);
    m_hasHeard = true;
}

void HeroSparLeagueWindow::onTick() {
    // The exchange clears the note before the work begins, so two spars taken off before this tick
    // cause one redraw of hero and bag.
    if (std::exchange(m_hasTakenOff, false)) {
        m_wearer.showHero();
        showBag();
    }
    if (!std::exchange(m_hasHeard, false)) return;
    m_wearer.showRedDots();
    m_wearer.showMarks();
    PushEvent(EventId::kLeagueEquipSparTips);
}

void HeroSparLeagueWindow::onLoad() {
    widget()->setSwallowTouches(false);  // the tabs and the heroes lie below it
    m_grid.load(
        *this, [this](int index) { m_wearer.tapGrid(index); },
        [](int64_t sparId) { return spars().GetLeagueSpar(sparId); }, kRowsInView);
    // The wearer is given the grid, so the grid is loaded first; onClose goes the other way round.
    m_wearer.load(*this, m_grid, m_light);
    widget()->setTouchEnabled(true);
    for (engine::Widget* around : {widget(), find("herospar/item/list")})
        around->setTouchHandler([this](engine::Widget*, engine::TouchPhase phase) {
            if (phase == engine::TouchPhase::Ended) m_wearer.hideInfo();
        });
}

void HeroSparLeagueWindow::onClose() {
    // The note must not carry over into the next opening.
    m_hasTakenOff = false;
    m_wearer.unload();
    m_grid.unload();
}

void HeroSparLeagueWindow::open(int lineUp, int64_t heroId) {
    // Comes first, because both showBag and the wearer's hero() read it.
    m_wearer.lineUp = lineUp;
    showBag();
    m_wearer.selectHero(heroId);
}

void HeroSparLeagueWindow::showBag() {
    m_grid.show(spars().GetLeagueSparList(m_wearer.lineUp));
}

const HeroData* HeroSparLeagueWindow::Wearer::hero() const {
    return heroId() > 0 ? league().GetLeagueHeroData(heroId(), lineUp) : nullptr;
}

const HeroSparInstanceData* HeroSparLeagueWindow::Wearer::sparOf(int64_t sparId) const {
    return spars().GetLeagueSpar(sparId);
}

bool HeroSparLeagueWindow::Wearer::hasTip(int cell) const {
    return spars().IsHaveTip_League(heroId(), cell, lineUp);
}

void HeroSparLeagueWindow::Wearer::ask(int operation, int64_t sparId) const {
    CS24423 request;
    request.set_optype(PB_SparOperation(operation));
    request.set_formationtype(PB_LeagueFormationType(lineUp));
    request.set_heroid(heroId());
    // -1 stands for no particular spar; the field then stays unset.
    if (sparId != -1) request.set_sparid(sparId);
    send(request);
}
