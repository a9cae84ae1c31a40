#pragma once

#include <string>

#include "engine/DrawNodes.h"
#include "logic/fighters/FighterSet.h"
#include "logic/frame/IObject.h"

class FighterObject;
struct SkillItemData;

// Hears what becomes of a bullet.
class BulletDelegate {
public:
    virtual void hitTarget(IObject* bullet) = 0;                     // it has arrived
    virtual void crossTarget(IObject* bullet, IObject* target) = 0;  // it has touched somebody on its way

protected:
    ~BulletDelegate() = default;
};

// What a skill shoots. It flies to a fighter or to a point, straight, in a curve or down from the sky, and
// may touch everybody on its way. Its skill makes it, adds it to the scene, lets it shoot() and ticks it
// until it has arrived; the registry doesn't know it.
class BulletObject : public IObject {
public:
    enum eTrackMode { eTrackMode_Point = 0, eTrackMode_Target = 1 };  // the second one follows its target

    static BulletObject* create(BulletDelegate* skill, int trackMode, FighterObject* caster,
                                FighterObject* target, engine::Vec2 point, int shootIndex,
                                const SkillItemData* row) {
        return engine::make<BulletObject>(skill, trackMode, caster, target, point, shootIndex, row);
    }
    bool init(BulletDelegate* skill, int trackMode, FighterObject* caster, FighterObject* target,
              engine::Vec2 point, int shootIndex, const SkillItemData* row);
    bool Init() override { return true; }

    void shoot();  // its first frame
    void Tick() override;
    void Destroy() override;

    FighterObject* getHitTarget() const { return m_pHitTarget; }  // null when there was none, or he is dead
    engine::Vec2 getHitPoint() const { return m_ptTarget; }
    int getShootIndex() const { return m_nShootIndex; }  // which stroke of the skill

private:
    engine::Vec2 findStart(const FighterObject& caster) const;
    void calcSteps(engine::Vec2 start);
    void showTrackEffect();
    engine::Vec2 aimAt(const FighterObject& target) const;
    void calcFlyPoint();
    void flyToPoint();
    bool fly(engine::Vec2 target, bool byHeight);  // a step; true: there
    void updateRotation(engine::Vec2 next);
    void hitCrossOnFly(engine::Vec2 from, engine::Vec2 to);
    engine::Rect sweptArea(engine::Vec2 from, engine::Vec2 to) const;  // in the scene's world
    void showSweptArea(engine::Vec2 from, engine::Vec2 to);
    void flyEnd();

    int m_nTrackMode = -1;
    bool m_bRising = false;  // in a curve: on its way to the top
    BulletDelegate* m_pSkill = nullptr;
    int m_nCasterCamp = 0;
    engine::Weak<FighterObject> m_pHitTarget;
    engine::Vec2 m_ptTarget;
    engine::Vec2 m_ptTop;
    float m_fGravity = 0;  // points a frame, as the steps
    float m_fStepX = 0;
    float m_fStepY = 0;
    const SkillItemData* m_pRow = nullptr;
    FighterSet m_HitList;
    int m_nSoundId = -1;
    int m_nShootIndex = 0;
    engine::Ref<engine::ColorLayer> m_pDebugRect;
};
