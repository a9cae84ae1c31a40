#include "state/ShopDataManager.h"

#include "systems/LoggerSystem.h"

void ShopDataManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("ShopDataManager::LoadHeartbeat is still to be written\n");
}
