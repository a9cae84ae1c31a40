#include "state/FormationManager.h"

#include "systems/LoggerSystem.h"

FormationManager::FormationManager() {}

void FormationManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("FormationManager::LoadPlayer is still to be written\n");
}

void FormationManager::UpdateFormation(const PB_FormationOperateResult& result) {
    LoggerSystem::LogWaring("FormationManager::UpdateFormation is still to be written\n");
}
