/*
 * Walks in the discover state until it is within the follow range or meets an obstacle, and waits
 * in the idle state.
 */
#include "logic/ai/MonsterStateMachine_AI_Type2.h"

#include "logic/ai/AI_Type2.h"

void MonsterStateMachine_AI_Type2::HeroIdleState() {
    if (!m_ai.IsInFollowRange()) return ChangeStateTo(eBaseState_Discover);
    BaseStateMachine::HeroIdleState();
}

void MonsterStateMachine_AI_Type2::HeroDiscoverState() {
    if (m_ai.IsHaveObstacle() || m_ai.IsInFollowRange()) return stand();
    if (m_pSource->m_bCanMove) m_ai.Move();
}
