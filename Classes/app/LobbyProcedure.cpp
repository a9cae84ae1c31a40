/*
 * Opens the hub with chat and music, in the place that the player had left or else in the town,
 * and clears up on the way out.
 */
#include "app/LobbyProcedure.h"

#include "app/Steps.h"
#include "state/Places.h"
#include "systems/LinkToSystem.h"
#include "systems/ProfSystem.h"
#include "systems/SettingKeys.h"
#include "systems/events/SocialEvents.h"

void LobbyProcedure::Init() {
    {
        ProfChunk chunk("LobbyProcedure::Init()");
        if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kDemoFightRunning))
            VariableSystem::m_pMySelf->SetVariable(SettingKey::kDemoFightRunning, false);
        steps::push({EventId::kShowChat});
        // Only when there is nothing to reopen are pending jumps ended and the town entered.
        if (!reopenPlace()) {
            LinkToSystem::m_pMySelf->endJumps();
            enter(Place::Town);
        }
        steps::playMusic("LobbyProcedure::Play worldmap.mp3");
    }
    logEnter();
}

void LobbyProcedure::Destroy() {
    {
        ProfChunk chunk("LobbyProcedure::Destroy()");
        // Goes through all places, whichever of them was open.
        for (const PlaceRow& place : places())
            steps::push(place.windows);
    }
    steps::stopMusic("LobbyProcedure::StopBackground Music");
    logLeave();
}
