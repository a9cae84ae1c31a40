#pragma once

#include "logic/ai/BaseStateMachine.h"

class BaseAI;

// Traps snap at whoever comes into their reach.
class TrapStateMachine : public BaseStateMachine {
public:
    explicit TrapStateMachine(BaseAI& ai) : m_ai(ai) {}

    void HeroIdleState() override;
    void HeroFightState() override;

private:
    BaseAI& m_ai;
};
