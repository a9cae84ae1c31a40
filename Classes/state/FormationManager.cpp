#include "state/FormationManager.h"

#include "systems/LoggerSystem.h"

FormationManager::FormationManager() {}

void FormationManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("FormationManager::LoadPlayer is still to be written\n");
}
