#pragma once

struct SkillItemData;

// A skill that a fighter has.
struct SkillData {
    const SkillItemData* m_pSkillItem = nullptr;  // null: an empty place, or one that isn't open yet
    int m_nLevel = 1;
    bool m_bRoleSkill = false;  // the one that costs energy
    int m_nSlotIndex = 0;       // in the fighter's list; 0 the normal attack, role skills, monsters
};
