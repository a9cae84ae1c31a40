#pragma once

#include "logic/ai/BaseStateMachine.h"

class HeroAI_TowerDefence;

// Guards attack whoever comes near, then go back to their post.
class HeroStateMachine_TowerDefence : public BaseStateMachine {
public:
    explicit HeroStateMachine_TowerDefence(HeroAI_TowerDefence& ai) : m_ai(ai) {}

    void Tick() override;
    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroDiscoverState() override;
    virtual void HeroBackState();

private:
    HeroAI_TowerDefence& m_ai;
};
