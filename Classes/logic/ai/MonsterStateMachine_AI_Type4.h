#pragma once

#include "logic/ai/MonsterStateMachine.h"

class AI_Type4;

// Flees when it is badly hurt, then casts its skill.
class MonsterStateMachine_AI_Type4 : public MonsterStateMachine {
public:
    explicit MonsterStateMachine_AI_Type4(AI_Type4& ai);

    void Tick() override;
    void HeroFightState() override;
    void HeroDiscoverState() override;
    virtual void HeroEscapeSkillState();

private:
    eBaseState pursuit() override;
    bool fleeOrGoHome();

    AI_Type4& m_escapeAI;
};
