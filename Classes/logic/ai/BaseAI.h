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
    virtual void Move() {}  // towards whoever is to be fought

    // His post is where he was first placed.
    void BackToBornPoint();  // a step of the way
    int GetBornDistance() const;

protected:
    // Makes him his target and goes a step towards him: on his own level as long as he is farther to the left
    // or right than this, then to where he can strike him.
    void approach(FighterObject& target, int levelBeyond);
    void startRunning(const std::string& animation);  // unless he runs already
    bool isEnemyWithin(int range, float rightLimit = 1e9f) const;

    FighterObject* m_pAIHolder = nullptr;
};
