/*
 * Moves a node around the place it had when the action started, and puts it back at the end. init
 * turns the direction into a vector as long as the strength; update then chooses between a random
 * shake and a wave along that vector.
 */
#include "ui/ActionShake.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/Node.h"

using engine::Vec2;

bool ActionShake::init(float duration, float strength, int count, Vec2 direction) {
    m_fStrength = strength;
    m_nShakeCount = std::max(count, 1);
    m_Direction = direction.normalized() * strength;
    return IntervalAction::init(duration);
}

void ActionShake::start(engine::Node* target) {
    IntervalAction::start(target);
    // Every update counts from this place, so other moves of the node during the shake are
    // overwritten.
    m_StartPos = target->getPosition();
}

void ActionShake::stop() {
    // The random shake is at its widest when it ends, so the node has to be put back.
    if (m_target) m_target->setPosition(m_StartPos);
    IntervalAction::stop();
}

void ActionShake::update(float progress) {
    if (m_Direction == Vec2()) {
        // With strength 10 and progress 0.5, each axis gets something between -5 and 5.
        const auto off = [this, progress] { return float(2 * drand48() - 1) * m_fStrength * progress; };
        const float x = off();
        m_target->setPosition(m_StartPos + Vec2(x, off()));
        return;
    }
    // A triangle wave, centred on the place: a quarter of a cycle ahead.
    const float cycle = std::fmod(progress * float(m_nShakeCount) + 0.25f, 1.0f);
    // The wave runs from 0 to 1, so the node swings half the strength to each side. With count 2
    // and strength 10: progress 0 gives cycle 0.25, wave 0.5, no offset; 0.125 gives wave 1,
    // offset 5; 0.375 gives wave 0, offset -5. A whole count ends at offset 0.
    const float wave = cycle < 0.5f ? cycle * 2 : 2 - cycle * 2;
    m_target->setPosition(m_StartPos + m_Direction * (wave - 0.5f));
}
