#include "state/HeroSuiteManager.h"

#include "systems/LoggerSystem.h"

void HeroSuiteManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("HeroSuiteManager::LoadPlayer is still to be written\n");
}

void HeroSuiteManager::InsertNewHero(int templateId) {
    LoggerSystem::LogWaring("HeroSuiteManager::InsertNewHero is still to be written\n");
}
