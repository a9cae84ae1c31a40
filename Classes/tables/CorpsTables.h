#pragma once

#include "tables/TDataManager.h"

// Tables of the player guilds. The levels of a building count by the rows of its table.

// A corps' sign.
struct CorpsIconData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strFile;
};

// How a kind of event reads in the corps' log. "{0}", "{1}" ... stand for the event's texts.
struct CorpsLogData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
    std::string m_strText2;
};

// A way to donate. By index: 0 common, 1 advanced, 2 VIP.
struct CorpsDonateData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nVipLevel = 0;
    int m_nValue1 = 0;
    int m_nCost = 0;
    int m_nGain1 = 0;
    int m_nGain2 = 0;
    int m_nValue2 = 0;
    std::string m_strText;
};

// A level of the corps' hall (the id).
struct CorpsLobbyUpgradeData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nValue = 0;
};

// A level of the corps' shop (the id).
struct CorpsShopUpgradeData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nExp = 0;
    std::string m_strDescription;
    std::vector<int> m_vecGoods;  // places in the shop, from 1, that this level opens
};

// A level of the gold mine (the id), as the donations show it.
struct CorpsGoldmineUpgradeData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nExp = 0;
    std::string m_strDescription;  // two lines, "\n" written out between them
};

// The same, as the mine itself shows it.
struct CorpsGoldmineData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nFreeTimes = 0;  // to dig, more than without the mine
    float m_fRate = 0;     // shown as a percentage
};

// What the n-th advanced dig of a day costs.
struct CorpsGoldmineExploitData : IData {
    static const Table& table();
    int m_nId = -1;
    float m_fRate = 0;
    int m_nPrice = 0;
};

// Rules of the mine. There is one row.
struct CorpsGoldmineConfigData : IData {
    static const Table& table();
    int m_nId = -1;  // free digs on a day
    float m_fAdvancedTimes = 0;
    float m_fMultiplier = 0;  // what a dig makes of the total
    float m_fLuckyMultiplier = 0;
};

// A stage of the corps dungeon.
struct CorpsDungeonChapterData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nBossId = -1;
    std::vector<GoodsItem> m_vecFirstReward;  // for the first corps that clears it
    std::vector<GoodsItem> m_vecKillReward;
    int m_nValue = 0;
    std::string m_strText1;
    std::string m_strText2;
    std::string m_strText3;
};

// Rewards on the way: when the boss has lost this part of his life.
struct CorpsDungeonStepRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    float m_fStep = 0;  // 0 to 1
    std::vector<GoodsItem> m_vecReward;
};

// Rewards by damage, up to this rank (the id).
struct CorpsDungeonRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};

// A place on the map of the corps war. Ids run from 1 without gaps.
struct CorpsWarMapNodeData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nFunction = 0;
};

// A way between two of them.
struct CorpsWarMapEdgeData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<int> m_vecNodeId;  // two
    int m_nDistance = 0;
};
