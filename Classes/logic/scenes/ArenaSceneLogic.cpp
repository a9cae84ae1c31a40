/*
 * When a fight is over, stops the arena clock, whoever won.
 */
#include "logic/scenes/ArenaSceneLogic.h"

#include "systems/EventSystem.h"
#include "systems/events/SocialEvents.h"

void ArenaSceneLogic::battleFinish(bool) {
    EventSystem::m_pMySelf->PushEvent(EventId::kStopArenaClock);
}
