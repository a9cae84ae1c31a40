/*
 * Draws four finalists around their champion, either for the running cycle or for the last one.
 * Two opening events lead to showFinals and showLastFinals, which bring their data into one form
 * and share show. The flag hasDetails tells the two apart: only for the running cycle can a place
 * be clicked for line-ups or matches.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueVsRoadMap4Window.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroLeagueDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "windows/social/HeroLeagueWindows/LeagueLabels.h"

namespace {

constexpr int kFinalists = 4;
constexpr int kCycle = 497;

void askForMatches(int finalist, int64_t playerId) {
    // The request carries just the player's id, so the place that was clicked is kept in the
    // manager, and set before the request goes out.
    league().m_nSelectedFinalist = finalist;
    CS24431 request;
    request.set_roleid(playerId);
    send(request);
}

}  // namespace

HeroLeagueVsRoadMap4Window::HeroLeagueVsRoadMap4Window() : LeaguePage("HeroLeagueVsRoadMap4Window") {
    handle({
        {EventId::kShowLeagueFinals, Opens, [this] { showFinals(); }},
        {EventId::kShowLeagueChampions, Opens, [this] { showLastFinals(); }},
        {EventId::kCloseLeagueRoadMap4, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueVsRoadMap4Window::showFinals() {
    const StruHeroLeagueLittleTeam& finals = league().get4To1GroupData();
    show(finals.m_vecPlayer, finals.m_llWinnerId, league().getCurrentLeagueCircle(), true);
}

void HeroLeagueVsRoadMap4Window::showLastFinals() {
    std::vector<H_PlayerData> players;
    // The last finals are stored as a smaller type, so these four fields are copied and the rest
    // keeps its defaults. Score and damage are therefore not meaningful in this list.
    for (const StruPlayerIconData& last : league().getLast4To1GroupData()) {
        H_PlayerData& player = players.emplace_back();
        player.m_llRoleId = last.m_llRoleId;
        player.m_strRoleName = last.m_strRoleName;
        player.m_nRoleType = last.m_nRoleType;
        player.m_nAwakeLevel = last.m_nAwakeLevel;
    }
    show(players, league().m_llLastChampionId, league().m_nLastLeagueCircle, false);
}

void HeroLeagueVsRoadMap4Window::show(const std::vector<H_PlayerData>& players, int64_t championId, int cycle,
                                      bool hasDetails) {
    // Points into players, which lives until the call ends. It stays null if no player has the
    // champion's id, and the centre is then drawn for nobody.
    const H_PlayerData* champion = nullptr;
    for (int i = 0; i < kFinalists; ++i) {
        const H_PlayerData* player = i < int(players.size()) ? &players[size_t(i)] : nullptr;
        const bool hasWon = player && player->m_llRoleId == championId;
        if (hasWon) champion = player;
        setShown("Image_line_" + std::to_string(i) + "_r", hasWon);
        const std::string name = numbered("Image_player_bg_", i);
        const Form place = part(name);
        showLeaguePlayer(place, place.widget(), player);
        place.setShown("Button_detail", player && hasDetails);
        // An id of 0 switches off the click on the place, both for an empty place and for the last
        // cycle.
        const int64_t id = player && hasDetails ? player->m_llRoleId : 0;
        // Needs no check of the id, because the button is hidden exactly when the id was set to 0
        // for want of a player or details.
        place.bindClick("Button_detail", [i, id] { askForMatches(i, id); });
        // Bound anew on each show, so a place that had a player in the running cycle does not keep
        // his id when the last one is shown.
        bindClick(name, [id] {
            if (id) askForLeagueTeams(id);
        });
    }
    const Form centre = part("Image_center_bg");
    showLeaguePlayer(centre, centre.find("Image_player_win_bg"), champion);
    setText("Label_top_title", langText(kCycle, cycle));
}
