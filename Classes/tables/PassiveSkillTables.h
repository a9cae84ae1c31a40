#pragma once

#include "tables/RowGroups.h"
#include "tables/TDataManager.h"

// A phase of the lead's normal attack: a skill of its own. Another tap leads to the next one.
struct SkillComboData : IData {
    static const Table& table();
    int m_nComboId = -1;
    int m_nPhase = -1;  // the order of the rows counts
    int m_nSkillId = -1;
    std::string m_strFinishAni;  // what the caster does when no phase follows
};

class SkillComboDataManager : public RowGroups<SkillComboData>,
                              public vestra_win::Singleton<SkillComboDataManager> {
public:
    using RowGroups::RowGroups;

    // The phases in order; empty for an id that is no combo.
    const Group& GetDataById(int comboId) const { return GetGroup(comboId); }
    // Phases count from 1; null for any other.
    const SkillComboData* GetDataByIdAndPhases(int comboId, int phase) const;
    unsigned int GetDataNumber() const { return GetGroupNumber(); }
};

// A skill that nobody casts: it surrounds its owner all through the battle and keeps buffs on him, his
// friends or his enemies.
struct PassiveSkillData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::vector<int> m_vecBodyEffect;  // on the owner
    std::vector<int> m_vecBodyEffectMode;
    std::vector<std::string> m_vecBodyEffectBone;
    bool m_bBodyEffectFlag = false;  // they move with his model
    bool m_bNoObject = false;        // it does nothing in battle
    int m_nRangeType = 0;            // 1 owner, 2 friends once, 3 owner and friends, 4 enemies in range
    int m_nRange = 0;                // of type 4; its level adds to it
    int m_nSelfBuffer = 0;
    int m_nFriendBuffer = 0;
    int m_nEnemyBuffer = 0;
    std::string m_strDescription;  // ready to be shown
    std::string m_strIcon;
};

// How far a passive skill reaches more with every level, up to a level. The rows of a skill follow each other
// by their levels.
struct PassiveSkillLevelUpData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nSkillId = -1;
    int m_nMaxLevel = -1;
    int m_nStep = 0;
    std::string m_strDescription;  // see ParserSkillDes
    std::string m_strNextDescription;
};

// A passive skill at a level.
struct PassiveSkillLevelUpFinalData {
    int m_nSkillId = -1;
    int m_nLevel = 0;
    int m_nRange = 0;  // joins PassiveSkillData::m_nRange
};

class PassiveSkillLevelUpDataManager : public RowGroups<PassiveSkillLevelUpData>,
                                       public vestra_win::Singleton<PassiveSkillLevelUpDataManager> {
public:
    using RowGroups::RowGroups;

    // Empty for a skill that doesn't grow.
    const Group& GetSkillLevelUpById(int skillId) const { return GetGroup(skillId); }
    unsigned int GetSkillNumber() const { return GetGroupNumber(); }

    PassiveSkillLevelUpFinalData getLevelUpFinalData(int skillId, int level) const;

    // The description with the values of a level; mode 1 describes the next one. Empty when there is none.
    std::string getPSkillDes(int skillId, int level, int mode) const;
    // One value of it. The numbers say: 0 the owner's buff, 1 his friends', 2 his enemies'; then kind, format
    // and index of the value. Empty when there is no such value.
    std::string getLevelUpdaSimpleData(int skillId, int level, const std::vector<int>& numbers) const;
};
