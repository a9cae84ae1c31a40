#include "state/PayListDataManager.h"

#include "systems/LoggerSystem.h"

void PayListDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("PayListDataManager::LoadPlayer is still to be written\n");
}

void PayListDataManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("PayListDataManager::LoadHeartbeat is still to be written\n");
}
