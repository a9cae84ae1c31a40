#pragma once

#include "logic/effects/IEffect.h"

// Spends hit points of who acts, to take some from others.
class EffectSacrifice : public IEffect {
public:
    int GetEffectType() const override;

protected:
    void Hurt(FighterObject& target) override;
};
