#pragma once

#include "tables/RowGroups.h"
#include "tables/TDataManager.h"

// A state that a fighter is in for some time: a blessing or a curse. Skills, passive skills and other buffs
// bring it.
struct BufferData : IData {
    static const Table& table();

    int m_nId = -1;
    std::string m_strName;
    std::vector<int> m_vecEffectId;            // on the fighter as long as it lasts
    std::vector<int> m_vecEffectMode;          // of each: 0 behind him, 1 before him
    std::vector<std::string> m_vecEffectBone;  // of each
    bool m_bEffectOnAvatar = false;            // they move with his model
    std::string m_szFlyOutPic;                 // flies up when it begins
    int m_nFriendType = 0;                     // 1 a blessing, 2 a curse
    int m_nBuffGroup = 0;                      // for immunities
    int m_nPlayAction = 0;                     // 1 he is dizzy, 2 frozen
    int m_nAvatarChangeId = -1;                // he looks like this
    engine::Color3B m_Color;
    float m_fAlpha = -1;  // 0 to 1; -1 leaves him as he is

    // Properties and what they gain at level 1: a value, or a share of themselves.
    std::vector<int> m_vecFixedAttr;
    std::vector<float> m_vecFixedValue;
    std::vector<int> m_vecRatioAttr;
    std::vector<float> m_vecRatioValue;

    int m_nHitEffectId = -1;  // when he drains life or strikes back by this buff
    int m_nHitEffectMode = 0;
    std::string m_szHitEffectBone;
    bool m_bMustHit = false;  // his strikes always do so
    bool m_bMustCrit = false;
    bool m_bMustArp = false;

    std::vector<int> m_vecPerSecondKind;     // 1 hit points, 2 energy
    std::vector<float> m_vecPerSecondValue;  // at level 1

    bool m_bCanUseSkill = true;
    bool m_bCanAttack = true;
    bool m_bCanAttacked = true;
    bool m_bCanInjured = true;
    bool m_bCanMove = true;
    bool m_bInjuredDel = false;  // an injury ends it
    bool m_bConfused = false;    // he attacks his own side
    bool m_bPhysicalImmunity = false;
    bool m_bMagicImmunity = false;
    bool m_bBreakSkill = false;  // its beginning interrupts him

    int m_nHpShieldType = -1;             // takes 1 physical, 2 magic, 3 all damage
    float m_fHpShieldValue = 0;           // so much of it, at level 1
    float m_fHpShieldRecoverPercent = 0;  // what comes back as hit points, at level 1

    std::vector<int> m_vecImmuneFriendType;  // buffs that he can't get meanwhile
    std::vector<int> m_vecImmuneGroup;
    int m_nPerSecondSkill = 0;  // 1: casts a skill every second
    int m_nPerSecondSkillId = -1;
};

// What every level adds to a buff, up to a level. The rows of a buff follow each other by their levels.
struct BufferLevelUpData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nBufferId = -1;
    int m_nMaxLevel = -1;
    std::vector<float> m_vecFixedValue;
    std::vector<float> m_vecRatioValue;
    std::vector<float> m_vecPerSecondValue;
    float m_fHpShieldValue = 0;
    float m_fHpShieldRecoverPercent = 0;
};

// A buff at a level.
struct BufferLevelUpFinalData {
    int m_nBufferId = -1;
    int m_nLevel = 0;
    std::vector<float> m_vecFixedValue;
    std::vector<float> m_vecRatioValue;
    std::vector<float> m_vecPerSecondValue;
    float m_fHpShieldValue = 0;
    float m_fHpShieldRecoverPercent = 0;
    const BufferData* m_pBufferData = nullptr;  // null when there is no such buff; all values are 0 then
};

class BufferLevelUpDataManager : public RowGroups<BufferLevelUpData>,
                                 public vestra_win::Singleton<BufferLevelUpDataManager> {
public:
    using RowGroups::RowGroups;

    // Empty for a buff that doesn't grow.
    const Group& GetSkillLevelUpById(int bufferId) const { return GetGroup(bufferId); }
    unsigned int GetSkillNumber() const { return GetGroupNumber(); }

    BufferLevelUpFinalData getLevelUpFinalData(int bufferId, int level) const;
    // One of its values: kind 0 fixed, 1 ratio, 2 per second, each at an index, 3 shield, 4 what comes back
    // of it. 0 for all others.
    float getLevelUpdaSimpleData(int bufferId, int level, int kind, int index) const;

    // Agreed with callers elsewhere

    // All rows in the order of the file; null behind the last one.
    unsigned int getDataNum() const { return GetRowNumber(); }
    const BufferLevelUpData* getDataByIdx(unsigned int index) const { return RowAt(index); }
};
