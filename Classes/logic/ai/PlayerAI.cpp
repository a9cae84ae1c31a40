#include "logic/ai/PlayerAI.h"

#include "logic/frame/BaseScene.h"
#include "tables/TowerDefenceTables.h"

bool PlayerAI::IsInDiscoverRange() {
    int range = m_pAIHolder->IsAuto_CommonFight() ? m_pAIHolder->m_Prop.m_nDiscoverRange : 0;
    if (m_pAIHolder->IsAuto_Move()) range = 65535;
    const BaseScene* scene = m_pAIHolder->GetScene();
    if (!scene || scene->getSceneSubType() != IScene::eSceneSubType_TowerDefence) return isEnemyWithin(range);
    const TowerDefenceData* mode = TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
    return mode && isEnemyWithin(range, float(mode->m_nHeroRightLimit));
}
