/*
 * Moves a shot from its caster to its goal. init settles goal, start and step per frame, in that
 * order, since each needs the one before. shoot and every later Tick then make one step through
 * flyToPoint and fly, and flyEnd reports the arrival to the skill and takes the bullet away. The
 * goal is kept as a point of its own, so the flight goes on to the last known place when the
 * target dies. Rows with a touching rectangle also report enemies along each step.
 */
#include "logic/fighters/BulletObject.h"

#include <algorithm>
#include <cmath>

#include "engine/Actions.h"
#include "engine/Log.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SoundSystem.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"

namespace {

constexpr float kFallHeight = 640;
// Measured from the start of the flight, not from its goal.
constexpr float kTopHeight = 300;

// Equal values would step down, and a short way would be overshot. fly therefore calls it only
// when more than one step is left.
float towards(float from, float to, float step) {
    return to > from ? from + step : from - step;
}

engine::Vec2 bonePlace(const FighterObject& fighter, const std::string& bone) {
    return fighter.getPosition() + fighter.FindBonesPosition(bone);
}

}  // namespace

bool BulletObject::init(BulletDelegate* skill, int trackMode, FighterObject* caster, FighterObject* target,
                        engine::Vec2 point, int shootIndex, const SkillItemData* row) {
    m_pSkill = skill;
    m_nTrackMode = trackMode;
    m_nCasterCamp = caster->GetFighterCamp();
    m_pHitTarget = target;
    m_nShootIndex = shootIndex;
    m_pRow = row;
    m_ptTarget = point;
    // aimAt reads the row and the shoot index, so both are set before. Without a target the given
    // point stays the goal, even in target mode.
    if (trackMode == eTrackMode_Target && target) m_ptTarget = aimAt(*target);

    const engine::Vec2 start = findStart(*caster);
    setPosition(start);
    // From (100, 50) to (900, 50) the top lies at (500, 350).
    m_ptTop = {(start.x + m_ptTarget.x) / 2, start.y + kTopHeight};
    calcSteps(start);
    showTrackEffect();
    const std::string sound = soundFile(row->m_nTrackSound);
    // The id is kept because Destroy has to stop the sound. It stays -1 when there is no file.
    if (!sound.empty()) m_nSoundId = SoundSystem::m_pMySelf->PlayEffect(SoundSystem::kBattle, sound, true);
    return true;
}

engine::Vec2 BulletObject::findStart(const FighterObject& caster) const {
    // The start has the same x as the goal, so the way down is vertical.
    if (m_pRow->m_nTrackType == SkillItemData::FromAbove) return m_ptTarget + engine::Vec2(0, kFallHeight);
    const auto& bones = m_pRow->m_vecCasterBone;
    // A negative index becomes a huge size_t and ends here too.
    if (size_t(m_nShootIndex) >= bones.size()) {
        engine::log("not have shoot point, skill id=%d, shootpoint size=%d, shoot step=%d", m_pRow->m_nId,
                    int(bones.size()), m_nShootIndex + 1);
        return caster.getPosition();
    }
    const std::string& bone = bones[size_t(m_nShootIndex)];
    if (caster.FindBones(bone)) return bonePlace(caster, bone);
    engine::log("not fond bone, skill id=%d, shoot index=%d, bone name=%s", m_pRow->m_nId, m_nShootIndex,
                bone.c_str());
    return caster.getPosition();
}

