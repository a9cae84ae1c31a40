#include "state/HeroDataManager.h"

#include "state/LocalPlayerDataManager.h"
#include "systems/LoggerSystem.h"

struct HeroDataManager::Messages {};

HeroDataManager::HeroDataManager() : m_messages(std::make_unique<Messages>()) {}
HeroDataManager::~HeroDataManager() = default;

const HeroItemData* HeroDataManager::GetDataById(int templateId) const {
    const auto* heroes = TDataManager<HeroItemData>::m_pMySelf;
    return heroes ? heroes->GetDataByID(templateId) : nullptr;
}

HeroData* HeroDataManager::GetDataByUId(int64_t heroId) {
    auto hero = m_mapHero.find(heroId);
    return hero == m_mapHero.end() ? nullptr : &hero->second;
}

bool HeroDataManager::IsHaveHeroByTemplateId(int templateId) const {
    return m_mapByTemplate.count(templateId) > 0;
}

void HeroDataManager::SaveCurrentHeroBagCache() {
    m_setBagCache.clear();
    for (auto& [templateId, heroId] : m_mapByTemplate)
        m_setBagCache.insert(templateId);
}

int64_t HeroDataManager::GetMainHeroID() const {
    return LocalPlayerDataManager::m_pMySelf->GetMainHeroID();
}

void HeroDataManager::InsertHeros(const google::protobuf::RepeatedPtrField<PB_Hero>& heroes) {
    if (!heroes.empty()) LoggerSystem::LogWaring("Heroes can't be kept yet\n");
}

void HeroDataManager::UpdateHeroProps(
    const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes) {
    if (!changes.empty()) LoggerSystem::LogWaring("Properties of heroes can't be changed yet\n");
}

int HeroDataManager::GetStar(int templateId) const {
    return 0;
}

bool HeroDataManager::IsHaveEquipment(int templateId, int equipId) const {
    return false;
}

bool HeroDataManager::IsOnMainFormation(int templateId) const {
    return false;
}

std::vector<int> HeroDataManager::GetHeroIds() const {
    return {};
}

void HeroDataManager::LoadPlayer(const PB_Player& player) {
    InsertHeros(player.herobag());
}

void HeroDataManager::Tick() {}
