/*
 * Describes the tables of hero templates, spar templates and spar bag sizes. Loading a hero does
 * more than store him: once the base class has accepted the line, his skills and the orders he
 * uses them in are compared with the skill table, and faults go to the log. That comparison needs
 * the skill manager to exist first. The bag size is looked up by level range instead of by exact
 * level.
 */
#include "tables/HeroTables.h"

#include "engine/Log.h"
#include "tables/FieldText.h"
#include "tables/SkillOrders.h"
#include "tables/SkillTable.h"

// Expects two numbers such as "40,25.5". A text with only one fails, because nothing is left for
// the second piece.
static bool readTolerance(HeroItemData& row, std::string_view text, int) {
    std::string_view x, y;
    return fieldText::nextPiece(text, ',', x) && fieldText::nextPiece(text, ',', y) &&
           fieldText::number(x, row.m_fFollowToleranceX) && fieldText::number(y, row.m_fFollowToleranceY);
}

TABLE(HeroItemData, "hero") {
    // A hero's skill id may belong to any of these three tables, so the role skill and the four
    // slots share the list.
    static const char* const skills = "skill,skill_passivity,skill_combo";
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_nQuality);
    SKIPPED_NUMBER("unused");
    COLUMN(m_nAptitude);
    COLUMN(m_nProfession);
    COLUMN(m_nAvatarId).link("avatar");
    COLUMN(m_fScale);
    COLUMN(m_nDiscoverRange);
    COLUMN(m_nSoulId).link("item");
    COLUMN(m_nSoulCount);
    COLUMN(m_nMaxHp);
    COLUMN(m_nAttack);
    COLUMN(m_nDefend);
    COLUMN(m_nMagicAttack);
    COLUMN(m_nMagicDefend);
    COLUMN(m_nHit);
    COLUMN(m_nDodge);
    COLUMN(m_nCrit);
    COLUMN(m_nTenacity);
    COLUMN(m_nSunder);
    COLUMN(m_nParry);
    COLUMN(m_fAttackSpeed);
    COLUMN(m_nMoveSpeed);
    COLUMN(m_nRoleSkillId).link(skills);
    for (size_t i = 0; i < row.m_arrSkillId.size(); i++)
        COLUMN_AS("skillId" + std::to_string(i + 1), m_arrSkillId[i]).link(skills);
    COLUMN(m_vecOpeningOrder).optional();
    COLUMN(m_vecLoopOrder).optional();
    COLUMN(m_strSort).size(64).optional();
    COLUMN(m_strDescription).size(512).optional();
    COLUMN(m_vecFeature).split('|').optional();
    COLUMN(m_nFormationRow);
    COLUMN(m_strText).size(256).optional();
    COLUMN(m_nFightField);
    COLUMN(m_nFollowOffsetX);
    COLUMN_READ("followTolerance", readTolerance, 0);
    COLUMN(m_nMovableField);
    COLUMN(m_nDisplayAvatarId).link("avatar");
    COLUMN(m_bCallable);
}

int HeroItemDataManager::LoadData(char* line, unsigned int length) {
    if (!TDataManager<HeroItemData>::LoadData(line, length)) return 0;
    // Without a skill manager there is nothing to compare with, so the hero counts as loaded and
    // goes unchecked.
    if (!SkillDataManager::m_pMySelf) return 1;
    // The line is read a second time into a row that serves the checks alone and is then dropped.
    // This relies on the first reading leaving the text as it was.
    HeroItemData hero;
    HeroItemData::table().read(line, length, &hero);
    // An empty slot holds -1 and is no fault.
    for (int skillId : hero.m_arrSkillId)
        if (skillId != -1 && !isKnownSkill(skillId, true))
            engine::log("heroId = %d, skillId = %d can not be found", hero.m_nId, skillId);
    std::vector<int> skillIds(hero.m_arrSkillId.begin(), hero.m_arrSkillId.end());
    for (const std::string& fault : checkSkillOrders("heroId = " + std::to_string(hero.m_nId), skillIds,
                                                     hero.m_vecOpeningOrder, hero.m_vecLoopOrder))
        engine::log("%s", fault.c_str());
    return 1;
}

TABLE(HeroSparData, "spar") {
    COLUMN(m_nId);
    COLUMN(m_strName).size(64);
    COLUMN(m_strDescription);
    COLUMN(m_strRecommendation);
    COLUMN(m_strIcon);
    COLUMN(m_nQuality);
    COLUMN(m_nType);
    COLUMN(m_nKind);
}

TABLE(HeroSparBagSizeData, "spar_bag_size") {
    COLUMN(m_nLevel).key();
    COLUMN(m_nSize);
}

// Relies on rows in ascending level. With rows 10 for 50 spars and 20 for 80, level 10 gives 50,
// level 11 gives 80 and level 25 still 80; an empty table gives 0.
int HeroSparBagSizeDataManager::GetBagSizeByLevel(int playerLevel) const {
    for (const HeroSparBagSizeData& row : m_rows)
        if (row.m_nLevel >= playerLevel) return row.m_nSize;
    return m_rows.empty() ? 0 : m_rows.back().m_nSize;
}
