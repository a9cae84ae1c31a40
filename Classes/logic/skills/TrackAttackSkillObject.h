#pragma once

#include "logic/fighters/BulletObject.h"
#include "logic/skills/StrokeSkill.h"

// An attack that shoots: every stroke sends a bullet to each target, and only when it arrives it does its
// work. The caster is free as soon as his animation is over; the cast waits for its last bullet.
class TrackAttackSkillObject : public StrokeSkill, public BulletDelegate {
public:
    bool Run() override;
    void Tick() override;
    void Destroy() override;

    void hitTarget(IObject* bullet) override;
    void crossTarget(IObject* bullet, IObject* target) override;

protected:
    void OnStroke() override;
    void OnSkillFinish() override;

private:
    void shoot(int trackMode, FighterObject* target, engine::Vec2 point);
    bool isFlying(const IObject* bullet) const;
    void showHit(const BulletObject& bullet);

    std::vector<engine::Ref<BulletObject>> m_vecBullet;  // in flight
};
