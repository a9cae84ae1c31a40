/*
 * Holds what one hero is at the moment: properties, skill levels, skill groups, and the ids of
 * what he wears. The constructor fills it from a message, except for the worn things, which are
 * bound later. The lead is told by comparing ids with the local player, so that id has to be known
 * before he is built. Putting a spar on or off changes the hero, the spar's own record and the bag
 * together, and these three must agree.
 */
#include "state/HeroData.h"

#include "records/Heroes.pb.h"
#include "state/EquipItemManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/GrowthTables.h"
#include "tables/RoleTable.h"

static constexpr HeroData::SkillCells kNoSkills = {-1, -1, -1, -1};

HeroData::HeroData(const PB_Hero& message)
    : m_llId(message.heroid()),
      m_nTemplateId(message.herotemplateid()),
      m_nSkillGroup(message.currskillgroupid()) {
    for (const PB_SkillGroup& group : message.skillgroups()) {
        // Each group starts with four times -1, so a cell that the message leaves out stays empty.
        // A group sent twice is merged, the later cells winning.
        SkillCells& skills = m_mapSkillGroup.emplace(group.groupid(), kNoSkills).first->second;
        // The index comes from the server and is checked, as writing beyond the four places would
        // damage memory.
        for (const PB_SkillCell& cell : group.cells())
            if (cell.index() >= 0 && cell.index() < int(skills.size())) skills[cell.index()] = cell.skillid();
    }
    for (const PB_HeroSkill& skill : message.skills())
        m_mapSkillLevel[skill.skilltemplateid()] = skill.level();
    for (const PB_HeroProperty& property : message.heroproperties())
        SetProperty(property.type(), property.value());
    // Sets the level once more, so that the lead's template is looked up even if the message
    // brought no awakening level; it then counts as 0.
    if (IsMainHero()) SetProperty(HeroProperty::AwakeLevel, GetProperty(HeroProperty::AwakeLevel));
    UpdateMaxExp();
}

const HeroItemData* HeroData::getHeroModel() const {
    return heroes().GetDataById(m_nTemplateId);
}

std::string HeroData::GetName() const {
    if (IsMainHero()) return localPlayer().GetPlayerName();
    const HeroItemData* model = getHeroModel();
    return model ? model->m_strName : "";
}

bool HeroData::IsMainHero() const {
    return m_llId == localPlayer().GetMainHeroID();
}

float HeroData::GetProperty(int property) const {
    auto value = m_mapProperty.find(property);
    return value == m_mapProperty.end() ? 0 : value->second;
}

int HeroData::GetIntProperty(int property) const {
    // A float beyond the range of int has no defined conversion. Within the limit the fraction is
    // cut off: 12.9 becomes 12.
    const float kLargest = 1e9f;  // no server sends more, but damaged replies do
    return int(std::clamp(GetProperty(property), -kLargest, kLargest));
}

void HeroData::SetProperty(int property, float value) {
    m_mapProperty[property] = value;
    // The value is stored by now; only the lead's awakening goes on to the role table. Without a
    // row for that level he keeps his template. Whoever indexes heroes by template must compare it
    // before and after this call, as HeroDataManager does.
    if (property != HeroProperty::AwakeLevel || !IsMainHero()) return;
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(),
                                                                               GetIntProperty(property));
    if (role) m_nTemplateId = role->m_nHeroId;
}

void HeroData::UpdateMaxExp() {
    const HeroLevelUp* row =
        TDataManager<HeroLevelUp>::m_pMySelf->GetDataByID(GetIntProperty(HeroProperty::Level));
    // A level without a row leaves the former maximum in place.
    if (row) m_mapProperty[HeroProperty::MaxExp] = float(IsMainHero() ? row->m_nLeadExp : row->m_nHeroExp);
}

int HeroData::GetSkillLevel(int skillId) const {
    auto level = m_mapSkillLevel.find(skillId);
    return level == m_mapSkillLevel.end() ? 1 : level->second;
}

void HeroData::SetSkillLevel(int skillId, int level) {
    m_mapSkillLevel[skillId] = level;
    EventSystem::m_pMySelf->PushEvent(EventId::kHeroSkillChanged, _to_event_param_(skillId));
}

// Gives a reference into the map, or to the constant for an unknown group; a later SetSkillGroup
// changes what a held reference shows.
const HeroData::SkillCells& HeroData::GetSkillGroup(int group) const {
    auto skills = m_mapSkillGroup.find(group);
    return skills == m_mapSkillGroup.end() ? kNoSkills : skills->second;
}

void HeroData::SetCurrentSkillGroup(int group) {
    m_nSkillGroup = group;
    PlayerChanges::note();
}

void HeroData::SetSkillGroup(int group, const SkillCells& skills) {
    m_mapSkillGroup[group] = skills;
    PlayerChanges::note();
}

int64_t HeroData::GetEquipIdByType(int slotType) const {
    auto equip = m_mapEquip.find(slotType);
    return equip == m_mapEquip.end() ? -1 : equip->second;
}

bool HeroData::IsHaveEquipment(int equipTemplateId) const {
    // The map holds ids of single pieces, so each is looked up for its template. Pieces that the
    // manager doesn't know are passed over.
    for (auto& [slotType, equipId] : m_mapEquip) {
        const EquipItem* equip = equipment().getEquipById(equipId);
        if (equip && equip->m_nTemplateId == equipTemplateId) return true;
    }
    return false;
}

int64_t HeroData::GetHeroSparIdByPos(int position) const {
    auto spar = m_mapSpar.find(position);
    return spar == m_mapSpar.end() ? -1 : spar->second;
}

void HeroData::EquipHeroSpar(int position, int64_t sparId) {
    HeroSparDataManager& spars = *HeroSparDataManager::m_pMySelf;
    HeroSparInstanceData* spar = spars.GetSparByUId(sparId);
    if (!spar || position < 1 || position > 6) return;
    // The order matters. Moving a spar from position 2 to 5 first takes it off at 2, which puts it
    // into the bag, then clears 5, and only at the end removes it from the bag again. An empty
    // position gives -1, for which TakeoffHeroSpar finds nothing.
    if (HeroData* wearer = heroes().GetDataByUId(spar->m_llHeroId)) wearer->TakeoffHeroSpar(sparId);
    TakeoffHeroSpar(GetHeroSparIdByPos(position));
    m_mapSpar[position] = sparId;
    spar->m_llHeroId = m_llId;
    spar->m_nPosition = position;
    spars.DeleteHeroSparFromBag(sparId);
}

void HeroData::TakeoffHeroSpar(int64_t sparId) {
    auto worn = std::find_if(m_mapSpar.begin(), m_mapSpar.end(),
                             [sparId](const auto& entry) { return entry.second == sparId; });
    if (worn == m_mapSpar.end()) return;
    m_mapSpar.erase(worn);
    HeroSparInstanceData* spar = spars().GetSparByUId(sparId);
    // The hero has let go of the spar even if its record is gone; then there is nothing to put
    // back into the bag.
    if (!spar) return;
    spar->m_llHeroId = 0;
    spar->m_nPosition = 0;
    spars().InsertHeroSparToBag(sparId);
}
