/*
 * Shakes the scene when the skill's entry for the current stroke is not 0, and finishes at once
 * without choosing targets or hurting anybody.
 */
#include "logic/effects/EffectShake.h"

#include "engine/Log.h"
#include "logic/effects/EffectFactory.h"
#include "logic/frame/BaseScene.h"

int EffectShake::GetEffectType() const {
    return eEffectType_Shake;
}

bool EffectShake::Activate() {
    // A first entry of -1 switches shaking off for the whole skill, whatever follows it.
    const bool shakes =
        fetchSkillData() && !row().m_vecShakePhase.empty() && row().m_vecShakePhase.front() != -1;
    if (shakes) {
        const int* now = ofPhase(row().m_vecShakePhase);
        if (!now)
            engine::log("effectshake id:%d, size:%d, phases:%d", row().m_nId,
                        int(row().m_vecShakePhase.size()), m_nEffectPhases);
        if (now && *now != 0 && m_pSource->GetScene()) m_pSource->GetScene()->ShakeScene();
    }
    finish();
    // True also when this particular stroke has no shake.
    return shakes;
}
