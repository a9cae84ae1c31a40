#pragma once

#include "logic/effects/IEffect.h"

// Heals, and sometimes more than usual.
class EffectCure : public IEffect {
public:
    int GetEffectType() const override;
    float CalcCure(const FighterObject& healer, const FighterObject& target);  // rolls IsCrit

protected:
    void Hurt(FighterObject& target) override;

private:
    bool IsCrit(const FighterObject& healer, const FighterObject& target) const;

    bool m_bCrit = false;  // the last roll
};