void BulletObject::calcSteps(engine::Vec2 start) {
    // The row's speed is divided by the frame rate because a step is made once a frame: 600 at 30
    // frames gives 20 points.
    const float speed = m_pRow->m_fTrackSpeed / battleFrameRate();
    // A way without length gives 0 instead of a division by zero. Steps have no sign; towards()
    // finds the direction.
    const auto share = [speed](float part, float whole) { return whole > 0 ? part / whole * speed : 0; };
    if (m_pRow->m_nTrackType == SkillItemData::Straight) {
        // Both coordinates arrive together.
        const float frames = speed > 0 ? std::fabs(start.x - m_ptTarget.x) / speed : 0;
        // x gets the whole speed and y whatever fits into the same number of frames. With a speed
        // of 20, 400 points across and 100 up take 20 frames, so y moves 5 a frame.
        m_fStepX = speed;
        m_fStepY = frames > 0 ? std::fabs(start.y - m_ptTarget.y) / frames : 0;
    }
    if (m_pRow->m_nTrackType == SkillItemData::InACurve) {
        const engine::Vec2 way = m_ptTop - start;
        // The way to the top is 300 high. If it is 400 across, it is 500 long, and a speed of 20
        // splits into 16 and 12. The top is 25 frames away, so gravity is 12 * 16 / 400 = 0.48,
        // which uses up the 12 in 25 frames.
        m_bRising = true;
        m_fStepX = share(std::fabs(way.x), way.length());
        m_fStepY = share(std::fabs(way.y), way.length());
        // At the top it no longer rises.
        m_fGravity = way.x != 0 ? m_fStepY * m_fStepX / std::fabs(way.x) : 0;
    }
    if (m_pRow->m_nTrackType == SkillItemData::FromAbove) {
        const engine::Vec2 way = m_ptTarget - start;
        m_fStepX = share(std::fabs(way.x), way.length());
        m_fStepY = share(std::fabs(way.y), way.length());
    }
}

void BulletObject::showTrackEffect() {
    const auto& effects = m_pRow->m_vecTrackEffect;
    if (size_t(m_nShootIndex) >= effects.size()) {
        engine::log("skill step is more than track effect step,skill id %d", m_pRow->m_nId);
        return;
    }
    // An entry of zero or less means that this stroke flies without an effect.
    if (effects[size_t(m_nShootIndex)] <= 0) return;
    engine::Action* play = nullptr;
    engine::Node* body = CreateEffectBody(effects[size_t(m_nShootIndex)], false, &play);
    if (!body) return;
    addChild(body);
    playOnAndOn(body, play);
}

void BulletObject::shoot() {
    // A way without length: whoever already stands within the rectangle at the start is touched
    // before the first step.
    if (m_pRow->m_bTrackRectHit) hitCrossOnFly(getPosition(), getPosition());
    Tick();
}

void BulletObject::Tick() {
    // From here on getHitTarget() gives null and the goal is no longer moved.
    if (m_pHitTarget && m_pHitTarget->IsDead()) m_pHitTarget = nullptr;
    flyToPoint();
}

engine::Vec2 BulletObject::aimAt(const FighterObject& target) const {
    const auto& bones = m_pRow->m_vecTargetBone;
    return size_t(m_nShootIndex) < bones.size() ? bonePlace(target, bones[size_t(m_nShootIndex)])
                                                : target.getPosition();
}

void BulletObject::calcFlyPoint() {
    // The other two kinds keep the goal from init, because their top or their start was derived
    // from it.
    const bool follows = m_pRow->m_nTrackType == SkillItemData::Straight && m_nTrackMode == eTrackMode_Target;
    if (follows && m_pHitTarget) m_ptTarget = aimAt(*m_pHitTarget);
}

void BulletObject::flyToPoint() {
    calcFlyPoint();
    switch (m_pRow->m_nTrackType) {
        case SkillItemData::Straight:
            if (fly(m_ptTarget, false)) flyEnd();
            return;
        case SkillItemData::FromAbove:
            if (fly(m_ptTarget, true)) flyEnd();
            return;
        case SkillItemData::InACurve: {
            // The first half ends at the top and the second at the goal; only the second one ends
            // the flight.
            const bool isThere = fly(m_bRising ? m_ptTop : m_ptTarget, false);
            // The step just made used the old value. It must not fall below zero, since towards()
            // would then move away from the goal.
            m_fStepY = std::max(0.0f, m_fStepY + (m_bRising ? -m_fGravity : m_fGravity));
            if (!isThere) return;
            if (!m_bRising) return flyEnd();
            m_bRising = false;
        }
    }
}

