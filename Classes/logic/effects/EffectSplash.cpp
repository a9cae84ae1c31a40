/*
 * Takes each fighter that the skill struck as the centre of a shape, looks for others within it
 * and takes a part of the damage from them. SetDamage has to come before Activate, since share
 * works from that value. A fighter near two struck ones can be hit from both, and one struck
 * fighter can be the neighbour of another.
 */
#include "logic/effects/EffectSplash.h"

#include <algorithm>

#include "logic/effects/EffectFactory.h"
#include "logic/effects/EffectKnockBack.h"
#include "logic/frame/ObjectManager.h"
#include "logic/frame/WholeNumber.h"
#include "logic/skills/SkillManager.h"

int EffectSplash::GetEffectType() const {
    return eEffectType_Splash;
}

bool EffectSplash::Activate() {
    const bool found = chooseTargets();
    // The dead are not left out as in IEffect::Activate, so one killed by the blow still passes it
    // on.
    for (FighterObject* struck : targets())
        Hurt(*struck);
    finish();
    return found;
}

IEffect::Fighters EffectSplash::SelectSplashTarget(const FighterObject& struck) {
    // isInShape measures from this position, so it has to be moved to each struck fighter before
    // the search.
    m_vEffectPos = struck.getPosition();
    Fighters result;
    for (FighterObject* one : objects().GetFighterObjectList()) {
        if (one == &struck || one == m_pSource || !canBeReached(*one)) continue;
        if (isInShape(*one, row().m_nSplashShape, row().m_fSplashWidth, row().m_fSplashLength,
                      struck.m_Prop.m_nBodyWidth / 2))
            result.push_back(one);
    }
    return SkillManager::SelectTargetCamp(result, m_pSkill->GetSideInMind(),
                                          row().m_stTargetSelect.m_nCampRelation);
}

// Small damage is passed on whole.
int EffectSplash::share() const {
    const int part = wholeNumber(m_fDamage * row().m_fSplashRatio);
    if (part <= 0) return 1;
    // At a ratio of 0.25, damage of 100 passes on 25, damage of 20 passes on the minimum of 10,
    // and damage of 8 passes on 8.
    return m_fDamage < 10 ? int(m_fDamage) : std::max(10, part);
}

void EffectSplash::Hurt(FighterObject& struck) {
    for (FighterObject* victim : SelectSplashTarget(struck)) {
        if (victim->GetObjectType() != IObject::eObjectType_Building) victim->HitChangeColor();
        if (m_pSkill->m_bSplashKnock) {
            auto* knock = engine::make<EffectKnockBack>();
            setUpChild(*knock, *victim);
            // The victim is already chosen and the main knock has had its roll, so the child
            // neither selects nor rolls again.
            knock->SetFollowState(true);
            knock->Activate();
        } else {
            EffectHitAniOrder(*victim);
        }
        showSoon(*victim, [this](FighterObject& splashed) { showHit(splashed, true); });
        victim->AddBlood(-share(), m_pSource->GetObjectId());
    }
}
