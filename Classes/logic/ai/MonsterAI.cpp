/*
 * Walks a monster towards its closest target, and tells whether it is near its birth point and
 * whether enemies are within its discover or chase range.
 */
#include "logic/ai/MonsterAI.h"

void MonsterAI::Move() {
    if (FighterObject* target = SelectClosestUnlockedTarget()) approach(*target, 300);
    startRunning("move");
}

bool MonsterAI::IsInHomeRange() const {
    return GetBornDistance() <= m_pAIHolder->m_Prop.m_nHomeRange;
}

bool MonsterAI::IsInChaseRange() const {
    return isEnemyWithin(m_pAIHolder->m_Prop.m_nChaseRange);
}

bool MonsterAI::IsInDiscoverRange() const {
    return isEnemyWithin(m_pAIHolder->m_Prop.m_nDiscoverRange);
}
