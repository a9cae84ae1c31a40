#pragma once

#include "protobuf/RepeatedPtrField.h"
#include "systems/DailyCount.h"
#include "tables/RowGroups.h"

class PB_AwakeProperty;
class PB_HeroProperty;
class PB_HeroPropertyNotify;

// Awakening: the player raises five properties by injecting items; when all five are full, he awakens to the
// next level.

// What his main hero gains with every level, for his awakening level and stars.
struct HeroAwakeStarLevelUpData : IData {
    static const Table& table();
    // 51 hit points, 52 attack, 53 magic attack, 54 defence, 55 magic defence. 0 for any other.
    float GetGrowUpProp(int growth) const;

    int m_nAwakeLevel = -1;
    int m_nStar = -1;
    float m_arrGrowUp[5] = {};
};

class HeroAwakeStarLevelUpDataManager : public RowGroups<HeroAwakeStarLevelUpData>,
                                        public vestra_win::Singleton<HeroAwakeStarLevelUpDataManager> {
public:
    using RowGroups::RowGroups;
    const HeroAwakeStarLevelUpData* GetDataByAwakeAndStar(int awakeLevel, int star) const {
        return FindRow(awakeLevel, &HeroAwakeStarLevelUpData::m_nStar, star);
    }
    unsigned int GetDataNumber() const { return GetGroupNumber(); }  // of awakening levels
};

// How far a property can be raised at an awakening level.
struct HeroAwakeLevelData : IData {
    static const Table& table();
    int m_nAwakeLevel = 0;
    int m_nProperty = 0;   // 1 to 5
    int m_nNeedLevel = 0;  // of the main hero, before it can be raised at all
    int m_nMaxLevel = 0;
};

class HeroAwakeLevelDataManager : public RowGroups<HeroAwakeLevelData>,
                                  public vestra_win::Singleton<HeroAwakeLevelDataManager> {
public:
    using RowGroups::RowGroups;
    const HeroAwakeLevelData* GetHeroAwakeData(int awakeLevel, int property) const {
        return FindRow(awakeLevel, &HeroAwakeLevelData::m_nProperty, property);
    }
    // Awakening levels begin with 0.
    int GetHeroAwakeMaxLv() const { return int(GetGroupNumber()) - 1; }
};

// A step of such a property. The rows of a property follow each other from its first level.
struct HeroAwakePropData : IData {
    static const Table& table();
    int m_nAwakeLevel = 0;
    int m_nProperty = 0;
    int m_nLevel = 0;
    int m_nValue = 0;     // what it adds
    int m_nItemId = 0;    // injected for it,
    int m_nProgress = 0;  // until the progress is this
};

// The steps, and beside them how far the player has come. Replies of the server write that; it outlasts a
// reload of the table.
class HeroAwakePropDataManager : public RowGroups<HeroAwakePropData>,
                                 public vestra_win::Singleton<HeroAwakePropDataManager> {
public:
    HeroAwakePropDataManager(bool loadFromDB, bool encrypted);
    ~HeroAwakePropDataManager() override;

    // Levels count from 1; null for any other.
    const HeroAwakePropData* GetHeroAwakeData(int awakeLevel, int property, int level) const;
    int GetHeroAwakeMaxLevel(int awakeLevel, int property) const;
    int GetHeroAwakeMaxProp(int awakeLevel, int property) const;  // what all steps add up to

    struct AwakeProperty {
        int m_nProperty = 0;
        int m_nLevel = 0;
        int m_nProgress = 0;
        int m_nValue = 0;
        int m_nNextValue = 0;  // at the next level
    };
    // The battle that is on offer.
    struct AwakeChallenge {
        int m_nRemainFreeRefreshTimes = 0;
        int m_nStarLevel = 0;
        int m_nInstanceType = 0;  // a HeroAwakeChallengeTypeData
        int m_nJourneyId = 0;
        int m_nRefreshCost = 0;
    };
    int m_nAwakeLevel = 0;
    DailyCount m_nRemainChallengeTimes;
    std::vector<AwakeProperty> m_vecAwakeProperty;  // the first is property 1
    AwakeChallenge m_Challenge;

    // Replaces the whole list; the other two change what is in it. UpdateAwakeProp goes by the property's
    // number, UpdateAwakeProps by position.
    void SetAwakeProps(const google::protobuf::RepeatedPtrField<PB_AwakeProperty>& properties);
    void UpdateAwakeProp(const PB_AwakeProperty& property);
    void UpdateAwakeProps(const google::protobuf::RepeatedPtrField<PB_AwakeProperty>& properties);

    // What awakening adds to a property of every hero in a formation.
    float GetAwakeFormationProp(int property) const;
    void UpdateAwakeFromationProp(const PB_HeroProperty& property);
    void UpdateAwakeFromationProps(const google::protobuf::RepeatedPtrField<PB_HeroProperty>& properties);

    // The heroes change when the show of an awakening is over: the reply leaves their changes here, and at
    // the end of the show UpdateAwakeData opens the window that compares, then hands them on.
    void SetPendingHeroProps(const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes);
    void UpdateAwakeData();
    void ApplyPendingHeroProps();  // without the window

    void ResetData();  // forgets how far the player has come

private:
    std::map<int, float> m_mapFormationProp;
    std::unique_ptr<google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>> m_pPendingHeroProps;
};

inline HeroAwakePropDataManager& awakening() {
    return *HeroAwakePropDataManager::m_pMySelf;
}
