#pragma once

#include "logic/effects/IEffect.h"

// Takes blessings or curses off.
class EffectClearBuff : public IEffect {
public:
    int GetEffectType() const override;

protected:
    void Hurt(FighterObject& target) override;
};
