#pragma once

#include "logic/skills/BaseSkillObject.h"

// The caster runs ahead and strikes everybody he passes, each of them once. Buildings stop him.
class RushSkill : public BaseSkillObject {
public:
    bool Run() override;
    void Tick() override;

protected:
    void OnSkeletonEndCommandHandler(void* payload) override;
    void OnSkeletonCompleteCommandHandler(void*) override {}     // the animation goes on until he has arrived
    void OnSkeletonEventCommandHandler(void* payload) override;  // he starts

private:
    void move();
    // How far he gets in this frame.
    float freeStep(float step, bool toTheRight) const;
    void strikePassed();

    FighterSet m_setHitFighter;
    int m_nRushFrames = 0;
    int m_nLastX = 0;
    bool m_bRushing = false;
    int m_nTickCount = 0;
};
