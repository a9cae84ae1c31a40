#include "state/SpaceRuinsDataManager.h"

#include "systems/LoggerSystem.h"

void SpaceRuinsDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("SpaceRuinsDataManager::LoadPlayer is still to be written\n");
}
