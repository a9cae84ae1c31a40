/*
 * Sends a hero towards the closest suitable target, and lets him stand when there is none.
 */
#include "logic/ai/HeroAI.h"

#include "tables/MediaTables.h"

void HeroAI::Move() {
    if (FighterObject* target = SelectClosestUnlockedTarget()) {
        approach(*target, 500);
        startRunning(m_pAIHolder->GetAnimationName(AvatarData::Move));
    } else if (m_pAIHolder->GetFighterState() != FighterObject::eFighterState_Stand) {
        m_pAIHolder->SetFighterState(FighterObject::eFighterState_Stand);
    }
}
