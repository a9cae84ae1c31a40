#pragma once

#include "logic/skills/BaseSkillObject.h"

// What the attacks have in common: the caster plays an animation, and at its events he strikes. Some mark the
// places of their targets first and strike there, wherever the targets are by then.
class StrokeSkill : public BaseSkillObject {
protected:
    void OnSkeletonCompleteCommandHandler(void* payload) override;
    void OnSkeletonEventCommandHandler(void* payload) override;
    virtual void OnStroke() = 0;  // m_nAttackIndex says which one

    void rewardCaster();              // with the first stroke
    engine::Vec2 alertPoint() const;  // the marked place of this stroke

    int m_nAttackIndex = -1;  // of the last stroke

private:
    void markTarget();

    int m_nAlertIndex = -1;  // of the last mark
};
