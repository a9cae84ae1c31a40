#pragma once

#include "logic/effects/IEffect.h"

// Shakes the screen at some of the skill's strokes.
class EffectShake : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;
};
