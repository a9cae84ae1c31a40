#include "windows/social/HeroLeagueWindows/LeagueLabels.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroLeagueRecords.h"
#include "systems/Requests.h"
#include "windows/social/ArenaLabels.h"

void showLeaguePlayer(const Form& place, const H_PlayerData* player) {
    showPlayerFace(place.widget(), player ? player->m_nRoleType : -1, player ? player->m_nAwakeLevel : -1);
    place.setFittingText("Label_player_name", player ? player->m_strRoleName : "");
}

void askForLeagueTeams(int64_t playerId) {
    CS24417 request;
    request.set_roleid(playerId);
    send(request);
}
