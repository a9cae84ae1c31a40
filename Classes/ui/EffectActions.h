#pragma once

#include <functional>
#include <string>

#include "engine/Actions.h"
#include "engine/Skeleton.h"

// Actions that effects and fights add to those of engine/Actions.h.

// Calls a function: the last step of nearly every sequence.
class LambdaAction : public engine::InstantAction {
public:
    static LambdaAction* create(std::function<void()> function) {
        return engine::make<LambdaAction>(std::move(function));
    }
    bool init(std::function<void()> function);

    // Agreed with callers elsewhere
    void setFunction(std::function<void()> function) { m_function = std::move(function); }

protected:
    void run() override;

private:
    std::function<void()> m_function;
};

// Plays a figure's animation and lasts as long as it; a looping one lasts for `duration`. An animation that
// the figure does not have is logged and takes no time.
class PlaySkeletonAnimation : public engine::IntervalAction {
public:
    static PlaySkeletonAnimation* create(engine::Skeleton* skeleton, const std::string& animation, bool loop,
                                         float duration) {
        return engine::make<PlaySkeletonAnimation>(skeleton, animation, loop, duration);
    }
    bool init(engine::Skeleton* skeleton, const std::string& animation, bool loop, float duration);
    void start(engine::Node* target) override;
    void update(float progress) override;

private:
    engine::Weak<engine::Skeleton> m_skeleton;
    std::string m_animation;
    bool m_loop = false;
    bool m_started = false;
};

// Starts a particle system anew.
class ParticleEmmiteAction : public engine::InstantAction {
public:
    static ParticleEmmiteAction* create() { return engine::make<ParticleEmmiteAction>(); }
    bool init() { return true; }

protected:
    void run() override;
};

// Changes the words of a text.
class AssignStringAction : public engine::InstantAction {
public:
    static AssignStringAction* create(const std::string& text) {
        return engine::make<AssignStringAction>(text);
    }
    bool init(const std::string& text);

protected:
    void run() override;

private:
    std::string m_text;
};

// The node spirals into its parent's corner and shrinks to half its size. `end` only says how wide and from
// which side the spiral begins.
class SpiralCurveTo : public engine::IntervalAction {
public:
    static SpiralCurveTo* create(float duration, engine::Vec2 end, float turns) {
        return engine::make<SpiralCurveTo>(duration, end, turns);
    }
    bool init(float duration, engine::Vec2 end, float turns);
    void start(engine::Node* target) override;
    void update(float progress) override;

protected:
    // s runs from 1, the wide end of the spiral, to 0.
    void place(float s, float angle);

    engine::Vec2 m_start;
    engine::Vec2 m_end;
    float m_turns = 0;
};

// The same way out.
class SpiralCurveReverseTo : public SpiralCurveTo {
public:
    static SpiralCurveReverseTo* create(float duration, engine::Vec2 end, float turns) {
        return engine::make<SpiralCurveReverseTo>(duration, end, turns);
    }
    void update(float progress) override;
};

// A beaten figure flies to a point, spinning and growing, hangs there for a moment and drops.
class DeathFlyBy : public engine::IntervalAction {
public:
    static DeathFlyBy* create(float duration, float fallStep, engine::Vec2 end, float rotation) {
        return engine::make<DeathFlyBy>(duration, fallStep, end, rotation);
    }
    bool init(float duration, float fallStep, engine::Vec2 end, float rotation);
    void start(engine::Node* target) override;
    void update(float progress) override;

private:
    engine::Vec2 m_start;
    engine::Vec2 m_end;
    float m_startScale = 1;
    float m_fallStep = 0;
    float m_rotation = 0;
};

// Counts a text from the number it shows to another one.
class RollingNum : public engine::IntervalAction {
public:
    // mode 0 shows whole numbers, 1 one decimal; any other leaves the text as it is.
    static RollingNum* create(float duration, float target, int mode) {
        return engine::make<RollingNum>(duration, target, mode);
    }
    bool init(float duration, float target, int mode);
    void start(engine::Node* target) override;
    void update(float progress) override;

private:
    float m_from = 0;
    float m_to = 0;
    int m_mode = 0;
};
