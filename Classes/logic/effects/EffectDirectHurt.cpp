/*
 * Works out what a stroke does to a target and carries it out. Activate empties the skill's damage
 * list and lets the base run; Hurt handles one target through strike, which rolls the hit, takes
 * the damage from CalcDamage, lowers the hit points and then either settles the death or gives
 * energy. The rolls stay in m_bCrit and m_bArp until the next target overwrites them. The damage
 * list stays on the skill, where EffectDrinkBlood reads it.
 */
#include "logic/effects/EffectDirectHurt.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/effects/EffectFactory.h"
#include "logic/effects/EffectSplash.h"
#include "logic/fighters/BufferObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/frame/WholeNumber.h"
#include "logic/hud/BattleNumbers.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/SkillFactory.h"

namespace {

using Fighter = FighterObject;
using Prop = SkillItemData;

// Whoever can do something does it at most in 95 of a hundred cases, and now and then in spite of everything.
bool rollBetween(float bonus, float ability, float resistance, double least) {
    // Properties count in ten-thousandths: ability 3000, bonus 500 and resistance 1500 give 0.35 -
    // 0.15 = 0.2. Ability 12000 against 1000 would be 1.1 and is held to 0.95.
    const float chance = float(int(ability) + int(bonus)) / 10000 - float(int(resistance)) / 10000;
    return rollChance(std::clamp(double(chance), least, 0.95));
}

float lifeShare(const Fighter& fighter) {
    // Without the casts, whole-number division would give 0 for anybody wounded.
    return float(fighter.m_Prop.m_nHp) / float(fighter.m_Prop.m_nMaxHp);
}

}  // namespace

int EffectDirectHurt::GetEffectType() const {
    return eEffectType_DirectHurt;
}

bool EffectDirectHurt::Activate() {
    // Emptied even if the base then refuses, else EffectDrinkBlood could heal by the damage of an
    // earlier stroke.
    if (m_pSkill) m_pSkill->m_vecDamage.clear();
    if (!IEffect::Activate()) return false;
    // Hurt sets both the flag and the sum, so they mean something only after the base has run.
    if (!m_bHurtSomebody) breakOffSkill();
    m_pSource->m_pBufferManager->onAttact(row().m_nDamageType, m_nTotalDamage);
    return true;
}

bool EffectDirectHurt::IsHit(const Fighter& source, const Fighter& target) const {
    const BaseScene* battle = currentBattle();
    // The certain cases come first and need no roll. After them even the best dodge leaves one
    // chance in ten.
    if (!currentMode().hasDice || target.GetObjectType() == IObject::eObjectType_Building) return true;
    if (battle && battle->isSureOfHits(source)) return true;
    if (row().m_bMustHit || source.m_pBufferManager->mustHit()) return true;
    return rollBetween(upProp(Prop::HitBonus), source.GetCommonProp(Fighter::eProp_Hit),
                       target.GetCommonProp(Fighter::eProp_Dodge), 0.1);
}

bool EffectDirectHurt::IsArp(const Fighter& source, Fighter& target) {
    const bool must = row().m_bMustArp || source.m_pBufferManager->mustArp();
    if (!must && (!currentMode().hasDice ||
                  !rollBetween(upProp(Prop::ArpBonus), source.GetCommonProp(Fighter::eProp_Sunder),
                               target.GetCommonProp(Fighter::eProp_Parry), 0.01)))
        return false;
    detectOnce(Prop::PiercesArmour, &target);
    return true;
}

bool EffectDirectHurt::IsCrit(const Fighter& source, Fighter& target) {
    // A forced crit skips everything else, a marked target comes next, and only then do the dice
    // decide. Without dice the first two are the only ways to a crit.
    if (!row().m_bMustCrit && !source.m_pBufferManager->mustCrit()) {
        if (isMarked(source, target)) return true;
        if (!currentMode().hasDice ||
            !rollBetween(upProp(Prop::CritBonus), source.GetCommonProp(Fighter::eProp_Crit),
                         target.GetCommonProp(Fighter::eProp_Tenacity), 0.01))
            return false;
    }
    detectOnce(Prop::StrikesCritically, &target);
    return true;
}

