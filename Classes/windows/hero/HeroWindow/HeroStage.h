#pragma once

#include "engine/Skeleton.h"
#include "windows/hero/HeroWindow/HeroPage.h"

struct AvatarData;
struct SkillItemData;

// Where the selected hero stands in the hero window. He breathes, stretches now and then, and shows what he
// can do: one thing after the other at a touch, and each skill that is touched in the list.
class HeroStage : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override;

    void show();  // the selected hero, unless he stands there already
    void tick(bool isBusy);
    void perform(const SkillItemData& skill);
    void rest();  // what he is doing ends, its sound included

    // The lead as he will be after the next awakening, for a while or from now on.
    void previewNextLook();
    void endPreview();  // nothing without one
    bool isPreview() const { return m_hidden.figure; }
    void takeNextLook();
    void flash(int frontEffect, int backEffect);

protected:
    void onLoad() override;

private:
    struct Actor {
        engine::Weak<engine::Skeleton> figure;
        const AvatarData* avatar = nullptr;
    };
    Actor add(bool nextLook);
    void showNextMove();
    bool play(int animation);
    void showEffects(const SkillItemData& skill);

    int64_t m_heroId = 0;  // who stands there
    Actor m_actor;
    Actor m_hidden;  // behind a preview
    bool m_isActing = false;
    int m_idleFrames = 0;
    int m_nextMove = 0;
};
