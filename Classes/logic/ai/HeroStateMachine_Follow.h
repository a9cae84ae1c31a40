#pragma once

#include "logic/ai/HeroStateMachine.h"

class HeroAI_Follow;

// Companions of the lead: they follow him, and fight like other heroes where he fights.
class HeroStateMachine_Follow : public HeroStateMachine {
public:
    explicit HeroStateMachine_Follow(HeroAI_Follow& ai);

    void Tick() override;
    void HeroIdleState() override;
    void HeroMoveState() override;
    virtual void HeroBackState();  // he has lost the lead

private:
    HeroAI_Follow& m_followAI;
};
