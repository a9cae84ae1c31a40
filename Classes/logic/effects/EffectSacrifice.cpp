/*
 * Makes the source pay a share of its own maximum hit points, then takes a multiple of that share
 * from the target and shows the hit on it. Hurt runs once for each target, so the source pays for
 * each of them; when the target is the source itself, paying is all that happens.
 */
#include "logic/effects/EffectSacrifice.h"

#include "logic/effects/EffectFactory.h"
#include "logic/frame/WholeNumber.h"
#include "ui/AnimationEx.h"
#include "ui/Sounds.h"

int EffectSacrifice::GetEffectType() const {
    return eEffectType_Sacrifice;
}

void EffectSacrifice::Hurt(FighterObject& target) {
    const FighterObject::FighterProp& own = m_pSource->m_Prop;
    const int64_t sourceId = m_pSource->GetObjectId();
    const float spent = float(own.m_nMaxHp) * upProp(SkillItemData::SacrificeShare);
    int cost = wholeNumber(spent * hurtRatio());
    // With 30 hit points left and a cost of 50 he pays 29; with 1 left he pays nothing.
    if (row().m_nSacrificeMode == SkillItemData::KeepsOneHitPoint && own.m_nHp <= cost)
        cost = int(own.m_nHp - 1);
    if (cost > 0) m_pSource->AddBlood(-cost, sourceId);
    if (&target == m_pSource) return;

    // Reckoned from the full share, not from the reduced cost: 1000 maximum hit points, a share of
    // 0.25, a factor of 2 and a ratio of 1 take 500.
    target.AddBlood(-wholeNumber(spent * upProp(SkillItemData::SacrificeFactor) * hurtRatio()), sourceId);
    EffectHitAniOrder(target);
    const int* effectId = ofPhase(row().m_vecHitEffectId);
    engine::Action* play = nullptr;
    engine::Node* effect = effectId && *effectId != -1 ? CreateEffectBody(*effectId, false, &play) : nullptr;
    if (effect) {
        effect->setScale(effect->getScale() * target.getScale());
        target.AddEffect(effect, hitBone(), 1, true);
        if (play) effect->runAction(play);
        AddEffectNode(effect);
    }
    playSound(row().m_nHitSoundId, SoundSystem::kBattle);
}
