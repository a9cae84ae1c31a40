#pragma once

#include "logic/ai/BaseStateMachine.h"

class HeroAI;

// Heroes who seek and fight. The player's lead and his companions have kinds of their own.
class HeroStateMachine : public BaseStateMachine {
public:
    explicit HeroStateMachine(HeroAI& ai) : m_ai(ai) {}

    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroMoveState() override;

protected:
    HeroAI& m_ai;
};
