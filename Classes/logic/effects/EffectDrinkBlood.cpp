/*
 * Turns each entry of the skill's damage list into a separate healing of the source.
 * EffectDirectHurt fills that list, so this effect must run after it; an empty list ends it at
 * once.
 */
#include "logic/effects/EffectDrinkBlood.h"

#include <algorithm>

#include "logic/effects/EffectFactory.h"
#include "logic/frame/WholeNumber.h"
#include "logic/skills/SkillManager.h"

int EffectDrinkBlood::GetEffectType() const {
    return eEffectType_DrinkBlood;
}

bool EffectDrinkBlood::Activate() {
    if (!fetchSkillData() || m_pSkill->m_vecDamage.empty()) {
        finish();
        return false;
    }
    // A copy keeps the loop valid even if the skill's list changes while he is healed.
    const std::vector<float> damages = m_pSkill->m_vecDamage;
    for (float damage : damages) {
        if (damage < 0) continue;  // somebody who can't be injured
        // A share of 0.25 turns 120 damage into 30.
        DrinkBlood(m_pSource, wholeNumber(upProp(SkillItemData::DrinkShare) * damage),
                   m_pSource->GetObjectId());
        if (row().m_nDrinkEffectId == -1) continue;
        if (engine::Node* effect = CreateEffectFromCache(row().m_nDrinkEffectId))
            m_pSource->AddEffect(effect, "st-1", 1, true);
    }
    finish();
    return true;
}

void EffectDrinkBlood::DrinkBlood(FighterObject* fighter, int amount, int64_t sourceId) {
    // An amount of 0 still heals one.
    if (amount < 0 || fighter->IsDead()) return;
    fighter->AddBlood(std::max(1, amount), sourceId);
}
