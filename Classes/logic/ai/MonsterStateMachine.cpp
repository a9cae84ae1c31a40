/*
 * Drives a monster through idle, discover, fight and back. Discovering or fighting sets
 * m_bIsInFightState, with which idle looks as far as the chase range; it is cleared at home. On
 * the way back the monster looks for no enemies.
 */
#include "logic/ai/MonsterStateMachine.h"

#include "logic/ai/MonsterAI.h"

void MonsterStateMachine::Tick() {
    BaseStateMachine::Tick();
    if (isActive() && m_eCurrentState == eBaseState_Back) HeroBackState();
}

void MonsterStateMachine::HeroIdleState() {
    if (isOccupiedOrHit()) return;
    if (m_bIsInFightState ? m_ai.IsInChaseRange() : m_ai.IsInDiscoverRange()) return ChangeStateTo(pursuit());
    BaseStateMachine::HeroIdleState();
}

void MonsterStateMachine::HeroFightState() {
    if (isOccupied()) return;
    m_bIsInFightState = true;
    chooseTarget(m_ai);
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (m_ai.IsInAttackRange()) return m_ai.Attack();
    if (!m_ai.IsInChaseRange()) return stand();
    if (canWalk()) ChangeStateTo(eBaseState_Discover);
}

void MonsterStateMachine::HeroDiscoverState() {
    if (isOccupiedOrHit()) return;
    m_bIsInFightState = true;
    if (!m_ai.IsHaveOppositeFighter()) return stand();
    if (fightIfInRange(m_ai)) return;
    if (!m_ai.IsInChaseRange()) return ChangeStateTo(eBaseState_Back);
    if (canWalk()) m_ai.Move();
}

void MonsterStateMachine::HeroBackState() {
    // On a building it doesn't walk home, but ends the fight where it is.
    if (m_pSource->m_bOnBuilding) {
        m_bIsInFightState = false;
        return stand();
    }
    m_pSource->SetBackHome(true);
    if (isOccupiedOrHit()) return;
    float& speed = m_pSource->m_Prop.m_mapProp[FighterObject::eProp_MoveSpeed];
    if (m_pSource->m_bCanMove) {
        if (m_fNormalSpeed < 0) m_fNormalSpeed = speed;
        // Doubles the remembered speed, not the current one: 100 stays at 200 through all ticks of
        // the way.
        speed = 2 * m_fNormalSpeed;
        m_ai.BackToBornPoint();
    }
    if (m_ai.GetBornDistance() > 9) return;
    // The remembered speed is still negative if it never could move on the way; then there is
    // nothing to restore.
    if (m_fNormalSpeed >= 0) speed = m_fNormalSpeed;
    m_fNormalSpeed = -1;
    m_pSource->SetBackHome(false);
    m_bIsInFightState = false;
    m_pSource->SetFighterFace(FighterObject::eFighterFace_Left);
    stand();
}
