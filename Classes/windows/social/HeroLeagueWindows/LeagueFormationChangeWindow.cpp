/*
 * Adapts the general line-up window to the hero league: it supplies the marks in the hero grid,
 * the lead's skills and the requests for a change. The line-up given on opening goes to the base
 * class, and the other methods read it back through lineUp(). The events for a move and for the
 * one-key choice redraw what has changed.
 */
#include "windows/social/HeroLeagueWindows/LeagueFormationChangeWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "windows/hero/HeroLabels.h"
#include "windows/social/HeroLeagueWindows/LeagueTeams.h"

LeagueFormationChangeWindow::LeagueFormationChangeWindow() : LineUpWindow("LeagueFormationChangeWindow") {
    handle({
        {EventId::kShowLeagueFormationChange, Opens,
         [this](const Params& params) { open(params.number(0)); }},
        {EventId::kLeagueFormationMoved, WhileOpen, [this] { showChange(); }},
        {EventId::kLeagueFormationOneKey, WhileOpen, [this] { showMoves(); }},
        {EventId::kCloseLeagueFormationChange, WhileOpen, [this] { Destroy(); }},
    });
}

void LeagueFormationChangeWindow::open(int lineUp) {
    HeroGrid::Wishes wishes;
    wishes.leagueLineUp = lineUp;
    wishes.markOf = [this](int64_t heroId) { return markOf(heroId); };
    showAll(lineUp, std::move(wishes));
    if (findIfThere("formation/team")) setImage("formation/team", leagueTeamSign(lineUp));
}

// Who stands elsewhere comes from there when he is sent in. The lead is everywhere.
const char* LeagueFormationChangeWindow::markOf(int64_t heroId) const {
    // Tested first: the lead stands in the other line-ups too and would otherwise carry the sign
    // of another team.
    if (isShown(heroId)) return HeroGrid::kInLineUp;
    for (int type = FormationType::League1; type <= FormationType::League3; ++type)
        if (type != lineUp() && formations().IsOnFormation(heroId, type)) return leagueTeamSign(type);
    return nullptr;
}

void LeagueFormationChangeWindow::leave() {
    // LeagueFormationWindow closed itself when it led here, so it has to be opened again.
    PushEvent(EventId::kShowLeagueFormation);
    PushEvent(EventId::kCloseLeagueFormationChange);
}

std::vector<int> LeagueFormationChangeWindow::leadSkills() const {
    return league().getPlayerSkillListOrder(lineUp());
}

void LeagueFormationChangeWindow::showStars(engine::Widget* place, int count) const {
    showLargeStars(place, count, 32);
}

void LeagueFormationChangeWindow::askFor(Operation operation, int64_t heroId) {
    CS24419 request;
    request.set_formationtype(PB_LeagueFormationType(lineUp()));
    request.set_optype(PB_FormationOperation(operation));
    // -1 stands for an operation on no single hero; the field then stays unset.
    if (heroId != -1) request.set_heroid(heroId);
    send(request);
}
