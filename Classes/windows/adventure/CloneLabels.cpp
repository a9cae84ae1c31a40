/*
 * Writes the player's purses into a clone battle window, wires their buttons and finds the way
 * back out. The window gives its own prefix, which is put in front of the widget names. showPurses
 * can run at any change of the player, while bindPurses creates three effects on each call and so
 * belongs in onLoad.
 */
#include "windows/adventure/CloneLabels.h"

#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "systems/EventSystem.h"
#include "systems/events/LobbyEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/Purse.h"
#include "ui/Texts.h"

void showPurses(const Form& window, const std::string& prefix) {
    const LocalPlayerDataManager& player = localPlayer();
    window.setText(prefix + "/energy", std::to_string(player.GetPlayerEnergy()) + "/" +
                                           std::to_string(player.GetPlayerMaxEnergy()));
    window.setText(prefix + "/gold", getFormatGold(player.GetPlayerGold(), 1));
    window.setFittingText(prefix + "/diamond", std::to_string(player.GetPlayerGoldIngot()));
}

void bindPurses(const Form& window, const std::string& prefix, const std::string& windowName) {
    window.bindClick(prefix + "/energy/btn", [windowName] { askForEnergy(windowName); });
    window.bindClick(prefix + "/gold/btn", askForGold);
    window.bindClick(prefix + "/diamond/btn", askForRecharge);
    CreateEffectBodyEx(1248, window.find(prefix + "/energy/btn"), 10, {32, 30});
    CreateEffectBodyEx(1249, window.find(prefix + "/gold/btn"), 10, {28, 30});
    CreateEffectBodyEx(1250, window.find(prefix + "/diamond/btn"), 10, {30, 30});
}

void leaveClones(const std::vector<int>& links) {
    // A link that could be followed ends it here; otherwise the menu of events is entered. Closing
    // the window is left to the caller.
    if (returnThroughLink(links)) return;
    enter(Place::AllFunctions);
    EventSystem::m_pMySelf->PushEvent(EventId::kAllFunctionsTeamChanged);
}