// Always struck critically, and harder: because of a buffer of either, or because he has few hit points left.
bool EffectDirectHurt::isMarked(const Fighter& source, const Fighter& target) const {
    return target.m_pBufferManager->isHasBufferTemplateId(row().m_vecCritTargetBuffs) ||
           source.m_pBufferManager->isHasBufferTemplateId(row().m_vecCritSelfBuffs) ||
           lifeShare(target) < row().m_fLowLifeRatio;
}

float EffectDirectHurt::CalcDamage(const Fighter& source, Fighter& target) {
    m_bCrit = IsCrit(source, target);
    // One stroke is never both: after a crit IsArp isn't called, so neither its roll nor its
    // skills happen.
    m_bArp = !m_bCrit && IsArp(source, target);

    float attack = 0;
    int defence = 0;
    int penetration = 0;
    // Other damage types leave all three at 0, so HurtBefore alone makes the stroke.
    if (row().m_nDamageType == Prop::Physical || row().m_nDamageType == Prop::Magic) {
        const bool physical = row().m_nDamageType == Prop::Physical;
        attack = source.GetCommonProp(physical ? Fighter::eProp_Attack : Fighter::eProp_MagicAttack);
        defence = int(target.GetCommonProp(physical ? Fighter::eProp_Defend : Fighter::eProp_MagicDefend));
        penetration =
            int(source.GetCommonProp(physical ? Fighter::eProp_Penetrate : Fighter::eProp_MagicPenetrate));
    }
    if (m_bArp) defence /= 2;

    // At 60 of 100 hit points the source has lost 0.4, and a LostLifeBonus of 0.5 makes his attack
    // count 1.2 times. Attack 1000, HurtFactor 1.5, HurtBefore 100, defence 300 and penetration 50
    // then give 100 + 1800 - 250 = 1600 + 50 = 1650.
    const float lostLife = 1 - lifeShare(source);
    const float stroke = float(int(upProp(Prop::HurtBefore))) +
                         attack * (1 + lostLife * upProp(Prop::LostLifeBonus)) * upProp(Prop::HurtFactor) -
                         float(defence - penetration);
    const float extra = isMarked(source, target) ? upProp(Prop::CritTargetBonus) : 0;
    // The shares are added up before they multiply: 1650 with 0.3 more and 0.1 less becomes 1650 *
    // 1.2 = 1980. The fixed amounts aren't scaled by them, but a crit multiplies the whole and
    // adds CritValue afterwards.
    float damage = source.GetCommonProp(Fighter::eProp_ExtraDamage) +
                   std::max(1.0f, stroke) * (1 + source.GetCommonProp(Fighter::eProp_DamageIncreaseShare) +
                                             extra - target.GetCommonProp(Fighter::eProp_DamageReduceShare)) +
                   float(int(upProp(Prop::HurtAfter))) - target.GetCommonProp(Fighter::eProp_DamageReduction);
    if (m_bCrit)
        damage = damage * source.GetCommonProp(Fighter::eProp_CritTimes) +
                 source.GetCommonProp(Fighter::eProp_CritValue);
    return spread(damage);
}

void EffectDirectHurt::Hurt(Fighter& target) {
    // Set before the roll, so a dodged stroke also counts as having found somebody and Activate
    // doesn't break the skill off.
    m_bHurtSomebody = true;
    Result result;
    // For somebody who can't be injured a -1 goes into the damage list, and EffectDrinkBlood
    // passes over negative entries.
    if (target.m_bCanInjured)
        result = strike(target);
    else
        m_pSkill->m_vecDamage.push_back(-1);
    showSoon(target, [this, result](Fighter& struck) {
        if (result.number != -1) struck.ShowNumber(createBattleNum(result.number, result.value));
        showHit(struck, true);
    });
}

