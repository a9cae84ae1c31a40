#include "tables/ModeTables.h"

#include "tables/FieldText.h"

TABLE(ArenaHeroPosData, "arena_hero_position") {
    COLUMN(m_nId);
    COLUMN(m_Position);
}

TABLE(SpaceRuinesHeroPosData, "expedition_hero_position") {
    COLUMN(m_nId);
    COLUMN(m_Position);
}

TABLE(ArenaGroupData, "arena_group") {
    COLUMN(m_nId);
    COLUMN(m_strName).size(1024);
    COLUMN(m_nValue1);
    COLUMN(m_nPromotionRank);
    COLUMN(m_nValue2);
}

TABLE(AthleticsRewardPreview, "athletics_reward_preview") {
    COLUMN(m_nId);
    COLUMN(m_strText).size(1024);
    COLUMN(m_vecReward).optional();
}

TABLE(HeroLeagueDataRankRewardData, "hero_league_rank_reward") {
    COLUMN(m_nId);
    COLUMN(m_vecReward);
}

TABLE(ExpeditionRewardData, "expedition_reward") {
    COLUMN(m_nId);
    COLUMN(m_nLayerLevel);
    COLUMN(m_nLayer);
    // 0, which is also the field's initial value, stands for gold worked out from the two gold
    // tables below.
    COLUMN(m_nReward).optional();
    COLUMN(m_nValue);
}

TABLE(ExpeditionRewardSectionData, "expedition_reward_section") {
    COLUMN(m_nId);
    COLUMN(m_nValue1);
    COLUMN(m_nValue2);
}

TABLE(ExpeditionRewardGoldData, "expedition_reward_gold") {
    COLUMN(m_nId);
    COLUMN(m_nGold);
}

TABLE(ExpeditionGoldCoefficientData, "expedition_gold_coefficient") {
    COLUMN(m_nId);
    COLUMN(m_fCoefficient);
}

TABLE(ExpeditionSweepData, "expedition_sweep") {
    COLUMN(m_nId);
    COLUMN(m_nItemId).link("item");
    COLUMN(m_nItemCount);
}

TABLE(WantedMissionTypePicData, "wanted_mission_icon") {
    COLUMN(m_nId);
    COLUMN(m_strPicture).optional();
}

TABLE(WorldBossScoreRankRewardData, "world_boss_reward") {
    COLUMN(m_nId);
    // The row before sets the lower end: after a row with rank 3, one with rank 10 covers the
    // ranks 4 to 10.
    COLUMN(m_nRank);
    COLUMN(m_vecReward);
}

// "x,y;x,y": two corners.
static bool readArea(WorldBossRobotData& row, std::string_view text, int) {
    float corners[4] = {};
    std::string_view corner, piece;
    // i is the place of a corner's x, 0 and then 2, and j runs over its x and y. A corner with a
    // missing or unreadable coordinate ends the reading with false before the row is changed.
    for (int i = 0; i < 4 && fieldText::nextPiece(text, ';', corner); i += 2)
        for (int j = i; j < i + 2; j++)
            if (!fieldText::nextPiece(corner, ',', piece) || !fieldText::number(piece, corners[j]))
                return false;
    // "10,20;110,70" gives the corner 10, 20 and the size 100, 50. The first corner must have the
    // smaller x and y, or the size turns negative.
    row.m_BornArea = {corners[0], corners[1], corners[2] - corners[0], corners[3] - corners[1]};
    return true;
}

TABLE(WorldBossRobotData, "world_boss_robot_rule") {
    COLUMN(m_nId);
    COLUMN_READ("bornArea", readArea, 0);
    // The ranges need just one separator, the comma: "4,9" gives 4 and 9.
    COLUMN(m_vecIdleTime).split(',');
    COLUMN(m_vecWalkDistance).split(',');
    COLUMN(m_vecLine).split(',');
    COLUMN(m_vecReturnTime).split(',');
    COLUMN(m_vecReturnY).split(',');
    COLUMN(m_vecChargeDelay).split(',');
    COLUMN(m_vecChargeY).split(',');
    COLUMN(m_vecAttackTime).split(',');
    COLUMN(m_vecAliveRatio).split(',');
    COLUMN(m_vecFirstAttackTime).split(',');
    COLUMN(m_vecFirstGhostTime).split(',');
}
