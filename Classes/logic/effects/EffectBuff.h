#pragma once

#include "logic/effects/IEffect.h"

// Puts buffers on fighters, each buffer of the skill on targets of its own. Only the first stroke does so.
class EffectBuff : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;

    // Puts the first buffer of a skill on the target. -1: at the level that the skill's row names.
    static void AddBuff(FighterObject* source, FighterObject* target, int skillId, int level = -1);

private:
    static void give(FighterObject& source, FighterObject& target, const SkillItemData& row, int level,
                     int entry);
};