EffectDirectHurt::Result EffectDirectHurt::strike(Fighter& target) {
    Fighter& source = *m_pSource;
    if (!IsHit(source, target)) return {eBattleNum_Dodge};
    // A dodge sets nothing off here, while an immune target still does.
    DetectPassiveSkill(Prop::StrikesMarked, &target);
    const int type = row().m_nDamageType;
    if (target.m_pBufferManager->isDamageImmunity(type))
        return {type == Prop::Physical ? eBattleNum_ImmunePhysical : eBattleNum_ImmuneMagic};

    if (!ofPhase(row().m_vecSkillHurtRatio))
        engine::log("skillId = %d, SkillHurtRatio.size = %d, effectPahses = %d", row().m_nId,
                    int(row().m_vecSkillHurtRatio.size()), m_nEffectPhases);
    const float damage = CalcDamage(source, target) * hurtRatio();
    // The splash starts before the target himself is struck, and with the damage before any bounce
    // decay.
    if (row().m_bSplash) {
        auto* splash = engine::make<EffectSplash>();
        setUpChild(*splash, target);
        splash->SetDamage(damage);
        splash->Activate();
    }
    // EffectEjection counts its bounces into m_nDecayPhases. With a BounceDecay of 0.25 the third
    // leaves a quarter, so 200 becomes 50; at the fifth the factor is below 0 and the lower limit
    // applies 1.
    const float decay = 1 - float(m_nDecayPhases) * upProp(Prop::BounceDecay);
    const int applied = std::max(1, wholeNumber(double(wholeNumber(damage)) * decay));
    // Summed as double, so that the addition itself can't overflow an int.
    m_nTotalDamage = wholeNumber(double(m_nTotalDamage) + applied);

    // What his shields will let through; the blow itself uses them up.
    const int shown = target.m_pBufferManager->getCouldDamage(type, applied);
    m_pSkill->m_vecDamage.push_back(damage);
    target.BeAttacked(&source, applied, type);
    detectOnce(Prop::IsStruck, &target);
    objects().AddFighterDamage(source.GetObjectId(), applied);
    if (m_bCrit && target.GetScene()) target.GetScene()->ShakeScene();

    if (dieWithoutLife(target)) {
        onKilled(target);
    } else {
        EffectHitAniOrder(target);
        if (target.GetObjectType() != IObject::eObjectType_Building) target.HitChangeColor();
        const float gain = 1 + source.GetCommonProp(Fighter::eProp_EnergyGain);
        const float lost = damage / float(target.m_Prop.m_nMaxHp);
        // A survivor gains by the part of his hit points that the damage makes up: 250 of 1000
        // with a full energy of 100 is 25, times the gain.
        target.AddEnergy(wholeNumber(float(wholeNumber(float(target.m_Prop.m_nMaxEnergy) * lost)) * gain));
    }
    // An empty result shows no number, yet Hurt still shows the hit.
    if (shown == 0) return {};
    return {m_bCrit ? eBattleNum_Crit : m_bArp ? eBattleNum_BreakArmor : eBattleNum_Normal, -shown};
}

void EffectDirectHurt::onKilled(Fighter& target) {
    const float gain = 1 + m_pSource->GetCommonProp(Fighter::eProp_EnergyGain);
    // A kill is worth 10, or 15 with an EnergyGain of 0.5.
    m_pSource->AddEnergy(wholeNumber(gain * 10));
    detectOnce(Prop::Kills, &target);
    breakOffSkill();
}

// A hero doesn't go on striking at nobody.
void EffectDirectHurt::breakOffSkill() {
    Fighter& source = *m_pSource;
    if (source.GetObjectType() == IObject::eObjectType_Hero && !source.IsRolePlayer() &&
        !source.IsSkillCasting())
        source.BreakCastSoon(m_pSkill);
}

bool EffectDirectHurt::DetectPassiveSkill(int trigger, Fighter* target) {
    if (trigger == Prop::IsStruck) return DetectBeHurtPassiveSkill(target, m_pSource);
    if (trigger != Prop::StrikesMarked) return IEffect::DetectPassiveSkill(trigger, target);
    FighterSet& known = m_pSkill->m_setBuffTriggered;
    // Only success is remembered, and on the skill itself: a target who set nothing off is tried
    // again, one who did isn't asked twice.
    if (known.contains(target) || !DetectBuffPassiveSkill(target)) return false;
    known.insert(target);
    return true;
}

bool EffectDirectHurt::DetectBeHurtPassiveSkill(Fighter* struck, Fighter* attacker) const {
    return row().m_bPassive && struck->FireTriggers({Prop::IsStruck, nullptr, attacker});
}

bool EffectDirectHurt::DetectBuffPassiveSkill(Fighter* target) const {
    return m_pSource->FireTriggers({Prop::StrikesMarked, &m_SkillData, target});
}
