/*
 * Changes nodes through small actions, some done at once in run(), others spread over time. The
 * timed ones keep their settings in init(), prepare for the target in start() and work out its
 * state from the progress given to update(). Both spirals share place() and run through it in
 * opposite directions. Actions for texts and particles leave a target of another type alone.
 */
#include "ui/EffectActions.h"

#include "base/StringHelpers.h"
#include "base/TextFormat.h"
#include "engine/Log.h"
#include "engine/Particles.h"
#include "engine/Text.h"

using namespace engine;

namespace {

// Counted from the first to the second, against the clock.
float angleBetween(Vec2 from, Vec2 to) {
    from = from.normalized();
    to = to.normalized();
    // Cross and dot product together give a signed angle in radians: from (1,0) to (0,1) it is
    // about 1.57, the other way round -1.57.
    return std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
}

}  // namespace

bool LambdaAction::init(std::function<void()> function) {
    m_function = std::move(function);
    return true;
}

void LambdaAction::run() {
    std::function<void()> function = m_function;  // it may set another one
    if (function) function();
}

bool PlaySkeletonAnimation::init(Skeleton* skeleton, const std::string& animation, bool loop,
                                 float duration) {
    m_skeleton = skeleton;
    m_animation = animation;
    m_loop = loop;
    if (!skeleton || !skeleton->hasAnimation(animation)) {
        log("A figure has no animation \"%s\"", animation.c_str());
        return IntervalAction::init(0);
    }
    float scale = skeleton->getTimeScale();
    // An animation played once sets its own time and the argument is ignored: 2 seconds at a time
    // scale of 2 take 1. A looping one keeps the duration it was given.
    if (!loop) duration = scale > 0 ? skeleton->getData()->getDuration(animation) / scale : 0;
    return IntervalAction::init(duration);
}

void PlaySkeletonAnimation::start(Node* target) {
    IntervalAction::start(target);
    // Cleared on each start, so that an action run again plays its animation again.
    m_started = false;
}

void PlaySkeletonAnimation::update(float progress) {
    if (m_started) return;
    m_started = true;
    log("(PlaySkeletonAnimation::update %s)", m_animation.c_str());
    if (m_skeleton) m_skeleton->setAnimation(0, m_animation, m_loop);
}

void ParticleEmmiteAction::run() {
    if (auto* particles = dynamic_cast<ParticleSystem*>(m_target)) particles->resetSystem();
}

bool AssignStringAction::init(const std::string& text) {
    m_text = text;
    return true;
}

void AssignStringAction::run() {
    if (auto* holder = dynamic_cast<TextHolder*>(m_target)) holder->setString(m_text);
}

bool SpiralCurveTo::init(float duration, Vec2 end, float turns) {
    m_end = end;
    m_turns = turns;
    return IntervalAction::init(duration);
}

void SpiralCurveTo::start(Node* target) {
    IntervalAction::start(target);
    m_start = target->getPosition();
}

void SpiralCurveTo::place(float s, float angle) {
    // Distance and scale follow the fourth power of s. At 1 the node is the full distance out with
    // scale 1, at 0.5 a sixteenth of it with about 0.53, at 0 in the origin of its coordinates
    // with 0.5.
    double cube = std::pow(double(s), 3.0);
    float turned = float(angle + m_turns * 6.2831852) * s;
    double reach = double(m_start.distance(m_end)) * s * cube;
    m_target->setScale(float(0.5 + 0.5 * s * cube));
    m_target->setPosition(float(reach * std::cos(turned)), float(reach * std::sin(turned)));
}

void SpiralCurveTo::update(float progress) {
    place(1 - progress, angleBetween(m_end, m_start));
}

void SpiralCurveReverseTo::update(float progress) {
    place(progress, angleBetween(m_start, m_end));
}

bool DeathFlyBy::init(float duration, float fallStep, Vec2 end, float rotation) {
    m_fallStep = fallStep;
    m_end = end;
    m_rotation = rotation;
    return IntervalAction::init(duration);
}

void DeathFlyBy::start(Node* target) {
    IntervalAction::start(target);
    m_start = target->getPosition();
    m_startScale = target->getScale();
}

void DeathFlyBy::update(float progress) {
    // At progress 0.25 half the way and half the turn are done and the scale has grown by 0.75.
    // Between 0.5 and 0.6 nothing changes.
    if (progress < 0.5f) {
        m_target->setPosition(m_start + (m_end - m_start) * (2 * progress));
        m_target->setRotation(2 * progress * m_rotation);
        m_target->setScale(m_startScale + 3 * progress);
    } else if (double(progress) > 0.6) {
        // The drop is made anew on each update, so its depth depends on their number: ten updates
        // with a step of 2 make 60.
        m_target->setPositionY(m_target->getPositionY() - 3 * m_fallStep);
    }
}

bool RollingNum::init(float duration, float target, int mode) {
    m_to = target;
    m_mode = mode;
    return IntervalAction::init(duration);
}

void RollingNum::start(Node* target) {
    IntervalAction::start(target);
    auto* text = dynamic_cast<TextHolder*>(target);
    // Read at the start, so in a sequence it counts on from what an earlier action has written.
    m_from = text ? utility::to_float(text->getString()) : 0;
}

void RollingNum::update(float progress) {
    auto* text = dynamic_cast<TextHolder*>(m_target);
    float value = m_from + (m_to - m_from) * progress;
    // From 10 to 20, progress 0.25 shows "12" in mode 0, which cuts the fraction off, and "12.5"
    // in mode 1. Other modes leave the text as it is.
    if (text && m_mode == 0) text->setString(utility::to_string(int(value)));
    if (text && m_mode == 1) text->setString(formatText("%.1f", value));
}
