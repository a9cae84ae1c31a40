/*
 * Adds up the fight's time while it is active; without an override, no limit applies.
 */
#include "logic/frame/SceneLogic.h"

#include <limits>

#include "logic/frame/BaseScene.h"

const BattleMode& SceneLogic::mode() const {
    return m_pScene->mode();
}

void SceneLogic::Tick(float dt) {
    if (m_bActivity) m_fGoneTime += dt;
}

float SceneLogic::getLeftTime() const {
    return std::numeric_limits<float>::max();
}
