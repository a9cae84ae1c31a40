#pragma once

#include "logic/ai/BaseStateMachine.h"

class BaseAI;

// Seeks enemies and fights them. The player's lead and his companions have kinds of their own.
class HeroStateMachine : public BaseStateMachine {
public:
    explicit HeroStateMachine(BaseAI& ai) : m_ai(ai) {}

    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroMoveState() override;

protected:
    BaseAI& m_ai;
};
