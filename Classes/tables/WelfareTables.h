#pragma once

#include "tables/TDataManager.h"

// Gifts for coming back: sign-in, welfare bags, the first days of a server, hero suites.

// A day of the month's sign-in. The rows of a month follow each other.
struct SignRewardsData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nMonth = 0;
    int m_nValue = 0;
    std::vector<GoodsItem> m_vecReward;  // one
    int m_nVipLevel = 0;                 // doubles it; 0: nobody's is doubled
};

// The extra for a number of days in a month.
struct ContinueSignRewardsData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nMonth = 0;
    int m_nDays = 0;
    std::vector<GoodsItem> m_vecReward;
};

// For playing some minutes, for players that logged in at this level.
struct GiftOnlineData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nLevel = 0;
    int m_nMinutes = 0;
    std::vector<GoodsItem> m_vecReward;
};

// For reaching a level.
struct GiftLevelData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nLevel = 0;
    std::vector<GoodsItem> m_vecReward;
};

// For a day after the server's opening.
struct GiftOpenServerData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nDay = 0;
    std::vector<GoodsItem> m_vecReward;
};

// For everybody, when so many have bought a growth fund.
struct GiftAllPeopleData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nBuyers = 0;
    std::vector<GoodsItem> m_vecReward;
    int m_nVipLevel = 0;  // for the better one
    std::vector<GoodsItem> m_vecVipReward;
};

// A growth fund: bought once, it pays back with the player's levels.
struct GiftGrowthFundData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nVipLevel = 0;
    int m_nPrice = 0;
    int m_nTotal = 0;                  // paid back in all
    std::vector<int> m_vecLevel;       // pays at these levels
    std::vector<GoodsItem> m_vecGain;  // the amounts count, one for each level
    std::string m_strName;
};

// A day (the id) of the new server's targets.
struct OpenServiceDaysData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<int> m_vecType;
    std::string m_strName;
};

// A target of those days.
struct OpenServiceAchieveData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nTypeId = -1;  // an AchievementTypeData
    std::string m_strName;
    std::string m_strDescription;
    int m_nTarget = 0;
    int m_nValue1 = 0;
    int m_nValue2 = 0;
    std::vector<GoodsItem> m_vecReward;
};

// For finishing so many targets (the id).
struct OpenServiceTargetRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};

// Heroes that belong together: who has them all gets the reward.
struct HeroSuiteData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<int> m_vecHeroId;
    std::vector<GoodsItem> m_vecReward;
    std::string m_strText;
};
