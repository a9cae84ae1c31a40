#pragma once

#include "logic/fighters/FighterObject.h"

// Answers what a fighter's state machine asks, and gives him his commands.
class BaseAI {
public:
    virtual ~BaseAI() = default;

    virtual void Tick() {}
    virtual void SetAIHolder(FighterObject* holder) { m_pAIHolder = holder; }  // he owns it
    // Among those whom his present skill would strike from there, the one nearest to the left or right.
    virtual FighterObject* SelectTarget(FighterObject* from);
    FighterObject* SelectClosestUnlockedTarget();
    virtual bool IsHaveOppositeFighter();
    virtual bool IsOppositeFighterAllBeLocked();
    virtual bool IsInAttackRange();
    virtual void MoveToPoint(FighterObject* target);  // to where he can strike him
    virtual void Attack();

protected:
    FighterObject* m_pAIHolder = nullptr;
};
