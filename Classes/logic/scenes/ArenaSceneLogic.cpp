#include "logic/scenes/ArenaSceneLogic.h"

#include "systems/EventSystem.h"

void ArenaSceneLogic::battleFinish(bool) {
    EventSystem::m_pMySelf->PushEvent(EventId::kStopArenaClock);
}
