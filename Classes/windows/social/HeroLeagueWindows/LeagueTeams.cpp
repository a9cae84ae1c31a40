/*
 * Finds the picture that stands for a league line-up.
 */
#include "windows/social/HeroLeagueWindows/LeagueTeams.h"

#include <algorithm>

#include "state/FormationManager.h"

const char* leagueTeamSign(int lineUp) {
    static const char* const g_szFormationTypeImage[] = {
        "ql_resource/image/common/zi_diyidui.png",
        "ql_resource/image/common/zi_dierdui.png",
        "ql_resource/image/common/zi_disandui.png",
    };
    // Types below the first line-up get the first sign, those above the third get the last.
    return g_szFormationTypeImage[std::clamp(lineUp - FormationType::League1, 0, 2)];
}
