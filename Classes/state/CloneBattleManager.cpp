#include "state/CloneBattleManager.h"

#include "systems/LoggerSystem.h"

void CloneBattleManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("CloneBattleManager::LoadHeartbeat is still to be written\n");
}
