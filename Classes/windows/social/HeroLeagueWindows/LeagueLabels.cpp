/*
 * Puts a player's face and name into a table, and sends the request for a participant's line-ups.
 */
#include "windows/social/HeroLeagueWindows/LeagueLabels.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroLeagueRecords.h"
#include "systems/Requests.h"
#include "windows/social/ArenaLabels.h"

void showLeaguePlayer(const Form& form, engine::Widget* place, const H_PlayerData* player) {
    WidgetItemIconEx* face =
        showPlayerFace(place, player ? player->m_nRoleType : -1, player ? player->m_nAwakeLevel : -1);
    face->setScale(1);  // its place may be larger, and hold the name and a button, too
    face->setPosition(place->getAnchorPointInPoints());
    form.setFittingText("Label_player_name", player ? player->m_strRoleName : "");
    // Lifted above the face, which would otherwise cover them; a layout may lack either one.
    for (const char* above : {"Label_player_name", "Button_detail"})
        if (engine::Widget* widget = form.findIfThere(above)) widget->setLocalZ(1);
}

void askForLeagueTeams(int64_t playerId) {
    CS24417 request;
    request.set_roleid(playerId);
    send(request);
}
