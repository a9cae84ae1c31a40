#pragma once

#include "logic/ai/BaseStateMachine.h"

class BaseAI;

// Buildings attack whoever comes into their reach.
class BuildingStateMachine : public BaseStateMachine {
public:
    explicit BuildingStateMachine(BaseAI& ai) : m_ai(ai) {}

    void HeroIdleState() override;
    void HeroFightState() override;

private:
    BaseAI& m_ai;
};
