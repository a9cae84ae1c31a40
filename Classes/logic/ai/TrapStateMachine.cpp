/*
 * Makes a trap attack whatever is in range without ever walking; during a cast it may choose a
 * target but does nothing else.
 */
#include "logic/ai/TrapStateMachine.h"

#include "logic/ai/BaseAI.h"

void TrapStateMachine::HeroIdleState() {
    if (m_pSource->GetFighterState() == FighterObject::eFighterState_Cast) return;
    if (m_ai.IsHaveOppositeFighter() && fightIfInRange(m_ai)) return;
    BaseStateMachine::HeroIdleState();
}

void TrapStateMachine::HeroFightState() {
    chooseTarget(m_ai);
    if (m_pSource->GetFighterState() == FighterObject::eFighterState_Cast) return;
    if (m_ai.IsInAttackRange()) return m_ai.Attack();
    stand();
}
