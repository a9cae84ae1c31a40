/*
 * Interrupts what a target casts, in phase 0 of the effect. Hurt lets IsCanBreak decide by chance
 * or by level, and Break then stops the cast.
 */
#include "logic/effects/EffectBreakSkill.h"

#include "logic/effects/EffectFactory.h"
#include "logic/hud/BattleNumbers.h"
#include "logic/skills/SkillFactory.h"

namespace {

// The row of what GetSkill returns decides; without a skill or a row nothing can be broken.
bool isBreakable(BaseSkillObject& skill) {
    const BaseSkillObject* present = skill.GetSkill();
    return present && present->GetRow() && present->GetRow()->m_bBreakable;
}

}  // namespace

int EffectBreakSkill::GetEffectType() const {
    return eEffectType_BreakSkill;
}

void EffectBreakSkill::Hurt(FighterObject& target) {
    if (m_nEffectPhases == 0 && IsCanBreak(target)) Break(&target, false, true);
}

bool EffectBreakSkill::IsCanBreak(const FighterObject& target) const {
    if (!row().m_bCanBreak || !target.GetCurSkill() || !isBreakable(*target.GetCurSkill())) return false;
    const float power = upProp(SkillItemData::BreakPower);
    if (row().m_nBreakMode == SkillItemData::ByChance) return rollChance(power);
    const int lead = target.m_Prop.m_nLevel - int(power);
    // A target of level 12 against a power of 10 leads by 2 and is interrupted with a chance of
    // 1/3; at level 10 or below it is certain.
    return row().m_nBreakMode == SkillItemData::ByLevel && (lead <= 0 || rollChance(1.0 / (lead + 1)));
}

bool EffectBreakSkill::Break(FighterObject* fighter, bool selfBreak, bool showNumber) {
    BaseSkillObject* skill = fighter->GetCurSkill();
    if (!skill || (!selfBreak && !isBreakable(*skill))) return false;
    if (selfBreak || fighter->m_bCanInjured) fighter->BreakCast();
    if (showNumber) fighter->ShowNumber(createBattleNum(eBattleNum_Interrupt, 0));
    return true;
}
