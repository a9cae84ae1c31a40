/*
 * Puts following before the usual hero states: a companion seeks enemies only while HeroAI_Follow
 * says that he is in a fight, and otherwise keeps his place. The back state is run here after the
 * base tick, and leads him to the lead unless an enemy is near enough to that one.
 */
#include "logic/ai/HeroStateMachine_Follow.h"

#include "logic/ai/HeroAI_Follow.h"

HeroStateMachine_Follow::HeroStateMachine_Follow(HeroAI_Follow& ai) : HeroStateMachine(ai), m_followAI(ai) {}

void HeroStateMachine_Follow::Tick() {
    HeroStateMachine::Tick();
    if (m_eCurrentState == eBaseState_Back) HeroBackState();
}

void HeroStateMachine_Follow::HeroIdleState() {
    if (isOccupiedOrHit()) return;
    if (m_followAI.IsInFightState()) return HeroStateMachine::HeroIdleState();
    // IsNeedFollow has to be asked first, even if he can't move: it also takes his place in the
    // formation, and those after him would otherwise get other ones.
    if (m_followAI.IsNeedFollow() && m_pSource->m_bCanMove) return ChangeStateTo(eBaseState_Move);
    BaseStateMachine::HeroIdleState();
}

void HeroStateMachine_Follow::HeroMoveState() {
    if (isOccupiedOrHit()) return;
    if (m_followAI.IsInFightState()) return HeroStateMachine::HeroMoveState();
    if (!m_followAI.IsNeedFollow()) return stand();
    if (m_pSource->m_bCanMove) m_followAI.MoveFollow();
}

void HeroStateMachine_Follow::HeroBackState() {
    if (isOccupiedOrHit()) return;
    const bool isInFight = m_followAI.IsInFightState();
    FighterObject* enemy = isInFight ? m_followAI.SelectClosestUnlockedTarget() : nullptr;
    if (enemy && m_followAI.IsMonsterInFightField(enemy)) return HeroMoveState();
    if (m_followAI.IsNeedFollow()) {
        if (m_pSource->m_bCanMove) m_followAI.MoveFollow();
        return;
    }
    m_pSource->SetFighterState(FighterObject::eFighterState_Stand);
    // Not HeroIdleState: that would ask for his place again, and get him the next one.
    if (isInFight)
        HeroStateMachine::HeroIdleState();
    else
        BaseStateMachine::HeroIdleState();
}
