/*
 * Runs a hero's idle, fight and move states: he strikes an enemy in range, walks to one who isn't,
 * and stands when nobody is left.
 */
#include "logic/ai/HeroStateMachine.h"

#include "logic/ai/BaseAI.h"

void HeroStateMachine::HeroIdleState() {
    if (isOccupiedOrHit()) return;
    if (m_ai.IsHaveOppositeFighter()) {
        if (fightIfInRange(m_ai)) return;
        if (canWalk()) return ChangeStateTo(eBaseState_Move);
    }
    BaseStateMachine::HeroIdleState();
}

void HeroStateMachine::HeroFightState() {
    if (isOccupied()) return;
    chooseTarget(m_ai);
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (m_ai.IsInAttackRange()) return m_ai.Attack();
    if (canWalk()) ChangeStateTo(eBaseState_Move);
}

void HeroStateMachine::HeroMoveState() {
    if (isOccupiedOrHit()) return;
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (fightIfInRange(m_ai)) return;
    if (!canWalk()) return stand();
    m_ai.Move();
    // Asked again after the step, so that coming into range needn't wait for the next tick.
    fightIfInRange(m_ai);
}
