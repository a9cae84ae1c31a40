/*
 * Lists, for the tables about growth and its prices, which column fills which member of a row. The
 * blocks hold no logic beyond that: each names its table, starts with the id and goes on in column
 * order. Members whose column is missing from a block would keep the defaults of their struct, so
 * a new member needs a line here too.
 */
#include "tables/GrowthTables.h"

TABLE(HeroLevelUp, "hero_level_up") {
    COLUMN(m_nId);
    COLUMN(m_nLeadExp);
    COLUMN(m_nHeroExp);
}

TABLE(HeroLvStarAdvConfig, "hero_max_level") {
    COLUMN(m_nId);
    COLUMN(m_nMaxLevel);
    COLUMN(m_nMaxStar);
    COLUMN(m_nMaxAdvance);
}

TABLE(HeroCompoundData, "hero_compose") {
    COLUMN(m_nId);
    COLUMN(m_nGold);
    COLUMN(m_nFragments);
}

TABLE(EquipFuseData, "equipment_compose") {
    COLUMN(m_nId);
    COLUMN(m_nQuality);
    COLUMN(m_nCurrency);
    COLUMN(m_nCost);
    COLUMN(m_nValue);
    COLUMN(m_nPieces);
    COLUMN(m_fSuccessRate);
    // Named by hand because m_nValue above differs from this member only in its prefix.
    COLUMN_AS("value2", m_fValue);
}

TABLE(EquipInheritCostData, "equipment_inherit") {
    COLUMN(m_nId);
    COLUMN(m_nValue);
    COLUMN(m_nGold);
}

TABLE(EquipLevelLimit, "equipment_level_limit") {
    COLUMN(m_nId);
    COLUMN(m_nNeedLevel);
    COLUMN(m_nMaxLevel);
}

TABLE(SkillLevelUpExpend, "skill_levelup_expend") {
    COLUMN(m_nId);
    // The array's size sets the number of columns, here gold1 to gold4. Slot 0 is gold1, so
    // changing the size in the struct changes the expected table as well.
    for (size_t i = 0; i < row.m_arrGold.size(); i++)
        COLUMN_AS("gold" + std::to_string(i + 1), m_arrGold[i]);
}

TABLE(PlayerSkillLevelUpCostData, "skill_levelup_expend_player") {
    COLUMN(m_nId);
    for (size_t i = 0; i < row.m_arrGold.size(); i++)
        COLUMN_AS("gold" + std::to_string(i + 1), m_arrGold[i]);
}

TABLE(PlayerSkillSimpleDesData, "skill_use") {
    COLUMN(m_nId);
    COLUMN(m_strText).size(1024);
}

TABLE(HeroSparLockData, "spar_position") {
    COLUMN(m_nId);
    COLUMN(m_nHeroLevel);
}

TABLE(SparCompoundData, "spar_compose") {
    COLUMN(m_nId);
    // The skipped columns have no member in the row; they are listed so that the columns after
    // them keep their places.
    SKIPPED("name");
    SKIPPED("material");
    COLUMN(m_nGold);
    SKIPPED("text1");
    SKIPPED("text2");
    COLUMN(m_nItemId).link("item");
    COLUMN(m_nItemCount);
}

TABLE(SparTuijianData, "spar_recommend") {
    COLUMN(m_nId).link("hero");
    COLUMN(m_strText);
}

TABLE(BuyExpPriceData, "buy_exp") {
    COLUMN(m_nId).link("item");
    COLUMN(m_nPrice);
}

TABLE(BuyEnergyData, "buytili") {
    COLUMN(m_nId);
    COLUMN(m_nPrice);
}

TABLE(RoleLevelUpData, "role_upgrade") {
    COLUMN(m_nId);
    COLUMN(m_nExp);
    COLUMN(m_nEnergy);
    COLUMN(m_nValue);
    COLUMN(m_nReward);
}

TABLE(BagHeroDetailFormatConfig, "herobag_detail_format_config") {
    COLUMN(m_nId);
    COLUMN(m_nFormat);
}

TABLE(HeroAwakeChallengeTypeData, "hero_awake_instance_info") {
    COLUMN(m_nId);
    COLUMN(m_strName).size(32).optional();
    COLUMN(m_strPicture).size(256).optional();
}
