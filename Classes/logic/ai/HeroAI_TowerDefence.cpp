/*
 * Walks the hero towards his closest unlocked target, and looks for enemies within his discover
 * range up to the battle mode's front line.
 */
#include "logic/ai/HeroAI_TowerDefence.h"

#include "logic/scenes/BattleModes.h"

void HeroAI_TowerDefence::Move() {
    if (FighterObject* target = SelectClosestUnlockedTarget()) approach(*target, 500);
    startRunning("move");
}

bool HeroAI_TowerDefence::IsInDiscoverRange() {
    return isEnemyWithin(m_pAIHolder->m_Prop.m_nDiscoverRange,
                         float(m_pAIHolder->GetBattleMode().getFrontLine()));
}
