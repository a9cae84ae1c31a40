/*
 * Binds the tables of skill combos and passive skills, and works out what a passive skill gains by
 * its level and how its description reads. For a description, getPSkillDes picks the row for the
 * level and ParserSkillDes asks back for values, which getLevelUpdaSimpleData takes from the
 * skill's buffs. The tables of passive skills and of buff levels must both be there by then, or
 * the values stay empty.
 */
#include "tables/PassiveSkillTables.h"

#include "tables/BuffTables.h"
#include "tables/SkillDescription.h"

TABLE(SkillComboData, "skill_combo") {
    COLUMN(m_nComboId).key();
    COLUMN(m_nPhase).key();
    COLUMN(m_nSkillId).link("skill");
    COLUMN(m_strFinishAni).size(64).optional();
}

TABLE(PassiveSkillData, "skill_passivity") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_vecBodyEffect).link("effect").optional();
    COLUMN(m_vecBodyEffectMode).optional();
    COLUMN(m_vecBodyEffectBone).optional();
    COLUMN(m_bBodyEffectFlag);
    COLUMN(m_bNoObject);
    COLUMN(m_nRangeType);
    COLUMN(m_nRange);
    COLUMN(m_nSelfBuffer).link("buff");
    COLUMN(m_nFriendBuffer).link("buff");
    COLUMN(m_nEnemyBuffer).link("buff");
    COLUMN(m_strDescription);
    COLUMN(m_strIcon);
}

TABLE(PassiveSkillLevelUpData, "skill_passivity_levelup") {
    COLUMN(m_nId);
    // Skill and highest level make the key, not m_nId. The methods below rely on a skill's rows
    // coming in rising order of m_nMaxLevel.
    COLUMN(m_nSkillId).key().link("skill_passivity");
    COLUMN(m_nMaxLevel).key();
    COLUMN(m_nStep);
    COLUMN(m_strDescription).size(512);
    COLUMN(m_strNextDescription).size(512);
}

const SkillComboData* SkillComboDataManager::GetDataByIdAndPhases(int comboId, int phase) const {
    const Group& phases = GetGroup(comboId);
    // The place in the group stands for the phase, so phases must run from 1 without gaps: phase 2
    // is at place 1. Testing for 1 first keeps negative phases out of the unsigned comparison.
    return phase >= 1 && size_t(phase) <= phases.size() ? phases[phase - 1] : nullptr;
}

PassiveSkillLevelUpFinalData PassiveSkillLevelUpDataManager::getLevelUpFinalData(int skillId,
                                                                                 int level) const {
    PassiveSkillLevelUpFinalData data;
    data.m_nSkillId = skillId;
    data.m_nLevel = level;
    int reached = 0;
    for (const PassiveSkillLevelUpData* row : GetGroup(skillId)) {
        // A row's step counts for the levels above the row before, up to its own highest. With
        // step 2 up to level 10 and step 3 up to 20, level 15 gives 2 * 10 + 3 * 5 = 35. Levels
        // beyond the last row add nothing.
        int upTo = std::min(level, row->m_nMaxLevel);
        if (upTo <= reached) continue;
        data.m_nRange += row->m_nStep * (upTo - reached);
        reached = upTo;
    }
    return data;
}

std::string PassiveSkillLevelUpDataManager::getPSkillDes(int skillId, int level, int mode) const {
    // Mode 1 describes the next level, which may belong to the next row: with rows up to 10 and
    // 20, level 10 becomes 11 and finds the second. At the highest level no row is left and the
    // text is empty.
    if (mode == 1) level++;
    const Group& rows = GetGroup(skillId);
    auto row = std::find_if(rows.begin(), rows.end(), [level](const PassiveSkillLevelUpData* row) {
        return row->m_nMaxLevel >= level;
    });
    if (row == rows.end() || (mode != 0 && mode != 1)) return {};

    // A copy, since the values are put into the text and the row must keep its pattern for other
    // levels.
    std::string text = mode == 0 ? (*row)->m_strDescription : (*row)->m_strNextDescription;
    ParserSkillDes(text, [&](const std::vector<int>& numbers, std::string& value) {
        value = getLevelUpdaSimpleData(skillId, level, numbers);
        return !value.empty();
    });
    return text;
}

std::string PassiveSkillLevelUpDataManager::getLevelUpdaSimpleData(int skillId, int level,
                                                                   const std::vector<int>& numbers) const {
    const auto* skills = TDataManager<PassiveSkillData>::m_pMySelf;
    const PassiveSkillData* skill = skills ? skills->GetDataByID(skillId) : nullptr;
    // Four numbers are needed: the first picks the buff of self, friend or enemy, the second and
    // fourth go to the buff's lookup, the third to the formatting. So 1, 4, 0, 2 asks the friend
    // buff with 4 and 2 and formats with 0.
    if (!skill || numbers.size() < 4 || !BufferLevelUpDataManager::m_pMySelf) return {};
    int buffer = 0;
    if (numbers[0] == 0) buffer = skill->m_nSelfBuffer;
    if (numbers[0] == 1) buffer = skill->m_nFriendBuffer;
    if (numbers[0] == 2) buffer = skill->m_nEnemyBuffer;
    std::string text;
    _FormatNum(
        numbers[2],
        BufferLevelUpDataManager::m_pMySelf->getLevelUpdaSimpleData(buffer, level, numbers[1], numbers[3]),
        text);
    return text;
}
