/*
 * Heals one target at a time by a negative blow. Hurt takes the amount from CalcCure, which also
 * rolls the crit and leaves it in m_bCrit, then adds a share of the target's life and scales the
 * sum for the present stroke.
 */
#include "logic/effects/EffectCure.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/effects/EffectFactory.h"
#include "logic/frame/WholeNumber.h"
#include "logic/hud/BattleNumbers.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/SkillFactory.h"

using Fighter = FighterObject;

int EffectCure::GetEffectType() const {
    return eEffectType_Cure;
}

bool EffectCure::IsCrit(const Fighter& healer, const Fighter& target) const {
    return currentMode().hasDice && rollChance(upProp(SkillItemData::CureCritBonus) +
                                               healer.GetCommonProp(Fighter::eProp_TreatmentCrit) +
                                               target.GetCommonProp(Fighter::eProp_TreatedCrit));
}

// A CureValue of 200, magic attack 300 at factor 0.5, Treatment 30 and Treated 20 make 400. A crit
// at 1.5 times lifts the whole sum to 600 before spread.
float EffectCure::CalcCure(const Fighter& healer, const Fighter& target) {
    float amount = float(int(upProp(SkillItemData::CureValue))) +
                   healer.GetCommonProp(Fighter::eProp_MagicAttack) * upProp(SkillItemData::CureFactor) +
                   healer.GetCommonProp(Fighter::eProp_Treatment) +
                   target.GetCommonProp(Fighter::eProp_Treated);
    m_bCrit = IsCrit(healer, target);
    if (m_bCrit) amount *= healer.GetCommonProp(Fighter::eProp_TreatmentCritTimes);
    return spread(amount);
}

void EffectCure::Hurt(Fighter& target) {
    if (target.GetObjectType() == IObject::eObjectType_Building) return;
    if (!ofPhase(row().m_vecSkillHurtRatio))
        engine::log("In cure effect, skeleton attack point is greater than hurtratio. SkillId = %d",
                    row().m_nId);
    const float share = float(target.m_Prop.m_nMaxHp) * upProp(SkillItemData::CureLifeShare);
    // The life share joins after the crit and isn't multiplied by it, but the stroke's ratio
    // scales both: 400 and 100 at 0.5 heal 250.
    const int amount = std::max(1, wholeNumber((CalcCure(*m_pSource, target) + share) * hurtRatio()));
    target.BeAttacked(nullptr, -amount, -1);
    // The kind is settled now, because the next target's roll overwrites m_bCrit.
    showSoon(target, [this, amount, kind = m_bCrit ? eBattleNum_Crit : eBattleNum_Normal](Fighter& cured) {
        cured.ShowNumber(createBattleNum(kind, amount), 100);
        showHit(cured, false);
    });
}
