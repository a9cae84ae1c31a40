#pragma once

#include "tables/TDataManager.h"

// The modes beside the journey: arena and league, space ruins, wanted missions, world boss.

// Where a fighter stands in arena-like battles.
struct ArenaHeroPosData : IData {
    static const Table& table();
    int m_nId = -1;
    engine::Vec2 m_Position;
};

// The same for the space ruins.
struct SpaceRuinesHeroPosData : IData {
    static const Table& table();
    int m_nId = -1;
    engine::Vec2 m_Position;
};

// One of the arena's groups, 1 to 6.
struct ArenaGroupData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    int m_nValue1 = 0;
    int m_nPromotionRank = 0;  // leads up from here
    int m_nValue2 = 0;
};

// What can be won against other players.
struct AthleticsRewardPreview : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
    std::vector<GoodsItem> m_vecReward;
};

// Up to which rank (the id) the hero league gives these rewards.
struct HeroLeagueDataRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
};

// A layer of the space ruins for players from a level on.
struct ExpeditionRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nLayerLevel = 0;
    int m_nLayer = 0;
    int m_nReward = 0;  // 0: base gold times coefficient instead
    int m_nValue = 0;
};

// Behind this layer (the id) a section ends.
struct ExpeditionRewardSectionData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nValue1 = 0;
    int m_nValue2 = 0;
};

// Base gold at a difficulty level (the id).
struct ExpeditionRewardGoldData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nGold = 0;
};

// What a layer (the id) multiplies the base gold with.
struct ExpeditionGoldCoefficientData : IData {
    static const Table& table();
    int m_nId = -1;
    float m_fCoefficient = 0;
};

// What it costs to sweep a layer (the id). The item of row 1 counts for all.
struct ExpeditionSweepData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nItemId = -1;
    int m_nItemCount = 0;
};

// A kind of wanted mission.
struct WantedMissionTypePicData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strPicture;
};

// Rewards for the ranks behind the row before up to this one.
struct WorldBossScoreRankRewardData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nRank = 0;
    std::vector<GoodsItem> m_vecReward;
};

// How the stand-ins behave that fill the world boss's battlefield. Row 0 counts. Lists are ranges, from and
// to: seconds or points.
struct WorldBossRobotData : IData {
    static const Table& table();
    int m_nId = -1;
    engine::Rect m_BornArea;
    std::vector<int> m_vecIdleTime;
    std::vector<int> m_vecWalkDistance;
    std::vector<int> m_vecLine;  // x of the barrier and of the entry
    std::vector<int> m_vecReturnTime;
    std::vector<int> m_vecReturnY;
    std::vector<int> m_vecChargeDelay;
    std::vector<int> m_vecChargeY;
    std::vector<int> m_vecAttackTime;
    std::vector<float> m_vecAliveRatio;
    std::vector<int> m_vecFirstAttackTime;  // of those who fight when the window opens
    std::vector<int> m_vecFirstGhostTime;   // and of the dead
};
