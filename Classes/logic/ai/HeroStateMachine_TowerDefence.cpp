/*
 * Makes a hero guard the point where he was born. Idle and fight lead to discover when an enemy is
 * within the discover range but out of reach, and discover walks up to him. When nobody is in
 * range any more, the hero goes back, but turns to a new enemy on the way.
 */
#include "logic/ai/HeroStateMachine_TowerDefence.h"

#include "logic/ai/HeroAI_TowerDefence.h"

void HeroStateMachine_TowerDefence::Tick() {
    BaseStateMachine::Tick();
    if (m_eCurrentState == eBaseState_Back) HeroBackState();
}

void HeroStateMachine_TowerDefence::HeroIdleState() {
    if (isOccupiedOrHit()) return;
    if (m_ai.IsHaveOppositeFighter()) {
        if (fightIfInRange(m_ai)) return;
        if (m_ai.IsInDiscoverRange()) return ChangeStateTo(eBaseState_Discover);
    }
    // The limit is wider than the one at which he has arrived: at 10 he stays idle, at 11 he
    // leaves and walks until he is at 9 or less. So he doesn't waver around one value.
    if (m_ai.GetBornDistance() > 10) return ChangeStateTo(eBaseState_Back);
    BaseStateMachine::HeroIdleState();
}

void HeroStateMachine_TowerDefence::HeroDiscoverState() {
    if (isOccupiedOrHit()) return;
    if (!m_ai.IsHaveOppositeFighter()) return ChangeStateTo(eBaseState_Back);
    if (fightIfInRange(m_ai)) return;
    if (!m_ai.IsInDiscoverRange()) return ChangeStateTo(eBaseState_Back);
    if (!canWalk()) return;
    m_ai.Move();
    fightIfInRange(m_ai);
}

void HeroStateMachine_TowerDefence::HeroFightState() {
    if (isOccupied()) return;
    if (chooseTarget(m_ai) && m_pSource->IsRolePlayer()) m_pSource->addPlayerTargetEffect();
    if (m_ai.IsHaveOppositeFighter()) {
        if (m_ai.IsInAttackRange()) return m_ai.Attack();
        if (m_ai.IsInDiscoverRange()) {
            if (canWalk()) ChangeStateTo(eBaseState_Discover);
            return;
        }
    }
    ChangeStateTo(eBaseState_Back);
}

void HeroStateMachine_TowerDefence::HeroBackState() {
    if (m_ai.IsHaveOppositeFighter()) {
        if (fightIfInRange(m_ai)) return;
        if (m_ai.IsInDiscoverRange()) return ChangeStateTo(eBaseState_Discover);
    }
    if (m_pSource->m_bCanMove) m_ai.BackToBornPoint();
    if (m_ai.GetBornDistance() > 9) return;
    m_pSource->SetFighterFace(FighterObject::eFighterFace_Right);
    stand();
}
