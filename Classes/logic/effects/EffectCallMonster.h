#pragma once

#include "logic/effects/IEffect.h"

// Calls others into the battle: monsters, or copies of the player's own heroes.
class EffectCallMonster : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;

    // Lets somebody appear and fight. The id is a monster's, or a place in the player's first formation, from
    // 1 and by the heroes' ids; 0 any. He dies by himself after `existTime` seconds unless that is less than
    // 0. Faces other than 1 and 2 leave him as he looks. Null and a log line when there is nobody to call.
    static FighterObject* CallMonster(int id, int camp, engine::Vec2 position, float existTime, int mode,
                                      float lifeScale, int face);

private:
    engine::Vec2 positionOf(size_t index) const;
};
