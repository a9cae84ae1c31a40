#pragma once

#include <string>

#include "engine/Actions.h"
#include "engine/Node.h"

enum eBattleNum {
    eBattleNum_Normal = 0,  // more than 0 heals
    eBattleNum_Crit = 1,
    eBattleNum_BreakArmor = 2,
    eBattleNum_Dodge = 3,
    eBattleNum_Absorb = 4,
    eBattleNum_ImmunePhysical = 5,
    eBattleNum_ImmuneMagic = 6,
    eBattleNum_CritNegated = 7,  // the damage that others do to a shared boss
    eBattleNum_Interrupt = 8,
};

// What flies up from a fighter: FighterObject::ShowNumber puts it in its place. It moves already, and removes
// itself.
engine::Node* createBattleNum(int kind, int value);
engine::Node* createFlyOutSp(const std::string& picture);  // null when there is no such picture

// Thrown at the screen: he flies towards the player, spins and falls out of sight. For his figure.
engine::Action* createDeathFlySeq(engine::Node* node);
