/*
 * Adds an escape state to the guarding monster. Idle, fight and discover change to it when
 * IsReadyEscape says so, and it returns to idle when that is over.
 */
#include "logic/ai/MonsterStateMachine_AI_Type1.h"

#include "logic/ai/AI_Type1.h"

MonsterStateMachine_AI_Type1::MonsterStateMachine_AI_Type1(AI_Type1& ai)
    : MonsterStateMachine(ai), m_escapeAI(ai) {}

void MonsterStateMachine_AI_Type1::Tick() {
    MonsterStateMachine::Tick();
    if (isActive() && m_eCurrentState == eBaseState_Escape) HeroEscapeState();
}

void MonsterStateMachine_AI_Type1::HeroIdleState() {
    MonsterStateMachine::HeroIdleState();
    // Asked after the base state, so that fleeing wins over whatever that has chosen, even if it
    // returned early.
    if (m_escapeAI.IsReadyEscape()) ChangeStateTo(eBaseState_Escape);
}

void MonsterStateMachine_AI_Type1::HeroFightState() {
    if (m_escapeAI.IsReadyEscape()) return ChangeStateTo(eBaseState_Escape);
    MonsterStateMachine::HeroFightState();
}

void MonsterStateMachine_AI_Type1::HeroDiscoverState() {
    if (m_escapeAI.IsReadyEscape()) return ChangeStateTo(eBaseState_Escape);
    MonsterStateMachine::HeroDiscoverState();
}

void MonsterStateMachine_AI_Type1::HeroEscapeState() {
    if (isOccupied()) return;
    if (!m_escapeAI.IsReadyEscape()) return ChangeStateTo(eBaseState_Idle);
    m_escapeAI.Escape();
}
