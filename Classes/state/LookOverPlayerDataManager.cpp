/*
 * Turns the server's record of another player into the game's own hero, equipment and spar
 * objects, so that windows can look them up by id. UpdatePlayerData throws away the previous
 * player and walks through the line-ups, while AddHero stores each hero once together with what he
 * wears. A hero holds just the ids of his things, and these lead to the equipment and spar maps.
 * Pointers from the lookups point into those maps, so they must not be kept across the next
 * UpdatePlayerData.
 */
#include "state/LookOverPlayerDataManager.h"

#include "records/OtherPlayers.pb.h"
#include "state/LineUp.h"
#include "tables/EquipTables.h"
#include "tables/RoleTable.h"

// Repacks the cached record as a PB_Hero, because HeroData is built from that message. Equipment
// and spars are not copied here; AddHero attaches them afterwards.
static HeroData toHero(const PB_CachedHero& message) {
    PB_Hero hero;
    hero.set_heroid(message.heroid());
    hero.set_herotemplateid(message.herotemplateid());
    *hero.mutable_heroproperties() = message.heroproperties();
    for (const PB_CachedSkill& skill : message.skills()) {
        PB_HeroSkill* copy = hero.add_skills();
        copy->set_skilltemplateid(skill.skilltemplateid());
        copy->set_level(skill.level());
    }
    HeroData result(hero);
    if (!RoleDataManager::CheckIsLeadingRole(message.herotemplateid())) return result;
    // A lead looks as he has awakened.
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
        RoleDataManager::GetRoleTypeByMainHeroId(message.herotemplateid()),
        result.GetIntProperty(HeroProperty::AwakeLevel));
    // Without a table row for this awakening level the hero keeps the model he was built with.
    if (role) result.setHeroModel(role->m_nHeroId);
    return result;
}

void LookOverPlayerDataManager::UpdatePlayerData(const PB_CachedRole& role) {
    // Assigns the RoleInfo part alone and leaves the line-ups as they were, hence the separate
    // clear below.
    static_cast<RoleInfo&>(m_playerData) = RoleInfo(role.simpleroleinfo());
    m_playerData.m_vecFormations.clear();
    m_vecHeroList.clear();
    m_mapHeroes.clear();
    m_mapEquips.clear();
    m_mapSpars.clear();
    for (const PB_CachedHeroFormation& message : role.detailroleinfo().formation()) {
        auto& formation = m_playerData.m_vecFormations.emplace_back();
        formation.m_nType = message.formationtype();
        formation.m_llFighting = message.fighting();
        for (const PB_CachedHeroFormationCell& cell : message.cells()) {
            formation.m_vecHero.push_back(cell.hero().heroid());
            AddHero(cell.hero());
        }
    }
    if (m_playerData.m_vecFormations.empty()) return;

    // The at() calls can't throw here: each id in a line-up went through AddHero in the loop
    // above.
    auto distance = [this](int64_t heroId) { return attackDistance(m_mapHeroes.at(heroId).GetTemplateId()); };
    std::vector<int64_t> leads;
    for (int64_t heroId : m_playerData.m_vecFormations[0].m_vecHero) {
        if (RoleDataManager::CheckIsLeadingRole(m_mapHeroes.at(heroId).GetTemplateId()))
            leads.push_back(heroId);
        else
            insertByAttackDistance(m_vecHeroList, heroId, distance);
    }
    // Leads were kept out of the sorting and now go in front in line-up order: from hero A, lead
    // L, hero B comes L, then A and B by distance.
    m_vecHeroList.insert(m_vecHeroList.begin(), leads.begin(), leads.end());
}

void LookOverPlayerDataManager::AddHero(const PB_CachedHero& message) {
    // The first appearance counts: with line-ups 7, 8 and 8, 9 the map gets 7, 8 and 9, and the
    // second record of 8 is dropped along with its equipment.
    auto [place, isNew] = m_mapHeroes.emplace(message.heroid(), toHero(message));
    if (!isNew) return;  // he stands in several line-ups
    HeroData& hero = place->second;
    for (const PB_CachedEquipment& worn : message.equipments()) {
        const EquipData* model = TDataManager<EquipData>::m_pMySelf->GetDataByID(worn.equiptemplateid());
        // A piece whose template this client doesn't know is left out of both the hero and the
        // equipment map.
        if (!model) continue;
        hero.m_mapEquip.emplace(model->m_nType, worn.equipid());
        EquipItem& equip = m_mapEquips[worn.equipid()];
        equip.m_llEquipId = worn.equipid();
        equip.m_llHeroId = hero.GetId();
        equip.m_nTemplateId = worn.equiptemplateid();
        equip.m_pTemplate = model;
        equip.m_nLevel = worn.level();
        // The record has one forge level, which serves as the current and the highest one.
        equip.m_nForgeLevel = equip.m_nMaxForgeLevel = worn.forgelevel();
        equip.m_nRefineLevel = worn.refinelevel();
        for (const PB_HeroProperty& property : worn.equipproperties())
            equip.m_mapProps.emplace(property.type(), property.value());
    }
    for (const PB_CachedSpar& worn : message.spars()) {
        hero.m_mapSpar.emplace(worn.herosparposition(), worn.sparid());
        HeroSparInstanceData& spar = m_mapSpars[worn.sparid()];
        spar.m_llSparId = worn.sparid();
        spar.m_llHeroId = hero.GetId();
        spar.m_nPosition = worn.herosparposition();
        spar.m_nTemplateId = worn.spartemplateid();
        spar.m_nLevel = worn.level();
        spar.m_nMaxLevel = HeroSparDataManager::GetMaxLevel(worn.spartemplateid());
        for (const PB_HeroProperty& property : worn.sparproperties())
            spar.m_mapProperty.emplace(property.type(), property.value());
    }
}

template <class Map>
static auto* find(const Map& map, int64_t id) {
    auto entry = map.find(id);
    return entry == map.end() ? nullptr : &entry->second;
}

const HeroData* LookOverPlayerDataManager::GetHeroById(int64_t heroId) const {
    return find(m_mapHeroes, heroId);
}
const EquipItem* LookOverPlayerDataManager::GetEquipById(int64_t equipId) const {
    return find(m_mapEquips, equipId);
}
const HeroSparInstanceData* LookOverPlayerDataManager::GetSparById(int64_t sparId) const {
    return find(m_mapSpars, sparId);
}
