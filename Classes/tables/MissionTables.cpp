/*
 * Binds the columns of the tables for daily missions, achievements, fighting rewards, the diamond
 * draw and choice boxes to the fields of their rows. There is no logic beyond that: a link marks
 * ids that belong to another table.
 */
#include "tables/MissionTables.h"

TABLE(DayMissionData, "daily_mission") {
    COLUMN(m_nId);
    COLUMN(m_nKind);
    COLUMN(m_nTarget);
    COLUMN(m_nActiveness);
    COLUMN(m_vecReward).optional();
    COLUMN(m_nGotoId);
    COLUMN(m_nValue);
    COLUMN(m_strTitle).optional();
    COLUMN(m_strDescription).size(256).optional();
    COLUMN(m_strIcon).optional();
}

TABLE(DayActivenessRewardData, "daily_mission_reward") {
    COLUMN(m_nId);
    COLUMN(m_nActiveness);
    COLUMN(m_vecReward).optional();
}

TABLE(EnergyData, "daily_get_energy") {
    COLUMN(m_nId);
    // The row has an id of its own, so the energy of a mission is found by this column and not by
    // m_nId.
    COLUMN(m_nMissionId).link("daily_mission");
    COLUMN(m_nEnergy);
    COLUMN(m_nValue1);
    COLUMN(m_nValue2);
}

TABLE(DayMissVipGetReward, "daily_get_vip_reward") {
    COLUMN(m_nId);
    COLUMN(m_vecReward).optional();
}

TABLE(AchievementTypeData, "achieve_type") {
    COLUMN(m_nId);
    // No field of the row takes these three columns; they are named all the same, as are the three
    // in "achieve".
    SKIPPED("unused1");
    SKIPPED("unused2");
    SKIPPED("unused3");
    COLUMN(m_strIcon);
    COLUMN(m_strName);
    COLUMN(m_nLinkId);
}

TABLE(AchievementData, "achieve") {
    COLUMN(m_nId);
    COLUMN(m_nTypeId).link("achieve_type");
    COLUMN(m_strTitle).optional();
    COLUMN(m_strDescription).size(256).optional();
    COLUMN(m_nTarget);
    SKIPPED("unused1");
    SKIPPED("unused2");
    SKIPPED("unused3");
    COLUMN(m_vecReward).optional();
}

TABLE(AcvitityFightingRankRewardData, "fighting_rank_reward") {
    COLUMN(m_nId);
    COLUMN(m_vecReward).optional();
}

TABLE(AcvitityFightingRewardData, "fighting_reward") {
    COLUMN(m_nId);
    COLUMN(m_nFighting);
    COLUMN(m_vecReward).optional();
}

TABLE(LotteryDiamondPreviewData, "luck_draw_preview") {
    COLUMN(m_nId);
    // The link covers a whole list of ids here, where m_nTypeId above holds a single one.
    COLUMN(m_vecHeroId).link("hero").optional();
}

TABLE(MultiChoiceBoxData, "box_reward_choose") {
    COLUMN(m_nId);
    COLUMN(m_vecReward).optional();
}
