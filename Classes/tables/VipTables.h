#pragma once

#include "tables/TDataManager.h"

// VIP levels. The level is the id everywhere; the highest one is the number of VipData rows less one.

// What a level allows.
struct VipData : IData {
    static const Table& table();
    int m_nId = 0;
    int m_nTowerDefenceTimes = 0;  // to be bought on a day, like the next ones
    int m_nEnergyTimes = 0;
    int m_nValue4 = 0;
    int m_nJourneyResetTimes = 0;
    int m_nTrialTimes = 0;  // trials on a day
    int m_nValue7 = 0;
    int m_nValue8 = 0;
    int m_nValue9 = 0;
    int m_nWorldBossRevives = 0;
    bool m_bSweepAll = false;  // all remaining times of a stage at once
    bool m_bFlag12 = false;
    bool m_bFuse = false;  // equipment for gold ingots
    bool m_bFlag14 = false;
    bool m_bFlag15 = false;
    float m_fDecomposeBonus = 0;
    float m_fRefineBonus = 0;  // added to the chance of success
    bool m_bFlag18 = false;
    bool m_bAwakeSweep = false;
    bool m_bTeamBoss = false;  // may have a boss to himself for a while
};

// How a level is described.
struct VipDesData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<std::string> m_vecLine;
    std::vector<std::string> m_vecPrivilege;
};

// What it takes to reach a level.
struct VipUpgradeData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nExp = 0;
};

// The gift that each level can buy once. Who has bought it is the player's state, not here.
struct VIPGiftData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPrice = 0;
    int m_nOldPrice = 0;
    std::vector<GoodsItem> m_vecReward;
};

// The gift for the first recharge. Row 1 counts.
struct VIPFirstData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};
