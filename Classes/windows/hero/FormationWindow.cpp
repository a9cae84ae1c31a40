/*
 * Opens a line-up on behalf of another window and brings that window back at the end. The opener's
 * event comes in as a number; open() looks up the line-up for it and hands the grid its marks and
 * decorations. The same number later decides which skills are shown and which events reopenOpener
 * pushes. Changes to the line-up are sent as requests by askFor, and the events for a changed
 * formation redraw the window.
 */
#include "windows/hero/FormationWindow.h"

#include "messages/Formations.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/GuideSystem.h"

using namespace engine;

namespace {

// The events that open the window's openers, and the line-up that each of them is about.
struct Opener {
    int event;
    int lineUp;
};
// An opener that is not listed gets line-up -1, for which askFor sends no type.
constexpr Opener kOpeners[] = {
    {EventId::kShowLobby, FormationType::Main},
    {EventId::kShowTowerDefenceMain, FormationType::TowerDefence},
    {EventId::kShowTrialSweep, FormationType::Main},
    {EventId::kShowArenaList, FormationType::ArenaDefence},
    {EventId::kShowArenaOpponent, FormationType::Main},
    {EventId::kShowSpaceRuins, FormationType::SpaceRuins},
    {EventId::kShowWorldBossMain, FormationType::Main},
    {EventId::kShowCorpsDungeon, FormationType::Main},
};

// Always asks about the ruins, whatever line-up is shown, so canFight checks the line-up first.
bool isDead(int64_t heroId) {
    return formations().IsDead(heroId, FormationType::SpaceRuins);
}

// In the ruins heroes keep their wounds and their energy.
void showRuinsState(Widget* cell, int64_t heroId) {
    const Size size = cell->getContentSize();
    // A living hero gets no sign. The sign's anchor is its upper right corner, which puts it into
    // that corner of the cell, above the energy bar.
    if (Sprite* sign =
            isDead(heroId) ? Sprite::create("ql_resource/image/common/zi_shangzhen.png") : nullptr) {
        sign->setAnchorPoint({1, 1});
        sign->setPosition(size.width, size.height);
        cell->addChild(sign, 2);
    }
    auto* track = ImageView::create("ql_resource/image/spaceruins/diban_xukongyiji_06.png");
    auto* energy = LoadingBar::create();
    energy->loadTexture("ql_resource/image/spaceruins/diban_xukongyiji_05.png");
    energy->setPercent(formations().GetEneryPercent(heroId, FormationType::SpaceRuins));
    // The bar is a child of the track, so this is in the track's coordinates: 2 above its middle.
    energy->setPosition(track->getMiddle() + Vec2(0, 2));
    // In a cell of 100 by 120 the track's middle lies at (50, 23).
    track->setPosition(size.width / 2, size.height / 2 - 37);
    track->addChild(energy);
    cell->addChild(track, 1);
}

}  // namespace

FormationWindow::FormationWindow() : LineUpWindow("FormationWindow") {
    fillScreen();
    handle({
        {EventId::kShowFormation, Opens, [this](const Params& params) { open(params.number(0, -1)); }},
        {EventId::kFormationChanged, WhileOpen, [this] { showChange(); }},
        {EventId::kFormationOneKey, WhileOpen, [this] { showMoves(); }},
        {EventId::kCloseFormation, WhileOpen,
         [this] {
             reopenOpener();
             Destroy();
         }},
    });
}

void FormationWindow::open(int opener) {
    // Kept for leadSkills and reopenOpener. An event without a number gives -1, which means that
    // no window has to come back.
    m_opener = opener;
    int lineUp = -1;
    for (const Opener& known : kOpeners)
        if (known.event == opener) lineUp = known.lineUp;
    HeroGrid::Wishes wishes;
    wishes.markOf = [this](int64_t heroId) { return isShown(heroId) ? HeroGrid::kInLineUp : nullptr; };
    if (lineUp == FormationType::SpaceRuins) wishes.dress = showRuinsState;
    showAll(lineUp, std::move(wishes));
}

void FormationWindow::leave() {
    GuideSystem::m_pMySelf->Next();
    // Closing goes through the event, whose handler brings back the opener before it destroys this
    // window. Destroying it here would leave the opener out.
    PushEvent(EventId::kCloseFormation);
}

void FormationWindow::reopenOpener() {
    if (m_opener == -1) return;
    // The world boss is reopened with a number, 0, the others without one.
    if (m_opener == EventId::kShowWorldBossMain)
        PushEvent(m_opener, 0);
    else
        PushEvent(m_opener);
    // The sweep needs two events: its own, pushed above, and then the one for the trial.
    if (m_opener == EventId::kShowTrialSweep) PushEvent(EventId::kShowTrial);
}

bool FormationWindow::canFight(int64_t heroId) const {
    return lineUp() != FormationType::SpaceRuins || !isDead(heroId);
}

std::vector<int> FormationWindow::leadSkills() const {
    HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    const bool attacks = m_opener == EventId::kShowArenaOpponent;
    // Only the two openers from the arena have skill groups of their own: an opponent means the
    // attack group, the list the defence group. Any other opener gets the player's usual order.
    if (!attacks && m_opener != EventId::kShowArenaList) return heroes.getPlayerSkillListOrder();
    const HeroData::SkillCells& cells =
        heroes.GetMainHero()->GetSkillGroup(attacks ? SkillGroup::ArenaAttack : SkillGroup::ArenaDefence);
    return {cells.begin(), cells.end()};
}

void FormationWindow::askFor(Operation operation, int64_t heroId) {
    CS21301 request;
    // In both arguments -1 stands for none, and the field is then left out of the request.
    if (lineUp() != -1) request.set_formationtype(PB_HeroFormationType(lineUp()));
    request.set_optype(CS21301::PB_FormationOperateType(operation));
    if (heroId != -1) request.set_heroid(heroId);
    send(request);
}
