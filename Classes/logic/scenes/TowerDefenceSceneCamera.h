#pragma once

#include "logic/frame/SceneCamera.h"

// Keeps the player's lead near the middle of the screen; when he is dead, the hero farthest to the right.
class TowerDefenceSceneCamera : public SceneCamera {
public:
    using SceneCamera::SceneCamera;
    void Tick(float dt) override;

    FighterObject* getCameraFcous() const;  // null when nobody is left
    bool isMainFighter(const FighterObject* fighter) const;

private:
    FighterObject* getRightmostFriend() const;  // without the lead and the buildings
};
