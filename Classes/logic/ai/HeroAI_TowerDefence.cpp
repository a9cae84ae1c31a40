#include "logic/ai/HeroAI_TowerDefence.h"

#include "tables/TowerDefenceTables.h"

void HeroAI_TowerDefence::Move() {
    if (FighterObject* target = SelectClosestUnlockedTarget()) approach(*target, 500);
    startRunning("move");
}

bool HeroAI_TowerDefence::IsInDiscoverRange() {
    const TowerDefenceData* mode = TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
    return mode && isEnemyWithin(m_pAIHolder->m_Prop.m_nDiscoverRange, float(mode->m_nHeroRightLimit));
}
