#pragma once

#include "logic/ai/BaseStateMachine.h"

class MonsterAI_TowerDefence;

// Monsters that come to the heroes: they march and fight.
class MonsterStateMachine_TowerDefence : public BaseStateMachine {
public:
    explicit MonsterStateMachine_TowerDefence(MonsterAI_TowerDefence& ai) : m_ai(ai) {}

    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroMoveState() override;

private:
    MonsterAI_TowerDefence& m_ai;
};
