#pragma once

#include "logic/effects/IEffect.h"

// Gives energy to who acts and to his target, or takes it away.
class EffectEnergyAttack : public IEffect {
public:
    int GetEffectType() const override;

protected:
    void Hurt(FighterObject& target) override;
};
