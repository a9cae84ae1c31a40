/*
 * Moves the map under a fixed screen so that a chosen fighter stays near a chosen place. Each Tick
 * picks the focus and its place on the screen, follow turns the gap between them into a small
 * shift, and setCameraPos clamps the shift to the edges, so these must be set first. The stage
 * cameras vary the focus, place and speed. Slow motion runs as an action on the map node but
 * changes the time scale of the whole scheduler.
 */
#include "logic/frame/SceneCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "systems/TimeSystem.h"

namespace {

constexpr int kSlowMotionTag = 9977;

float windowWidth() {
    return engine::Director::get().getWinSize().width;
}

std::vector<FighterObject*> aliveOf(FighterObject::eFighterCamp camp) {
    std::vector<FighterObject*> fighters;
    objects().GetAliveObjectList(fighters, camp);
    return fighters;
}

// The one farthest to the left among those who pass; null when nobody does.
template <class Test>
FighterObject* leftmost(const std::vector<FighterObject*>& fighters, Test passes) {
    FighterObject* result = nullptr;
    for (FighterObject* fighter : fighters)
        if (passes(*fighter) && (!result || fighter->getPositionX() < result->getPositionX()))
            result = fighter;
    return result;
}

}  // namespace

void SceneCamera::setCameraScale(float scale) {
    // A refused scale isn't stored, so allowing scaling later doesn't bring it back.
    if (!m_bScaleVisable) return;
    m_fCameraScale = scale;
    m_pCameraNode->setScale(scale);
}

void SceneCamera::setCameraEdge(engine::Vec2 min, engine::Vec2 max) {
    m_MinEdge = min;
    m_MaxEdge = max;
}

void SceneCamera::setCameraPos(engine::Vec2 position) {
    // The upper edge is applied last. With x edges of -2000 and 0, 50 becomes 0 and -2300 becomes
    // -2000.
    position.x = std::min(std::max(position.x, m_MinEdge.x), m_MaxEdge.x);
    position.y = std::min(std::max(position.y, m_MinEdge.y), m_MaxEdge.y);
    m_pCameraNode->setPosition(position);
}

bool SceneCamera::isInShowRect(engine::Vec2 point) const {
    const engine::Vec2 world = m_pCameraNode->toWorld(point);
    return world.x > 0 && world.x < m_ViewSize.width && world.y > 0 && world.y < m_ViewSize.height;
}

void SceneCamera::playCameraAction(std::function<void()> done) {
    // Sets the node directly, past the clamp of setCameraPos, and ends at the origin, not where
    // the map stood before.
    m_pCameraNode->runAction(engine::sequence({engine::moveTo(3, {m_MinEdge.x, 0}), engine::delay(1),
                                               engine::moveTo(0.5f, {}), engine::call(std::move(done))}));
}

void SceneCamera::doSlowMotion(float scale, float duration, std::function<void()> done) {
    // The tag marks a running slow motion. A refused call never runs its done.
    if (m_pCameraNode->getActionByTag(kSlowMotionTag)) {
        engine::log("ERROR: FightScene::doSlowMotion,the action is running!");
        return;
    }
    const auto setTime = [](float timeScale) {
        return engine::call([timeScale] { engine::Director::get().scheduler().setTimeScale(timeScale); });
    };
    // The delay runs in slowed time too, hence the factor: scale 0.2 for 2 seconds waits 0.4
    // slowed seconds, which last 2 real ones. The speed is back at 1 before done is called.
    engine::Action* motion = engine::sequence(
        {setTime(scale), engine::delay(duration * scale), setTime(1), engine::call([done = std::move(done)] {
             if (done) done();
         })});
    motion->setTag(kSlowMotionTag);
    m_pCameraNode->runAction(motion);
}

void SceneCamera::follow(const FighterObject& focus, float anchor, float speedFactor, float gain,
                         const std::function<bool(bool left)>& mayPan) {
    // Speed per second becomes a step per tick: 240 at 60 frames gives 4.
    const float speed =
        focus.GetCommonProp(FighterObject::eProp_MoveSpeed) / TimeSystem::GetFPS() * speedFactor;
    const float distance = m_pCameraNode->toWorld(focus.getPosition()).x - anchor;
    const bool left = distance > 0;  // the map
    if (distance == 0 || (mayPan && !mayPan(left))) return;
    // The full step applies from 100 / gain pixels on, and less in proportion below: with speed 4
    // and gain 1, a distance of 50 moves the map by 2, one of 300 by 4.
    const float step = std::min(speed, std::abs(distance) / 100 * speed * gain);
    setCameraPosX(getCameraPosX() + (left ? -step : step));
}

