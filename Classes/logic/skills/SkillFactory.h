#pragma once

#include <vector>

#include "logic/skills/SkillData.h"

class BaseSkillObject;
class FighterObject;

// Makes casts of the kind that the skill's row asks for.
class SkillFactory {
public:
    // Registered and ready for SetSource and Run. Null for an empty place.
    static BaseSkillObject* CreateSkill(const SkillData* skill);
};

// A skill that something has set off: made, aimed at the target unless that is null, and run. Unless it works
// directly it takes the place of what the caster does. False when there is no such skill.
bool launchTriggeredSkill(FighterObject* caster, const SkillData& skill, FighterObject* target,
                          float range = 0);

// A draw of battles: true with this chance, from 0 to 1.
bool rollChance(double chance);
