#pragma once

#include "tables/GoodsItem.h"
#include "tables/TDataManager.h"

// Tower defence: waves of monsters against the player's base, his heroes and five buildings.
namespace TowerDefenceId {
constexpr int64_t kBase = 100001;  // lost with it
constexpr int64_t kMainBuilding = 100010;
constexpr int64_t kBuildings[] = {kMainBuilding, 100100, 100101, 100102, 100103};
}  // namespace TowerDefenceId

// The mode as a whole. Row 1 counts.
struct TowerDefenceData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
    std::string m_strMapData;  // see loadMapdataPacket
    int m_nBaseMonsterId = -1;
    engine::Vec2 m_BasePosition;
    std::vector<engine::Vec2> m_vecHeroPosition;  // by their places in the formation
    std::map<int64_t, engine::Vec2> m_mapBuildingPosition;
    std::map<int64_t, int> m_mapBuildingWave;  // the first one in which a building can be called
    int m_nHeroRightLimit = 0;                 // heroes don't go beyond
    int m_nWaveNumber = 0;
};

// The monsters of a wave. It comes in one of three ways.
struct TowerDefenceMonsterData : IData {
    static const Table& table();

    struct _MonsterData_ {
        std::vector<int> m_vecMonsterId;
        std::vector<engine::Vec2> m_vecPosition;  // of each
        std::string m_strText;
    };
    int m_nId = -1;
    std::vector<_MonsterData_> m_vecMonsterData = std::vector<_MonsterData_>(3);
};

class TowerDefenceMonsterDataManager : public TDataManager<TowerDefenceMonsterData>,
                                       public vestra_win::Singleton<TowerDefenceMonsterDataManager> {
public:
    using TDataManager<TowerDefenceMonsterData>::TDataManager;
    using vestra_win::Singleton<TowerDefenceMonsterDataManager>::m_pMySelf;
    const TowerDefenceMonsterData* GetItemById(int waveId) const { return GetDataByID(waveId); }
};

// The buildings at a level (the id). The number of rows is the highest level.
struct TowerDefenceCallBuildingData : IData {
    static const Table& table();

    struct CallBuildingData {
        int64_t m_llId = 0;    // one of TowerDefenceId::kBuildings
        int m_nMonsterId = 0;  // what stands there; 0: it can't be called
        int m_nPoint = 0;      // what leads to the next level, in contribution points
        int m_nDiamond = 0;    // and in diamonds
    };
    TowerDefenceCallBuildingData();
    const CallBuildingData* GetBuilding(int64_t id) const;  // null for an id that is no building

    int m_nId = -1;
    CallBuildingData m_arrBuilding[std::size(TowerDefenceId::kBuildings)];
};

// What help costs between two waves. To cure costs the share of the hit points that is missing.
struct TowerDefencePrices : IData {
    int m_nHeroCure = 0;
    int m_nHeroRevive = 0;
    int m_nBaseCure = 0;
    int m_nMainBuildingCure = 0;
    int m_nMainBuildingCall = 0;
    int m_nBuildingCure = 0;
    int m_nBuildingCall = 0;
};

// In contribution points, before a wave (the id).
struct TowerDefenceDefencePointData : TowerDefencePrices {
    static const Table& table();
    int m_nId = -1;
};

// In diamonds, for who has too few points: the n-th help of a battle (the id).
struct TowerDefenceCostDiamondData : TowerDefencePrices {
    static const Table& table();
    int m_nId = -1;
};

// What the n-th additional challenge of a day costs.
struct TowerDefenceBuyChallengeData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPrice = 0;
};

// For the ranks behind the row before, up to this one.
struct TowerDefenceRankRewardData : IData {
    static const Table& table();
    int m_nRank = 0;
    std::vector<GoodsItem> m_vecReward;
};

class TowerDefenceRankRewardDataManager : public TableRows<TowerDefenceRankRewardData>,
                                          public vestra_win::Singleton<TowerDefenceRankRewardDataManager> {
public:
    using TableRows::TableRows;
    const TowerDefenceRankRewardData* GetItemById(int rank) const;  // null behind the last rank
    const std::deque<TowerDefenceRankRewardData>& GetItems() const { return m_rows; }
};

struct TowerDefenceWaveRewardData : IData {
    static const Table& table();
    int m_nWaveId = 0;
    std::vector<GoodsItem> m_vecReward;
    bool m_bListed = false;  // among the rewards that the mode's window shows
};

class TowerDefenceWaveRewardDataManager : public TableRows<TowerDefenceWaveRewardData>,
                                          public vestra_win::Singleton<TowerDefenceWaveRewardDataManager> {
public:
    using TableRows::TableRows;
    const TowerDefenceWaveRewardData* GetItemById(int waveId) const;
    const std::deque<TowerDefenceWaveRewardData>& GetItems() const { return m_rows; }
};
