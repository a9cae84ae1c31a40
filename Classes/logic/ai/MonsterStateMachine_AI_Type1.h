/*
 * Adds an escape state, run from Tick, to the states of MonsterStateMachine.
 */
#pragma once

#include "logic/ai/MonsterStateMachine.h"

class AI_Type1;

// Flees and comes back elsewhere.
class MonsterStateMachine_AI_Type1 : public MonsterStateMachine {
public:
    explicit MonsterStateMachine_AI_Type1(AI_Type1& ai);

    void Tick() override;
    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroDiscoverState() override;
    virtual void HeroEscapeState();

private:
    // The same object that the base holds privately as a MonsterAI.
    AI_Type1& m_escapeAI;
};
