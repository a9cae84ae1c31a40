#pragma once

#include "logic/effects/IEffect.h"

// Pushes targets back, throws them up or away, or lets them float for a moment. Which of these happens, if
// any, is rolled for each target; monsters may resist some.
class EffectKnockBack : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;
    void Tick() override;
    // It strikes the target that it was given, and every roll succeeds.
    void SetFollowState(bool follow) { m_bFollowState = follow; }

protected:
    void Hurt(FighterObject& target) override;

private:
    enum eKind { eKind_Back = 0, eKind_Fly = 1, eKind_Up = 2, eKind_Float = 3 };  // as fighters resist them
    bool tryKind(eKind kind, double draw, FighterObject& target);
    void KnockBack(FighterObject& target);
    void KnockJump(FighterObject& target);
    void KnockFly(FighterObject& target);
    void SequentialFloat(FighterObject& target);
    void takeOff(FighterObject& target, const std::string& animation, bool loop, engine::Action* flight);
    void onLanded(const FighterObject* target);
    float distance() const;

    bool m_bFollowState = false;
    std::vector<engine::Weak<FighterObject>> m_vecInAir;
};
