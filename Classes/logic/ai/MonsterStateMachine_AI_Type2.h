/*
 * Switches between waiting within the follow range and walking when it is outside.
 */
#pragma once

#include "logic/ai/BaseStateMachine.h"

class AI_Type2;

// Walks and waits; never fights.
class MonsterStateMachine_AI_Type2 : public BaseStateMachine {
public:
    explicit MonsterStateMachine_AI_Type2(AI_Type2& ai) : m_ai(ai) {}

    void HeroIdleState() override;
    void HeroDiscoverState() override;

private:
    AI_Type2& m_ai;
};
