#include "state/HeroLeagueDataManager.h"

#include "systems/LoggerSystem.h"

HeroData* HeroLeagueDataManager::GetLeagueHeroData(int64_t heroId, int formationType) {
    auto find = [&](int type) -> HeroData* {
        auto& heroes = m_mapHero[type];
        auto hero = heroes.find(heroId);
        return hero == heroes.end() ? nullptr : &hero->second.m_Hero;
    };
    if (HeroData* hero = find(formationType)) return hero;
    for (auto& [type, heroes] : m_mapHero)
        if (HeroData* hero = find(type)) return hero;
    return nullptr;
}

void HeroLeagueDataManager::moveHeroFormation(int64_t heroId, int toType, int fromType) {
    LoggerSystem::LogWaring("HeroLeagueDataManager::moveHeroFormation is still to be written\n");
}

void HeroLeagueDataManager::releaseEquipId_HeroLeague(int64_t equipId, int formationType) {
    LoggerSystem::LogWaring("HeroLeagueDataManager::releaseEquipId_HeroLeague is still to be written\n");
}

void HeroLeagueDataManager::UpdateHeroProps(
    const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes, int formationType) {
    LoggerSystem::LogWaring("HeroLeagueDataManager::UpdateHeroProps is still to be written\n");
}
