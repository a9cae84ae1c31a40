#include "state/MarketActivityDataManager.h"

#include "systems/LoggerSystem.h"

void MarketActivityDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("MarketActivityDataManager::LoadPlayer is still to be written\n");
}
