/*
 * Runs the lead's states: he strikes whoever is in attack range, but walks to an enemy only within
 * the range that PlayerAI allows, and otherwise stands.
 */
#include "logic/ai/PlayerStateMachine.h"

#include "logic/ai/PlayerAI.h"

PlayerStateMachine::PlayerStateMachine(PlayerAI& ai) : HeroStateMachine(ai), m_playerAI(ai) {}

void PlayerStateMachine::HeroIdleState() {
    if (isOccupiedOrHit()) return;
    if (m_ai.IsHaveOppositeFighter()) {
        if (fightIfInRange(m_ai)) return;
        if (m_playerAI.IsInDiscoverRange() && canWalk()) return ChangeStateTo(eBaseState_Move);
    }
    BaseStateMachine::HeroIdleState();
}

void PlayerStateMachine::HeroFightState() {
    // Comes before the test for being occupied, so that his target and its effect can change while
    // he is busy.
    if (chooseTarget(m_ai)) m_pSource->addPlayerTargetEffect();
    if (isOccupied()) return;
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (m_ai.IsInAttackRange()) return m_ai.Attack();
    if (m_playerAI.IsInDiscoverRange() && canWalk()) return ChangeStateTo(eBaseState_Move);
    stand();
}

void PlayerStateMachine::HeroMoveState() {
    if (isOccupiedOrHit()) return;
    if (m_ai.IsHaveOppositeFighter()) {
        if (fightIfInRange(m_ai)) return;
        if (m_playerAI.IsInDiscoverRange() && canWalk()) {
            m_ai.Move();
            fightIfInRange(m_ai);
            return;
        }
    }
    stand();
}
