#pragma once

#include <string>
#include <vector>

// Checks for the tables of fighters, to be loaded behind those of skills.

// Whether the id is a skill, passive or not; where a fighter may have combos, also whether it is one.
bool isKnownSkill(int skillId, bool orCombo);

// Fighters use their skills in turn: orders name them by their places in the fighter's list. Passive skills
// and those without an action have no turn. Names the ones that are in an order nevertheless:
//     "monsterId = 7, passiveSkill = 301 can not be used in skillLoop"
// Places outside the list are no skills.
std::vector<std::string> checkSkillOrders(const std::string& who, const std::vector<int>& skillIds,
                                          const std::vector<int>& openingOrder,
                                          const std::vector<int>& loopOrder);
