/*
 * Describes the tables that hold one row for each step of a hero's advancement, a hero's stars or
 * a spar's level. Their first two keys are the owner's id and the step. Both hero tables share the
 * growth columns of addGrowUp, and GetGrowUpProp reads them back by number.
 */
#include "tables/HeroStepTables.h"

template <class Row>
static void addGrowUp(Table& table, const Row& row) {
    // Defence stands before magic attack.
    COLUMN_AS("growUpHp", m_arrGrowUp[0]);
    COLUMN_AS("growUpAttack", m_arrGrowUp[1]);
    // A slot is the property number less 1, so defence, property 4, goes to slot 3 although its
    // column comes third.
    COLUMN_AS("growUpDefend", m_arrGrowUp[3]);
    COLUMN_AS("growUpMagicAttack", m_arrGrowUp[2]);
    COLUMN_AS("growUpMagicDefend", m_arrGrowUp[4]);
}

TABLE(HeroAdvLevelUpData, "hero_adv_level_up") {
    COLUMN(m_nHeroId).key().link("hero");
    COLUMN(m_nAdvanceLevel).key();
    COLUMN(m_nNeedLevel).optional();
    COLUMN(m_vecItemId).link("item").optional();
    COLUMN(m_vecItemCount).optional();
    COLUMN(m_nGold).optional();
    addGrowUp(table, row);
    COLUMN(m_vecSkillId).link("skill,skill_passivity,skill_combo").optional();
}

float HeroAdvLevelUpData::GetGrowUpProp(int property) const {
    return property >= 1 && property <= 5 ? m_arrGrowUp[property - 1] : 0;
}

TABLE(HeroStarLevelUpData, "hero_star_level_up") {
    COLUMN(m_nHeroId).key().link("hero");
    COLUMN(m_nStar).key();
    COLUMN(m_nFragments);
    SKIPPED_NUMBER("unused");
    COLUMN(m_nGold);
    addGrowUp(table, row);
    COLUMN(m_vecSkillId).link("skill,skill_passivity,skill_combo").optional();
}

// Growth 53 reads slot 2, magic attack; numbers outside the range give 0 and never reach the
// array.
float HeroStarLevelUpData::GetGrowUpProp(int growth) const {
    return growth >= 51 && growth <= 55 ? m_arrGrowUp[growth - 51] : 0;
}

TABLE(HeroSparLevelUpData, "spar_levle_up") {
    COLUMN(m_nSparId).key().link("spar");
    COLUMN(m_nLevel).key();
    COLUMN(m_vecProperty).optional();
    COLUMN(m_vecValue).optional();
    COLUMN(m_nCost).optional();
    COLUMN(m_nEnergy);
}
