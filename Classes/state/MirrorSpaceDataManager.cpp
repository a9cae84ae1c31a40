#include "state/MirrorSpaceDataManager.h"

#include "systems/LoggerSystem.h"

void MirrorSpaceDataManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("MirrorSpaceDataManager::LoadHeartbeat is still to be written\n");
}
