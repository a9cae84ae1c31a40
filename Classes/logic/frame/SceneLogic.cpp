#include "logic/frame/SceneLogic.h"

#include <limits>

void SceneLogic::Tick(float dt) {
    if (m_bActivity) m_fGoneTime += dt;
}

float SceneLogic::getLeftTime() const {
    return std::numeric_limits<float>::max();
}
