#pragma once

#include "logic/ai/BaseStateMachine.h"

class MonsterAI;

// A monster sleeps at its post, discovers somebody, chases him, fights, and goes home when he is gone. Once
// it has fought it looks farther, until it is home again.
class MonsterStateMachine : public BaseStateMachine {
public:
    explicit MonsterStateMachine(MonsterAI& ai) : m_ai(ai) {}

    void Tick() override;
    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroDiscoverState() override;
    virtual void HeroBackState();

    void SetIsInFightState(bool in) { m_bIsInFightState = in; }
    bool IsInFightState() const { return m_bIsInFightState; }

protected:
    virtual eBaseState pursuit() { return eBaseState_Discover; }  // what it does about somebody near

private:
    MonsterAI& m_ai;
    bool m_bIsInFightState = false;
    float m_fNormalSpeed = -1;  // while it runs home; -1: it doesn't
};
