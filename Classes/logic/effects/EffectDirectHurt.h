#pragma once

#include "logic/effects/IEffect.h"

// The damage of every ordinary stroke. For each target it rolls whether it hits, strikes critically or
// pierces armour; then it works out the damage from both fighters' properties, shows the number, gives
// energy, kills, and sets off the skills that wait for such a moment.
class EffectDirectHurt : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;

    bool IsHit(const FighterObject& source, const FighterObject& target) const;
    bool IsCrit(const FighterObject& source, FighterObject& target);  // this and the next one set off skills
    bool IsArp(const FighterObject& source, FighterObject& target);
    float CalcDamage(const FighterObject& source, FighterObject& target);  // rolls the two above

protected:
    void Hurt(FighterObject& target) override;
    bool DetectPassiveSkill(int trigger, FighterObject* target) override;

private:
    // What the stroke came to.
    struct Result {
        int number = -1;  // eBattleNum, -1 none
        int value = 0;
    };
    Result strike(FighterObject& target);
    void onKilled(FighterObject& target);
    void breakOffSkill();
    bool isMarked(const FighterObject& source, const FighterObject& target) const;
    // Skills with which the struck one strikes back, and the one that waits for a certain buffer.
    bool DetectBeHurtPassiveSkill(FighterObject* struck, FighterObject* attacker) const;
    bool DetectBuffPassiveSkill(FighterObject* target) const;

    bool m_bCrit = false;  // the last roll
    bool m_bArp = false;
    bool m_bHurtSomebody = false;
    int m_nTotalDamage = 0;
};
