#pragma once

#include "tables/TDataManager.h"

// What it takes to raise heroes, skills, equipment, spars and the player himself.

// The experience that leads from a level (the id) to the next.
struct HeroLevelUp : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nLeadExp = 0;  // for the player's main hero
    int m_nHeroExp = 0;  // for all others
};

// How far heroes can grow. Row 1 counts.
struct HeroLvStarAdvConfig : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nMaxLevel = 0;
    int m_nMaxStar = 0;
    int m_nMaxAdvance = 0;
};

// Making a hero out of others' fragments. The id is the quality.
struct HeroCompoundData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nGold = 0;
    int m_nFragments = 0;
};

// Melting equipment together.
struct EquipFuseData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nQuality = 0;   // of the pieces that go in
    int m_nCurrency = 0;  // 1 gold, 2 gold ingots
    int m_nCost = 0;
    int m_nValue = 0;
    int m_nPieces = 0;
    float m_fSuccessRate = 0;
    float m_fValue = 0;
};

// Handing a piece's growth on to another one. The id is the quality.
struct EquipInheritCostData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nValue = 0;
    int m_nGold = 0;
};

// What equipment can reach at a forge level (the id).
struct EquipLevelLimit : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nNeedLevel = 0;  // for the next forge level
    int m_nMaxLevel = 0;
};

// Gold that raises a hero's skill from a level (the id), for the skill in each of the four slots.
struct SkillLevelUpExpend : IData {
    static const Table& table();
    int m_nId = -1;
    std::array<int, 4> m_arrGold = {};
};

// The same for the player's ten skills, in the order of the role table.
struct PlayerSkillLevelUpCostData : IData {
    static const Table& table();
    int m_nId = -1;
    std::array<int, 10> m_arrGold = {};
};

// A skill in a few words.
struct PlayerSkillSimpleDesData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
};

// The hero level from which a spar slot (the id, 1 to 6) can be used.
struct HeroSparLockData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nHeroLevel = 0;
};

// Making a spar out of others. The id is their quality.
struct SparCompoundData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nGold = 0;
    int m_nItemId = -1;  // needed as well
    int m_nItemCount = 0;
};

// Which spars suit a hero (the id).
struct SparTuijianData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
};

// An experience item (the id) and its price in diamonds.
struct BuyExpPriceData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPrice = 0;
};

// What the n-th energy purchase of a day costs.
struct BuyEnergyData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPrice = 0;  // in diamonds
};

// What a player gains with a level (the id). The number of rows is the highest level.
struct RoleLevelUpData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nExp = 0;
    int m_nEnergy = 0;
    int m_nValue = 0;
    int m_nReward = 0;
};

// How the hero's details write a property (the id).
struct BagHeroDetailFormatConfig : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nFormat = 1;  // 1 to 5
};

// A kind of awakening challenge.
struct HeroAwakeChallengeTypeData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::string m_strPicture;
};
