#include "state/ActivityOpenTimeDataManager.h"

#include "systems/LoggerSystem.h"

void ActivityOpenTimeDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("ActivityOpenTimeDataManager::LoadPlayer is still to be written\n");
}

void ActivityOpenTimeDataManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("ActivityOpenTimeDataManager::LoadHeartbeat is still to be written\n");
}

void ActivityOpenTimeDataManager::Tick() {}
