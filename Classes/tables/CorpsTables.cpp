/*
 * Describes the corps tables, one block for each record, so that the reader, the checker and the
 * header line of a new file share one list. The COLUMN lines follow the columns of the file from
 * left to right; swapping two of them puts values into the wrong fields. No column here is
 * optional, so a line that ends early is refused.
 */
#include "tables/CorpsTables.h"

TABLE(CorpsIconData, "legion_icon") {
    COLUMN(m_nId);
    COLUMN(m_strFile);
}

TABLE(CorpsLogData, "army_group_log_event") {
    COLUMN(m_nId);
    // Keeps up to 1023 bytes, while m_strText2 below stays at the usual 127.
    COLUMN(m_strText).size(1024);
    COLUMN(m_strText2);
}

TABLE(CorpsDonateData, "army_group_donate") {
    COLUMN(m_nId);
    COLUMN(m_nVipLevel);
    COLUMN(m_nValue1);
    COLUMN(m_nCost);
    COLUMN(m_nGain1);
    COLUMN(m_nGain2);
    COLUMN(m_nValue2);
    COLUMN(m_strText);
}

TABLE(CorpsLobbyUpgradeData, "army_group_hall_upgrade") {
    COLUMN(m_nId);
    COLUMN(m_nValue);
}

TABLE(CorpsShopUpgradeData, "army_group_shop_upgrade") {
    COLUMN(m_nId);
    COLUMN(m_nExp);
    COLUMN(m_strDescription).size(256);
    // Numbers are parted by a comma here, not by the default semicolon: "4,5" opens places 4 and
    // 5.
    COLUMN(m_vecGoods).split(',');
}

TABLE(CorpsGoldmineUpgradeData, "army_group_mine_upgrade") {
    COLUMN(m_nId);
    COLUMN(m_nExp);
    COLUMN(m_strDescription).size(256);
}

TABLE(CorpsGoldmineData, "army_group_mine") {
    COLUMN(m_nId);
    COLUMN(m_nFreeTimes);
    COLUMN(m_fRate);
}

TABLE(CorpsGoldmineExploitData, "army_group_mine_exploit") {
    COLUMN(m_nId);
    COLUMN(m_fRate);
    COLUMN(m_nPrice);
}

TABLE(CorpsGoldmineConfigData, "army_group_mine_config") {
    COLUMN(m_nId);
    COLUMN(m_fAdvancedTimes);
    COLUMN(m_fMultiplier);
    COLUMN(m_fLuckyMultiplier);
}

TABLE(CorpsDungeonChapterData, "army_group_battle_stage") {
    COLUMN(m_nId);
    // Only the checker looks the boss up in "monster"; 0 or below passes as no boss.
    COLUMN(m_nBossId).link("monster");
    COLUMN(m_vecFirstReward);
    COLUMN(m_vecKillReward);
    COLUMN(m_nValue);
    COLUMN(m_strText1).size(256);
    COLUMN(m_strText2).size(256);
    COLUMN(m_strText3).size(256);
}

TABLE(CorpsDungeonStepRewardData, "army_group_battle_step_reward") {
    COLUMN(m_nId);
    COLUMN(m_fStep);
    COLUMN(m_vecReward);
}

TABLE(CorpsDungeonRankRewardData, "army_group_battle_rank_reward") {
    COLUMN(m_nId);
    COLUMN(m_vecReward);
}

TABLE(CorpsWarMapNodeData, "legionwar_node") {
    COLUMN(m_nId);
    COLUMN(m_nFunction);
}

TABLE(CorpsWarMapEdgeData, "legionwar_way") {
    COLUMN(m_nId);
    // The link applies to each number, so for "3;7" the checker wants both 3 and 7 among the
    // nodes.
    COLUMN(m_vecNodeId).link("legionwar_node");
    COLUMN(m_nDistance);
}
