/*
 * Lets monsters seek whoever opposes them: idle turns to move, move to fight once in range, and
 * fight to move again when the target is out of reach.
 */
#include "logic/ai/MonsterStateMachine_TowerDefence.h"

#include "logic/ai/MonsterAI_TowerDefence.h"

void MonsterStateMachine_TowerDefence::HeroIdleState() {
    if (isOccupiedOrHit()) return;
    if (m_ai.IsHaveOppositeFighter()) {
        if (fightIfInRange(m_ai)) return;
        if (canWalk()) return ChangeStateTo(eBaseState_Move);
    }
    BaseStateMachine::HeroIdleState();
}

void MonsterStateMachine_TowerDefence::HeroFightState() {
    if (isOccupied()) return;
    chooseTarget(m_ai);
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (m_ai.IsInAttackRange()) return m_ai.Attack();
    // If it can't walk, it stays in the fight state and tries again in a later tick.
    if (canWalk()) ChangeStateTo(eBaseState_Move);
}

void MonsterStateMachine_TowerDefence::HeroMoveState() {
    if (isOccupiedOrHit()) return;
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (fightIfInRange(m_ai)) return;
    if (!canWalk()) return stand();
    m_ai.Move();
    fightIfInRange(m_ai);
}
