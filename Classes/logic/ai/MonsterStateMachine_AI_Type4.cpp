/*
 * Lets a monster flee from idle, discover or fight when IsCanEscape allows it, then use its skill
 * and return to idle.
 */
#include "logic/ai/MonsterStateMachine_AI_Type4.h"

#include "logic/ai/AI_Type4.h"

MonsterStateMachine_AI_Type4::MonsterStateMachine_AI_Type4(AI_Type4& ai)
    : MonsterStateMachine(ai), m_escapeAI(ai) {}

void MonsterStateMachine_AI_Type4::Tick() {
    MonsterStateMachine::Tick();
    if (isActive() && m_eCurrentState == eBaseState_EscapeSkill) HeroEscapeSkillState();
}

eBaseState MonsterStateMachine_AI_Type4::pursuit() {
    return m_escapeAI.IsCanEscape() ? eBaseState_EscapeSkill : eBaseState_Discover;
}

void MonsterStateMachine_AI_Type4::HeroFightState() {
    if (isOccupied() || fleeOrGoHome()) return;
    MonsterStateMachine::HeroFightState();
}

void MonsterStateMachine_AI_Type4::HeroDiscoverState() {
    if (isOccupiedOrHit() || fleeOrGoHome()) return;
    MonsterStateMachine::HeroDiscoverState();
}

// True when it has changed the state, and the caller must stop there. A monster left alone goes
// home, where the base's states would only make it stand.
bool MonsterStateMachine_AI_Type4::fleeOrGoHome() {
    SetIsInFightState(true);
    const bool isAlone = !m_escapeAI.IsHaveOppositeFighter();
    if (isAlone)
        ChangeStateTo(eBaseState_Back);
    else if (m_escapeAI.IsCanEscape())
        ChangeStateTo(eBaseState_EscapeSkill);
    else
        return false;
    return true;
}

void MonsterStateMachine_AI_Type4::HeroEscapeSkillState() {
    if (isOccupiedOrHit()) return;
    if (!m_escapeAI.IsHaveOppositeFighter()) return ChangeStateTo(eBaseState_Back);
    if (canWalk()) m_escapeAI.Escape();
    // Asked even when it can't walk, so a flight can also end on the spot.
    if (!m_escapeAI.IsEscapeFinish()) return;
    m_escapeAI.UseSkill();
    ChangeStateTo(eBaseState_Idle);
}