void FightSceneCamera::Tick(float dt) {
    const FighterObject* focus = getCameraFcous();
    if (!focus) return;
    const bool leadsOthers = isMainFighter(focus) && !isMainFighterOnly();
    follow(*focus, windowWidth() * 3 / 8, 1, 1, [this, leadsOthers](bool left) {
        if (!leadsOthers) return true;
        // Moving the map left pushes the leftmost companion towards the left border, moving it
        // right does the same on the other side. Once he is past the border, the lead has to go on
        // without the camera.
        const FighterObject* last = left ? getLeftmostFriend() : getRightmostFriend();
        if (!last) return true;
        const float x = m_pCameraNode->toWorld(last->getPosition()).x;
        return left ? x >= 0 : x <= windowWidth();
    });
}

FighterObject* FightSceneCamera::getCameraFcous() const {
    FighterObject* lead = getLeadFighter();
    return lead && !lead->IsDead() ? lead : getRightmostFriend();
}

bool FightSceneCamera::isMainFighter(const FighterObject* fighter) const {
    // Without the null test, null would pass for the lead whenever there is none.
    return fighter && fighter == getLeadFighter();
}

bool FightSceneCamera::isMainFighterOnly() const {
    const auto friends = aliveOf(FighterObject::eFighterCamp_Own);
    // The count alone isn't enough: after the lead's death the one left is a companion.
    return friends.size() == 1 && isMainFighter(friends[0]);
}

FighterObject* FightSceneCamera::getLeftmostFriend() const {
    return leftmost(aliveOf(FighterObject::eFighterCamp_Own),
                    [this](const FighterObject& one) { return !isMainFighter(&one); });
}

FighterObject* FightSceneCamera::getRightmostFriend() const {
    FighterObject* result = nullptr;
    float rightmost = 0;
    for (FighterObject* fighter : aliveOf(FighterObject::eFighterCamp_Own)) {
        if (isMainFighter(fighter) || fighter->getPositionX() <= rightmost) continue;
        rightmost = fighter->getPositionX();
        result = fighter;
    }
    return result;
}

FighterObject* FightSceneCamera::getLeftmostEnemy() const {
    return leftmost(aliveOf(FighterObject::eFighterCamp_Enemy), [](const FighterObject& one) {
        return one.GetObjectType() == IObject::eObjectType_Monster ||
               one.GetObjectType() == IObject::eObjectType_Building;
    });
}

FighterObject* FightSceneCamera::getLeftmostBuilding() const {
    return leftmost(aliveOf(FighterObject::eFighterCamp_Enemy), [](const FighterObject& one) {
        return one.GetObjectType() == IObject::eObjectType_Building;
    });
}

void FightSceneCamera1_1::Tick(float dt) {
    // The map rests until this is switched on. There is no pan test then, so companions may leave
    // the screen.
    if (!m_bSpecialCamera) return;
    if (const FighterObject* focus = getCameraFcous()) follow(*focus, windowWidth() / 7);
}

void FocusCamera::SetCameraFocus(FighterObject* focus) {
    m_pCameraFocus = focus;
}

FighterObject* FocusCamera::getCameraSpecialFocus() const {
    return m_pCameraFocus ? m_pCameraFocus.get() : getCameraFcous();
}

void FightSceneCamera1_4::Tick(float dt) {
    if (const FighterObject* focus = getCameraSpecialFocus()) follow(*focus, windowWidth() / 2);
}

void FightSceneCamera2_9::Tick(float dt) {
    // Double speed and triple gain: the full step applies from about 33 pixels on instead of 100.
    if (m_pCameraFocus)
        follow(*getCameraSpecialFocus(), windowWidth() / 1.3f, 2, 3);
    else
        FightSceneCamera::Tick(dt);
}
