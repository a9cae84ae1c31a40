/*
 * Switches a building between standing and attacking, depending on whether opponents are left and
 * in reach.
 */
#include "logic/ai/BuildingStateMachine.h"

#include "logic/ai/BaseAI.h"

void BuildingStateMachine::HeroIdleState() {
    const auto state = m_pSource->GetFighterState();
    if (state == FighterObject::eFighterState_Cast || state == FighterObject::eFighterState_BeHit) return;
    if (m_ai.IsHaveOppositeFighter() && fightIfInRange(m_ai)) return;
    BaseStateMachine::HeroIdleState();
}

void BuildingStateMachine::HeroFightState() {
    // The target is renewed even during a cast, before the return below.
    const bool hasTarget = chooseTarget(m_ai);
    if (m_pSource->GetFighterState() == FighterObject::eFighterState_Cast) return;
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (m_ai.IsInAttackRange()) return m_ai.Attack();
    // Without a target he stays in the fight state and looks again in the next tick.
    if (hasTarget) stand();
}
