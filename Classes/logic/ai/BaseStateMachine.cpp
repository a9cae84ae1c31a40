/*
 * Runs the method of the current state once per tick; derived machines override these methods and
 * share the helpers for checks and transitions. SetSource must come before the first tick, since
 * the source is asked whether it may act.
 */
#include "logic/ai/BaseStateMachine.h"

#include "logic/ai/BaseAI.h"

void BaseStateMachine::ChangeStateTo(eBaseState state) {
    // A change to the same state counts as well: after Fight twice in a row both fields hold
    // Fight, and the state before is forgotten.
    m_ePreState = m_eCurrentState;
    m_eCurrentState = state;
}

void BaseStateMachine::Tick() {
    if (!isActive()) return;
    switch (m_eCurrentState) {
        case eBaseState_Idle:
            return HeroIdleState();
        case eBaseState_Fight:
            return HeroFightState();
        case eBaseState_Move:
            return HeroMoveState();
        case eBaseState_Discover:
            return HeroDiscoverState();
        default:  // of certain kinds: they see to it
            return;
    }
}

void BaseStateMachine::HeroIdleState() {
    m_pSource->PlayStand();
}

bool BaseStateMachine::isActive() const {
    return m_bActiveState && m_pSource->IsActiveStateMachine();
}

bool BaseStateMachine::isOccupied() const {
    const auto state = m_pSource->GetFighterState();
    return state == FighterObject::eFighterState_Cast || state == FighterObject::eFighterState_InAir;
}

bool BaseStateMachine::isOccupiedOrHit() const {
    return isOccupied() || m_pSource->GetFighterState() == FighterObject::eFighterState_BeHit;
}

bool BaseStateMachine::canWalk() const {
    return m_pSource->m_bCanMove && !m_pSource->m_bOnBuilding;
}

// The machine's state and the fighter's are kept apart, so both have to be set.
void BaseStateMachine::stand() {
    ChangeStateTo(eBaseState_Idle);
    m_pSource->SetFighterState(FighterObject::eFighterState_Stand);
}

bool BaseStateMachine::chooseTarget(BaseAI& ai) {
    FighterObject* target = ai.SelectTarget(m_pSource);
    if (target) m_pSource->m_pTarget = target;
    return target != nullptr;
}

bool BaseStateMachine::fightIfInRange(BaseAI& ai) {
    if (!ai.IsInAttackRange()) return false;
    // Changed before the fight method runs, so that a stand() called in there has the last word.
    ChangeStateTo(eBaseState_Fight);
    HeroFightState();
    return true;
}
