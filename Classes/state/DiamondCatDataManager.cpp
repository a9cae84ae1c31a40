#include "state/DiamondCatDataManager.h"

#include "systems/LoggerSystem.h"

void DiamondCatDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("DiamondCatDataManager::LoadPlayer is still to be written\n");
}

void DiamondCatDataManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("DiamondCatDataManager::LoadHeartbeat is still to be written\n");
}
