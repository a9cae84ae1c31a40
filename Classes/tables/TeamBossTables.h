#pragma once

#include "tables/TDataManager.h"

// Tables of the team boss. Most rows belong to a period: the periods take turns, and TeamBossFightDataManager
// knows the current one.

// A period (the id) and the heroes that do more in it.
struct BossPlusData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<int> m_vecHeroId;
    std::vector<float> m_vecBonus;       // one for each hero
    std::vector<GoodsItem> m_vecReward;  // the first one is the period's hero
};

// Rewards for a range of ranks by points.
struct BossScoreRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPeriodId = -1;
    int m_nRankFrom = 0;
    int m_nRankTo = 0;
    std::vector<GoodsItem> m_vecReward;
};

// Rewards for reaching a number of points.
struct BossScoreRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPeriodId = -1;
    int m_nScore = 0;
    std::vector<GoodsItem> m_vecReward;
    int m_nBigReward = 0;  // 1: the window looks forward to it
};

// Rewards for a range of ranks inside the team.
struct BossTeamRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPeriodId = -1;
    int m_nRankFrom = 0;
    int m_nRankTo = 0;
    std::vector<GoodsItem> m_vecReward;
    std::vector<GoodsItem> m_vecReward2;
};

// Rewards for a team's victories in a row.
struct BossTeamWinRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPeriodId = -1;
    int m_nWins = 0;
    std::vector<GoodsItem> m_vecReward;
};

// Points for a rank by damage on a boss: the amount of the first goods.
struct BossMonsterRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPeriodId = -1;
    int m_nMonsterId = -1;
    int m_nRank = 0;
    std::vector<GoodsItem> m_vecReward;
};

// What a boss is good for. A battle costs 1, 3 or 4 battle points.
struct BossMonsterRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPeriodId = -1;
    int m_nMonsterId = -1;
    std::string m_strIcon;
    std::vector<GoodsItem> m_vecReward1;
    std::vector<GoodsItem> m_vecReward3;
    std::vector<GoodsItem> m_vecReward4;
    std::vector<GoodsItem> m_vecKillReward;
    std::vector<GoodsItem> m_vecEndReward;
    int m_nValue = 0;
    std::vector<GoodsItem> m_vecPreview;
};

// Where boss and heroes stand. Found by the map's name; the file has no ids, rows are numbered.
struct BossMapData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strMap;
    engine::Vec2 m_MonsterPosition;
    std::vector<engine::Vec2> m_vecHeroPosition;
};

// The price of battle points up to this purchase (the id).
struct BuyBpData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPrice = 0;
};
