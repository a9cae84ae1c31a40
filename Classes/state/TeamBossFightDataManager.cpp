#include "state/TeamBossFightDataManager.h"

#include "systems/LoggerSystem.h"

void TeamBossFightDataManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("TeamBossFightDataManager::LoadHeartbeat is still to be written\n");
}
