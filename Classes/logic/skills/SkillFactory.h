#pragma once

#include <vector>

#include "logic/skills/SkillData.h"

class BaseSkillObject;

// Makes casts of the kind that the skill's row asks for.
class SkillFactory {
public:
    // Registered, and ready for FighterObject::BeginCast. Null for an empty place.
    static BaseSkillObject* CreateSkill(const SkillData* skill);
};

// A draw of battles: true with this chance, from 0 to 1.
bool rollChance(double chance);
