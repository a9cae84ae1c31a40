/*
 * Works out the damage from the target's maximum hit points, lets the blow land, settles death and
 * leaves the number and the flash for later.
 */
#include "logic/effects/EffectHpPercentHurt.h"

#include <algorithm>

#include "logic/effects/EffectFactory.h"
#include "logic/fighters/BufferObject.h"
#include "logic/frame/WholeNumber.h"
#include "logic/hud/BattleNumbers.h"

int EffectHpPercentHurt::GetEffectType() const {
    return eEffectType_HpPercentHurt;
}

void EffectHpPercentHurt::Hurt(FighterObject& target) {
    const float share = float(target.m_Prop.m_nMaxHp) * row().m_fLifePercent;
    // With 1000 maximum hit points, a share of 0.25 and a ratio of 0.5 this is 125; tiny results
    // still cost 1.
    const int amount = std::max(1, wholeNumber(share * hurtRatio()));
    // Asked before BeAttacked, so that the number shown matches the buffers as they were when the
    // blow came.
    const int shown = target.m_pBufferManager->getCouldDamage(row().m_nDamageType, amount);
    EffectHitAniOrder(target);
    target.BeAttacked(m_pSource, amount, row().m_nDamageType);
    dieWithoutLife(target);
    showSoon(target, [this, shown](FighterObject& struck) {
        if (shown != 0) struck.ShowNumber(createBattleNum(eBattleNum_Normal, -shown), 100);
        showHit(struck, false);
    });
}
