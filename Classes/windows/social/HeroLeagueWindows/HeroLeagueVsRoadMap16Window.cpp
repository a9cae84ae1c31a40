/*
 * Draws four groups of four players, marks each group's winner and repeats him in the place for
 * the promoted. Data is read once per show event and handed group by group to showGroup. A click
 * on a player asks for his line-ups, and the detail button opens the pop-up with the scores of
 * that group.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueVsRoadMap16Window.h"

#include "state/HeroLeagueDataManager.h"
#include "windows/social/HeroLeagueWindows/LeagueLabels.h"

namespace {

constexpr int kGroups = 4, kPlayers = 4;
// Must stay equal to Scores in the Page enum of HeroLeaguePopWindow.
constexpr int kScores = 3;  // a page of the pop-up
const char* const kGroupPanels[kGroups] = {"Panel_line_a", "Panel_line_b", "Panel_line_c", "Panel_line_d"};

}  // namespace

HeroLeagueVsRoadMap16Window::HeroLeagueVsRoadMap16Window() : LeaguePage("HeroLeagueVsRoadMap16Window") {
    handle({
        {EventId::kShowLeagueTop16, Opens, [this] { showGroups(); }},
        {EventId::kCloseLeagueRoadMap16, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueVsRoadMap16Window::onLoad() {
    LeaguePage::onLoad();
    for (int group = 0; group < kGroups; ++group)
        part(numbered("Image_player_promotion_", group)).bindClick("Button_detail", [group] {
            // The group's index goes along as the second parameter, and the pop-up uses it on the
            // same list of groups.
            PushEvent(EventId::kShowLeaguePopUp, kScores, group);
        });
}

void HeroLeagueVsRoadMap16Window::showGroups() {
    const std::vector<StruHeroLeagueLittleTeam>& groups = league().get16To4GroupData();
    // A group that is not in the data yet is drawn as an empty team, which clears whatever its
    // panel showed before.
    for (int group = 0; group < kGroups; ++group)
        showGroup(group, group < int(groups.size()) ? groups[size_t(group)] : StruHeroLeagueLittleTeam());
}

void HeroLeagueVsRoadMap16Window::showGroup(int group, const StruHeroLeagueLittleTeam& team) {
    const Form panel = part(kGroupPanels[group]);
    const H_PlayerData* winner = nullptr;
    for (int i = 0; i < kPlayers; ++i) {
        const H_PlayerData* player =
            i < int(team.m_vecPlayer.size()) ? &team.m_vecPlayer[size_t(i)] : nullptr;
        // If the second player's id is the winner's, Image_ling_1_r lights up and the others go
        // dark. Without a match the winner stays null.
        const bool hasWon = player && player->m_llRoleId == team.m_llWinnerId;
        if (hasWon) winner = player;
        panel.setShown("Image_ling_" + std::to_string(i) + "_r", hasWon);
        const std::string place = numbered("Image_player_bg_", i);
        showLeaguePlayer(panel.part(place), panel.find(place), player);
        // Bound for empty places too, with id 0, so that a click there does nothing instead of
        // asking for a player shown earlier.
        panel.bindClick(place, [id = player ? player->m_llRoleId : 0] {
            if (id) askForLeagueTeams(id);
        });
    }
    const Form promoted = part(numbered("Image_player_promotion_", group));
    // The winner points into the team, which outlives this call. Null is passed on while nobody
    // has won.
    showLeaguePlayer(promoted, promoted.widget(), winner);
}
