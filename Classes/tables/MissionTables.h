#pragma once

#include "tables/TDataManager.h"

// Missions, achievements and the rewards around them.

// A daily mission.
struct DayMissionData : IData {
    static const Table& table();
    enum Kind { Normal = 1, Energy, MonthCard, VipGift };
    int m_nId = -1;
    int m_nKind = 0;
    int m_nTarget = 0;      // so often
    int m_nActiveness = 0;  // gained with it
    std::vector<GoodsItem> m_vecReward;
    int m_nGotoId = -1;  // where its button leads, a function; below 0 there is no button
    int m_nValue = 0;
    std::string m_strTitle;
    std::string m_strDescription;  // rich text
    std::string m_strIcon;
};

// What the day's activeness brings when it reaches a value.
struct DayActivenessRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nActiveness = 0;
    std::vector<GoodsItem> m_vecReward;
};

// The energy that a mission gives.
struct EnergyData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nMissionId = -1;
    int m_nEnergy = 0;
    int m_nValue1 = 0;
    int m_nValue2 = 0;
};

// What the daily VIP mission brings at a VIP level (the id).
struct DayMissVipGetReward : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};

// Achievements of one type share an icon; new players see the types as tabs.
struct AchievementTypeData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strIcon;
    std::string m_strName;
    int m_nLinkId = -1;  // where it leads, -1 nowhere
};

struct AchievementData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nTypeId = -1;
    std::string m_strTitle;
    std::string m_strDescription;
    int m_nTarget = 0;
    std::vector<GoodsItem> m_vecReward;
};

// Rewards of the activity around fighting power: for a rank (the id) ...
struct AcvitityFightingRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};

// ... and for reaching a power.
struct AcvitityFightingRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nFighting = 0;
    std::vector<GoodsItem> m_vecReward;
};

// What the draw for diamonds may bring.
struct LotteryDiamondPreviewData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<int> m_vecHeroId;
};

// A box from which the player takes one of these.
struct MultiChoiceBoxData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};
