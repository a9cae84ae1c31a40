#pragma once

#include <string>

#include "engine/Node.h"

struct SkillItemData;

// How the windows about heroes speak of a skill. Active and passive ones stand in two tables, and a hero's
// may be either.
struct SkillWords {
    const SkillItemData* active = nullptr;  // null for a passive one
    std::string name;                       // these are empty for an unknown skill
    std::string icon;
    std::string talent;  // what it is as the gift of a star
};
SkillWords wordsOf(int skillId);

int highestLevelOf(int skillId);  // 0 for one that doesn't grow
// With the values of that level, or in the words for the one after it.
std::string describeSkill(int skillId, int level, bool next = false);

// Puts a skill's framed icon into a place, instead of what was there, and answers the frame.
engine::Node* showSkillIcon(engine::Node* place, const std::string& icon, float scale = 0.8f);
