#pragma once

#include "tables/RowGroups.h"

// What a hero needs for his next advancement, and what the present one gives him.
struct HeroAdvLevelUpData : IData {
    static const Table& table();
    // What he gains with every level of a property: 1 hit points, 2 attack, 3 magic attack, 4 defence, 5
    // magic defence. 0 for any other.
    float GetGrowUpProp(int property) const;

    int m_nHeroId = -1;
    int m_nAdvanceLevel = -1;
    int m_nNeedLevel = -1;
    std::vector<int> m_vecItemId;
    std::vector<int> m_vecItemCount;
    int m_nGold = -1;
    float m_arrGrowUp[5] = {};
    std::vector<int> m_vecSkillId;  // open from now on; -1 none
};

class HeroAdvLevelUpDataManager : public RowGroups<HeroAdvLevelUpData>,
                                  public vestra_win::Singleton<HeroAdvLevelUpDataManager> {
public:
    using RowGroups::RowGroups;
    const HeroAdvLevelUpData* GetDataByIdAndAdv(int heroId, int advanceLevel) const {
        return FindRow(heroId, &HeroAdvLevelUpData::m_nAdvanceLevel, advanceLevel);
    }
    unsigned int GetDataNumber() const { return GetGroupNumber(); }  // of heroes
};

// What a hero needs for his next star, and what the present one gives him.
struct HeroStarLevelUpData : IData {
    static const Table& table();
    // As above, but the growth of these properties goes by the numbers 51 to 55.
    float GetGrowUpProp(int growth) const;

    int m_nHeroId = -1;
    int m_nStar = -1;
    int m_nFragments = -1;
    int m_nGold = -1;
    float m_arrGrowUp[5] = {};
    std::vector<int> m_vecSkillId;  // talents, open from now on; -1 none
};

class HeroStarLevelUpDataManager : public RowGroups<HeroStarLevelUpData>,
                                   public vestra_win::Singleton<HeroStarLevelUpDataManager> {
public:
    using RowGroups::RowGroups;
    const HeroStarLevelUpData* GetDataByIdAndStar(int heroId, int star) const {
        return FindRow(heroId, &HeroStarLevelUpData::m_nStar, star);
    }
    unsigned int GetDataNumber() const { return GetGroupNumber(); }  // of heroes
};

// A spar at a level.
struct HeroSparLevelUpData : IData {
    static const Table& table();
    int m_nSparId = -1;
    int m_nLevel = -1;
    std::vector<int> m_vecProperty;  // what it gives its hero,
    std::vector<int> m_vecValue;     // and how much of each
    int m_nCost = -1;                // spar energy for the next level
    int m_nEnergy = -1;              // spar energy that is in it
};

class HeroSparLevelUpDataManager : public RowGroups<HeroSparLevelUpData>,
                                   public vestra_win::Singleton<HeroSparLevelUpDataManager> {
public:
    using RowGroups::RowGroups;
    // All levels of a spar; null when there is no such spar.
    const Group* GetDataById(int sparId) const { return FindGroup(sparId); }
    const HeroSparLevelUpData* GetDataByIdAndLv(int sparId, int level) const {
        return FindRow(sparId, &HeroSparLevelUpData::m_nLevel, level);
    }
};
