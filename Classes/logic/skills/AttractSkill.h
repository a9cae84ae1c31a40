#pragma once

#include <utility>

#include "logic/skills/BaseSkillObject.h"

// Pulls the enemies around the caster towards him and strikes all of them at the end of his animation. Who is
// too near or too heavy stays where he is, and is struck as well.
class AttractSkill : public BaseSkillObject {
public:
    bool Run() override;
    void Tick() override;

protected:
    void OnSkeletonCompleteCommandHandler(void* payload) override;

private:
    void takeHold(FighterObject* fighter, float distance);

    struct Pull {
        engine::Weak<FighterObject> fighter;
        engine::Vec2 step;  // a frame
    };
    int m_nAttractFrames = 0;
    std::vector<Pull> m_vecPull;
    std::vector<engine::Weak<FighterObject>> m_vecHold;
    int m_nTickCount = 0;
};
