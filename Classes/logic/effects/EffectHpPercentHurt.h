#pragma once

#include "logic/effects/IEffect.h"

// Takes a share of the target's maximum hit points, whatever he is.
class EffectHpPercentHurt : public IEffect {
public:
    int GetEffectType() const override;

protected:
    void Hurt(FighterObject& target) override;
};
