#pragma once

#include "logic/skills/BaseSkillObject.h"

// Works at once, without any action of the caster: what triggers and buffers set off.
class DirectEffectSkill : public BaseSkillObject {
public:
    bool Init(const SkillData& skill) override;
    bool Run() override;
    bool NeedsCaster() const override { return false; }

protected:
    void OnSkeletonStartCommandHandler(void*) override {}
    void OnSkeletonEndCommandHandler(void*) override {}
    void OnSkeletonCompleteCommandHandler(void*) override {}
    void OnSkeletonEventCommandHandler(void*) override {}
    void OnSkillFinish() override { SetIsValid(false); }  // at once: what it shows plays to its end

private:
    void showExtraEffect();
};
