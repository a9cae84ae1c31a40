#pragma once

#include "logic/effects/IEffect.h"

// Interrupts what others cast.
class EffectBreakSkill : public IEffect {
public:
    int GetEffectType() const override;

    // Interrupts what the fighter casts. Others only interrupt what can be interrupted, and nobody who can't
    // be injured; he himself (selfBreak) stops everything. False when nothing of that kind was under way.
    static bool Break(FighterObject* fighter, bool selfBreak, bool showNumber);

protected:
    void Hurt(FighterObject& target) override;

private:
    bool IsCanBreak(const FighterObject& target) const;  // rolls
};
