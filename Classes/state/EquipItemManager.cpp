#include "state/EquipItemManager.h"

#include "state/HeroDataManager.h"
#include "systems/LoggerSystem.h"
#include "tables/EquipTables.h"

void EquipItemManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("EquipItemManager::LoadPlayer is still to be written\n");
}

void EquipItemManager::setEquipData(const google::protobuf::RepeatedPtrField<PB_Equipment>& equipments) {
    if (!equipments.empty()) LoggerSystem::LogWaring("Equipment can't be kept yet\n");
}

void EquipItemManager::refreshEquipData() {}

bool EquipItemManager::isHeroEquipNeedDoSomeThing() const {
    return false;
}

EquipItem* EquipItemManager::getEquipById(int64_t equipId) {
    auto equip = m_mapEquips.find(equipId);
    return equip == m_mapEquips.end() ? nullptr : &equip->second;
}

void EquipItemManager::bindEquipId(int64_t heroId, int64_t equipId) {
    EquipItem* equip = getEquipById(equipId);
    HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(heroId);
    if (!equip || !equip->m_pTemplate || !hero) return;
    releaseEquipId(equipId);
    releaseEquipId(hero->GetEquipIdByType(equip->m_pTemplate->m_nType));
    hero->m_mapEquip[equip->m_pTemplate->m_nType] = equipId;
    equip->m_llHeroId = heroId;
}

void EquipItemManager::releaseEquipId(int64_t equipId) {
    EquipItem* equip = getEquipById(equipId);
    if (!equip) return;
    HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(equip->m_llHeroId);
    if (hero && equip->m_pTemplate && hero->GetEquipIdByType(equip->m_pTemplate->m_nType) == equipId)
        hero->m_mapEquip.erase(equip->m_pTemplate->m_nType);
    equip->m_llHeroId = -1;
}
