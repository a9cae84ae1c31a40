#pragma once

#include "logic/effects/IEffect.h"

// What is struck, strikes its neighbours: they take a part of the damage, and nobody can dodge it.
class EffectSplash : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;
    void SetDamage(float damage) { m_fDamage = damage; }

protected:
    void Hurt(FighterObject& struck) override;

private:
    Fighters SelectSplashTarget(const FighterObject& struck);
    int share() const;

    float m_fDamage = 0;
};
