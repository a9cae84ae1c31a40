#include "state/HeroSparDataManager.h"

#include "systems/LoggerSystem.h"

void HeroSparDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("HeroSparDataManager::LoadPlayer is still to be written\n");
}

void HeroSparDataManager::InsertHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars) {
    if (!spars.empty()) LoggerSystem::LogWaring("Spars can't be kept yet\n");
}
