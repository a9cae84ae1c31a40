#pragma once

class FighterObject;
struct SkillItemData;

// A skill that a fighter has.
struct SkillData {
    const SkillItemData* m_pSkillItem = nullptr;  // null: an empty place, or one that isn't open yet
    int m_nLevel = 1;
    bool m_bRoleSkill = false;  // the one that costs energy
    int m_nSlotIndex = 0;       // in the fighter's list; 0 the normal attack, role skills, monsters
};

// Something has happened to a fighter that may set off skills: FighterObject::FireTriggers.
struct TriggerEvent {
    int trigger = -1;                  // SkillItemData::Trigger
    const SkillData* skill = nullptr;  // with which he has done it: its linked one may follow
    FighterObject* other = nullptr;    // launched skills are aimed at him, if their row says so,
    float range = 0;                   // and reach so far ahead
    float lifeBefore = 0;              // LosesLife: his share of hit points
    float lifeAfter = 0;
};
