#include "tables/GrowthTables.h"

#include "tables/FieldText.h"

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
    COLUMN(m_fValue);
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

template <class Row>
static bool readGold(Row& row, std::string_view text, int) {
    return fieldText::number(text, row.m_vecGold.emplace_back());
}

TABLE(SkillLevelUpExpend, "skill_levelup_expend") {
    COLUMN(m_nId);
    for (const char* title : {"gold1", "gold2", "gold3", "gold4"})
        COLUMN_READ(title, readGold<SkillLevelUpExpend>, 0);
}

TABLE(PlayerSkillLevelUpCostData, "skill_levelup_expend_player") {
    COLUMN(m_nId);
    for (const char* title :
         {"gold1", "gold2", "gold3", "gold4", "gold5", "gold6", "gold7", "gold8", "gold9", "gold10"})
        COLUMN_READ(title, readGold<PlayerSkillLevelUpCostData>, 0);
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