// An axis rests as soon as one step or less is left, so the bullet stops near the goal, not
// exactly on it. With steps of 20 from 0 to 50 it goes to 20, then 40, and the third call stays at
// 40 and says it is there.
bool BulletObject::fly(engine::Vec2 target, bool byHeight) {
    const engine::Vec2 from = getPosition();
    const bool farX = std::fabs(from.x - target.x) > m_fStepX;
    const bool farY = std::fabs(from.y - target.y) > m_fStepY;
    const engine::Vec2 to(farX ? towards(from.x, target.x, m_fStepX) : from.x,
                          farY ? towards(from.y, target.y, m_fStepY) : from.y);
    // Must come before setPosition, as it takes the direction from the present position to the
    // next.
    updateRotation(to);
    setPosition(to);
    if (m_pRow->m_bTrackRectHit) hitCrossOnFly(from, to);
    // A falling bullet has no way to go in x, so x would count as reached at once; its height
    // decides.
    return byHeight ? !farY : !farX;
}

void BulletObject::updateRotation(engine::Vec2 next) {
    const engine::Vec2 way = next - getPosition();
    // When x rests, the last angle is kept. The factor turns radians into degrees.
    if (way.x != 0)
        setRotation(-way.angle() * 57.29578f);
    else if (m_pRow->m_nTrackType == SkillItemData::FromAbove)
        setRotation(90);
}

void BulletObject::hitCrossOnFly(engine::Vec2 from, engine::Vec2 to) {
    showSweptArea(from, to);
    std::vector<FighterObject*> enemies;
    objects().GetAliveObjectList(enemies, m_nCasterCamp == FighterObject::eFighterCamp_Own
                                              ? FighterObject::eFighterCamp_Enemy
                                              : FighterObject::eFighterCamp_Own);
    // The calls to the skill below may remove fighters, so these references keep the plain
    // pointers valid until the loop ends.
    const std::vector<engine::Ref<FighterObject>> kept(enemies.begin(), enemies.end());
    const engine::Rect area = sweptArea(from, to);
    for (FighterObject* enemy : enemies) {
        if (m_HitList.contains(enemy) || !area.intersects(enemy->getCollisionArea())) continue;
        // A bullet may lie over the same enemy for many frames; the list makes it report him once.
        m_HitList.insert(enemy);
        m_pSkill->crossTarget(this, enemy);
    }
}

// Spans the rectangle at both ends of the step, so a fast bullet can't jump over anybody. From
// (100, 50) to (120, 50) with a rectangle of 30 by 10 it starts at (85, 45) and is 50 by 10. On a
// slant it covers the whole box around the way.
engine::Rect BulletObject::sweptArea(engine::Vec2 from, engine::Vec2 to) const {
    if (const BaseScene* scene = currentBattle()) {
        from = scene->getNodeWorldPosition(from);
        to = scene->getNodeWorldPosition(to);
    }
    const float width = float(m_pRow->m_nTrackRectWidth);
    const float height = float(m_pRow->m_nTrackRectHeight);
    return {std::min(from.x, to.x) - width / 2, std::min(from.y, to.y) - height / 2,
            std::fabs(from.x - to.x) + width, std::fabs(from.y - to.y) + height};
}

// For those who make skills: a switch of the player's state shows what a bullet touches.
void BulletObject::showSweptArea(engine::Vec2 from, engine::Vec2 to) {
    BaseScene* scene = currentBattle();
    if (!scene || !localPlayer().getCollisionAreaViable()) return;
    if (m_pDebugRect) m_pDebugRect->removeFromParent();
    const engine::Rect area = sweptArea(from, to);
    m_pDebugRect = engine::ColorLayer::create({100, 100, 100, 255}, area.width, area.height);
    // The area is in world coordinates, the layer hangs in the map, hence the way back.
    m_pDebugRect->setPosition(scene->getNodeMapPosition({area.x, area.y}));
    scene->AddObject(m_pDebugRect);
}

void BulletObject::flyEnd() {
    // The skill or Destroy may let go of the last other reference, and the bullet is still needed
    // until both calls are done.
    const engine::Ref<BulletObject> kept = this;
    // Comes before Destroy, so the skill can still ask the bullet for its target, point and stroke
    // while it is in place.
    m_pSkill->hitTarget(this);
    Destroy();
}

void BulletObject::Destroy() {
    if (m_nSoundId > 0) SoundSystem::m_pMySelf->StopEffctByID(m_nSoundId);
    // A second call then has no sound to stop.
    m_nSoundId = -1;
    if (m_pDebugRect) m_pDebugRect->removeFromParent();
    removeFromParent();
    IObject::Destroy();
}
