#pragma once

#include "logic/effects/IEffect.h"

// Heals who acts by a part of the damage that his skill has just done.
class EffectDrinkBlood : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;

    // Heals by one at least. `sourceId` is who heals him, -1 nobody.
    static void DrinkBlood(FighterObject* fighter, int amount, int64_t sourceId);
};
