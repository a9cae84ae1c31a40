/*
 * Adds energy to the source and to the target for each fighter hurt; both amounts are cut to whole
 * numbers before and after the stroke's ratio is applied.
 */
#include "logic/effects/EffectEnergyAttack.h"

#include "logic/effects/EffectFactory.h"

int EffectEnergyAttack::GetEffectType() const {
    return eEffectType_EnergyAttack;
}

void EffectEnergyAttack::Hurt(FighterObject& target) {
    const auto share = [this](int kind) { return int(float(int(upProp(kind))) * hurtRatio()); };
    m_pSource->AddEnergy(share(SkillItemData::SourceEnergy));
    target.AddEnergy(share(SkillItemData::TargetEnergy));
}
