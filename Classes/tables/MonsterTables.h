#pragma once

#include "tables/TDataManager.h"

// Whoever fights and is no hero: monsters and bosses, buildings, traps, people to be protected.
struct MonsterItemData : IData {
    static const Table& table();

    int m_nId = -1;
    std::string m_strName;
    int m_nLevel = -1;
    int m_nQuality = -1;
    int m_nStar = -1;
    int m_nProfession = -1;

    // Looks
    int m_nAvatarId = -1;
    float m_fScale = 0;
    bool m_bSkeletonFlag = false;  // its model comes from the cache
    float m_fEffectScale = 0;      // of the effects that burn on it
    int m_nEnterEffectId = -1;
    int m_nTopBarHeight = -1;  // of bar and numbers above its feet; -1: by its model
    bool m_bShowEnergyBar = false;
    int m_nHpBarNumber = -1;  // a boss's hit points fill so many bars
    int m_nDeathKind = -1;    // as SkillItemData::m_nDeathKind
    int m_nDeathParam = -1;   // how far it is thrown

    bool m_bActiveAtStart = false;  // else it sleeps until a hero is near
    int m_nBossKind = -1;           // 0 none, 1 one with a story, 2 one with an entrance
    std::string m_strBossIcon;
    int m_nFighterKind = -1;  // 1 monster, 2 and 3 building, 4 trap, 5 sweeper, 6 somebody to protect
    int m_nAiConfigId = -1;

    std::vector<int> m_vecImmuneBuffKind;   // the friend types and
    std::vector<int> m_vecImmuneBuffGroup;  // groups of buffs that it can't get
    std::vector<int> m_vecKnockResist;      // 1: it can't be knocked back, away, up or made to float
    bool m_bImmovable = false;              // nor be pulled

    int m_nDiscoverRange = -1;  // attacks who is as near as this,
    int m_nChaseRange = -1;     // follows so far,
    int m_nHomeRange = -1;      // but not farther from its place than this

    int64_t m_llHp = -1;
    int m_nAttr1 = -1;              // attack
    int m_nAttr2 = -1;              // defence
    int m_nAttr3 = -1;              // magic attack
    int m_nAttr4 = -1;              // magic defence
    int m_nAttr5 = -1;              // hit
    int m_nAttr6 = -1;              // dodge
    int m_nAttr7 = -1;              // crit
    int m_nAttr8 = -1;              // tenacity
    int m_nAttr9 = -1;              // sunder
    int m_nAttr10 = -1;             // parry
    float m_fFirstAttackDelay = 0;  // seconds, for traps
    float m_fAttr12 = 0;            // attacks in a second
    int m_nMoveSpeed = -1;

    int m_nRoleSkillId = -1;                           // the skill that takes all its energy
    std::vector<int> m_vecSkillId = {-1, -1, -1, -1};  // the first is the normal attack, -1 none
    // Which of the four it uses: first once in this order, then this one again and again. -1 does nothing.
    std::vector<int> m_vecOpeningOrder;
    std::vector<int> m_vecLoopOrder;
    std::string m_strDescription;
};

// Refuses monsters whose orders name a skill that can't be used in turn: a passive one, or one without an
// action.
class MonsterDataManager : public TDataManager<MonsterItemData>,
                           public vestra_win::Singleton<MonsterDataManager> {
public:
    using TDataManager<MonsterItemData>::TDataManager;
    using vestra_win::Singleton<MonsterDataManager>::m_pMySelf;

    const MonsterItemData* GetDataById(int id) const { return GetDataByID(id); }

    int LoadData(char* line, unsigned int length) override;
};

// How a monster behaves. Its type says what the values are, in their order:
// - 1 flees and comes back elsewhere: seconds of flight, effect when it vanishes, seconds of fighting before
// - 2 is protected and follows the heroes: from how far, and how near to obstacles
// - 3 attacks the base
// - 4 flees, then casts: at which share of its hit points, how far, which skill; the last one an effect
struct AiConfigData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nAiType = -1;
    float m_fValue1 = 0;
    float m_fValue2 = 0;
    float m_fValue3 = 0;
    std::vector<engine::Vec2> m_vecPoint;  // where one of type 1 comes back, in order
    float m_fValue4 = 0;
};
