/*
 * Sets up a fixed line-up of heroes: the constructor gives them consecutive ids, fills each from
 * his row of the hero table and puts fixed values on top. The ids go into the formation and the
 * data into a map under the same ids, so the other methods only have to look them up.
 */
#include "logic/frame/FightDisplayManager.h"

#include "tables/HeroTables.h"

namespace {

constexpr int64_t kFirstId = 9987654320;
constexpr int kTemplates[] = {30, 32, 33, 34};  // the lead first

// What the table doesn't say about them.
const std::pair<int, float> kGrown[] = {
    {14, 2.0f}, {32, 0.05f}, {34, 2.0f}, {HeroProperty::StarLevel, 4.0f}, {HeroProperty::AdvLevel, 8.0f}};

// Writes the row's 13 values to consecutive property numbers from MaxHp on, so the array has to
// keep the order of those numbers. kGrown comes last and wins where both set the same property.
void setProperties(HeroData& hero, const HeroItemData& row) {
    const float values[] = {float(row.m_nMaxHp),    float(row.m_nAttack),      float(row.m_nMagicAttack),
                            float(row.m_nDefend),   float(row.m_nMagicDefend), float(row.m_nHit),
                            float(row.m_nDodge),    float(row.m_nCrit),        float(row.m_nTenacity),
                            float(row.m_nSunder),   float(row.m_nParry),       row.m_fAttackSpeed,
                            float(row.m_nMoveSpeed)};
    int property = HeroProperty::MaxHp;
    for (float value : values)
        hero.SetProperty(property++, value);
    for (const auto& [grown, value] : kGrown)
        hero.SetProperty(grown, value);
}

}  // namespace

FightDisplayManager::FightDisplayManager() {
    for (int templateId : kTemplates) {
        // The size is read before the id is added: the lead gets kFirstId, the next one kFirstId +
        // 1.
        const int64_t id = kFirstId + int64_t(m_vecFormation.size());
        m_vecFormation.push_back(id);
        HeroData& hero = m_HeroDataMap[id];
        hero.SetId(id);
        hero.setHeroModel(templateId);
        if (const HeroItemData* row = hero.getHeroModel()) setProperties(hero, *row);
    }
}

int FightDisplayManager::GetHeroTemplateId(int64_t id) const {
    const HeroData* hero = GetDataByUId(id);
    return hero ? hero->GetTemplateId() : 0;
}

const HeroData* FightDisplayManager::GetDataByUId(int64_t id) const {
    const auto hero = m_HeroDataMap.find(id);
    return hero == m_HeroDataMap.end() ? nullptr : &hero->second;
}
