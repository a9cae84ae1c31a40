/*
 * Turns an effect type into a new effect object through one switch. The object comes back bare: it
 * has no source, skill, target or phase, and the caller has to set these before activating it.
 */
#include "logic/effects/EffectFactory.h"

#include "logic/effects/EffectBreakSkill.h"
#include "logic/effects/EffectBuff.h"
#include "logic/effects/EffectCallMonster.h"
#include "logic/effects/EffectClearBuff.h"
#include "logic/effects/EffectCure.h"
#include "logic/effects/EffectDirectHurt.h"
#include "logic/effects/EffectDrinkBlood.h"
#include "logic/effects/EffectEjection.h"
#include "logic/effects/EffectEnergyAttack.h"
#include "logic/effects/EffectHpPercentHurt.h"
#include "logic/effects/EffectKnockBack.h"
#include "logic/effects/EffectSacrifice.h"
#include "logic/effects/EffectShake.h"

// EffectSplash has a type of its own but no case here, so asking for that type gives null. It also
// needs SetDamage before Activate, as its damage is 0 until then.
IEffect* EffectFactory::CreateEffect(int type) {
    switch (type) {
        case eEffectType_DirectHurt:
            return engine::make<EffectDirectHurt>();
        case eEffectType_EnergyAttack:
            return engine::make<EffectEnergyAttack>();
        case eEffectType_Cure:
            return engine::make<EffectCure>();
        case eEffectType_Buff:
            return engine::make<EffectBuff>();
        case eEffectType_DrinkBlood:
            return engine::make<EffectDrinkBlood>();
        case eEffectType_Ejection:
            return engine::make<EffectEjection>();
        case eEffectType_Sacrifice:
            return engine::make<EffectSacrifice>();
        case eEffectType_HpPercentHurt:
            return engine::make<EffectHpPercentHurt>();
        case eEffectType_CallMonster:
            return engine::make<EffectCallMonster>();
        case eEffectType_ClearBuff:
            return engine::make<EffectClearBuff>();
        case eEffectType_BreakSkill:
            return engine::make<EffectBreakSkill>();
        case eEffectType_KnockBack:
            return engine::make<EffectKnockBack>();
        case eEffectType_Shake:
            return engine::make<EffectShake>();
    }
    // Reached by each type without a case above, so the caller has to test the result before using
    // it.
    return nullptr;
}
