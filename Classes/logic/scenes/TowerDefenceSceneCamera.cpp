/*
 * Slides the map sideways in each tick so that the focused fighter drifts towards the middle of
 * the screen. The focus is the living lead or, failing him, a hero of his side; without one the
 * map stays where it is.
 */
#include "logic/scenes/TowerDefenceSceneCamera.h"

#include <algorithm>
#include <cmath>

#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "systems/TimeSystem.h"

void TowerDefenceSceneCamera::Tick(float dt) {
    const FighterObject* focus = getCameraFcous();
    if (!focus) return;
    // Whole points a frame: the map never stands between two pixels.
    const auto speed = float(int(focus->GetCommonProp(FighterObject::eProp_MoveSpeed)) /
                             std::max(int(TimeSystem::GetFPS()), 1));
    const float distance = m_pCameraNode->toWorld(focus->getPosition()).x - m_ViewSize.width / 2;
    // Full speed from 100 points away, slower the nearer he is. At 300 a second and 60 frames the
    // speed is 5: 240 points off moves the map by 5, 40 points off by 2.
    const float step = std::min(speed, std::abs(distance) / 100 * speed);
    // The map moves against the fighter: when he is right of the middle, it goes left.
    setCameraPosX(getCameraPosX() + (distance > 0 ? -step : step));
}

FighterObject* TowerDefenceSceneCamera::getCameraFcous() const {
    FighterObject* lead = getLeadFighter();
    return lead && !lead->IsDead() ? lead : getRightmostFriend();
}

bool TowerDefenceSceneCamera::isMainFighter(const FighterObject* fighter) const {
    return fighter && fighter == getLeadFighter();
}

FighterObject* TowerDefenceSceneCamera::getRightmostFriend() const {
    std::vector<FighterObject*> friends;
    objects().GetAliveObjectList(friends, FighterObject::eFighterCamp_Own);
    FighterObject* result = nullptr;
    float rightmost = 0;
    for (FighterObject* fighter : friends) {
        const bool isHero = fighter->GetObjectType() == IObject::eObjectType_Hero;
        if (!isHero || isMainFighter(fighter) || fighter->getPositionX() <= rightmost) continue;
        rightmost = fighter->getPositionX();
        result = fighter;
    }
    return result;
}
