/*
 * Looks 0 far unless automatic fighting gives the lead his discover range; automatic moving
 * overrides both with 65535.
 */
#include "logic/ai/PlayerAI.h"

#include "logic/scenes/BattleModes.h"

bool PlayerAI::IsInDiscoverRange() {
    int range = m_pAIHolder->IsAuto_CommonFight() ? m_pAIHolder->m_Prop.m_nDiscoverRange : 0;
    if (m_pAIHolder->IsAuto_Move()) range = 65535;
    return isEnemyWithin(range, float(m_pAIHolder->GetBattleMode().getFrontLine()));
}
