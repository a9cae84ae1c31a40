#pragma once

#include "logic/effects/IEffect.h"

// Jumps from fighter to fighter, never twice to the same one, and does at each of them what else the skill
// does, every time a little weaker.
class EffectEjection : public IEffect {
public:
    int GetEffectType() const override;
    bool Activate() override;
    void Tick() override;
    void Destory() override;

protected:
    void Hurt(FighterObject& target) override;

private:
    void fly();
    void jump();
    FighterObject* FindEjectionTarget() const;
    void CreateEjectionEffect();
    void stop();

    bool m_bRunning = false;
    int64_t m_nFrameCount = 0;                   // since the last stroke
    engine::Weak<FighterObject> m_pFromFighter;  // the ends of the present jump
    engine::Weak<FighterObject> m_pToFighter;
    engine::Ref<engine::Node> m_pFlyNode;
    FighterSet m_setStruck;
    int m_nBounceCount = 0;
};
