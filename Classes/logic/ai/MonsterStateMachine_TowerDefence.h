#pragma once

#include "logic/ai/HeroStateMachine.h"

// Monsters that come to the heroes: they seek and fight as these do.
class MonsterStateMachine_TowerDefence : public HeroStateMachine {
public:
    using HeroStateMachine::HeroStateMachine;
};
