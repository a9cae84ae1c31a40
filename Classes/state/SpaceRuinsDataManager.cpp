#include "state/SpaceRuinsDataManager.h"

#include "systems/LoggerSystem.h"

void SpaceRuinsDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("SpaceRuinsDataManager::LoadPlayer is still to be written\n");
}

const SpaceRuinsDataManager::HeroStatus* SpaceRuinsDataManager::getSelfHeroDataById(int64_t heroId) const {
    auto status = m_mapSelfHero.find(heroId);
    return status == m_mapSelfHero.end() ? nullptr : &status->second;
}
