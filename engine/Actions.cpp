/*
 * Changes nodes over time through a tree of actions: start() binds an action to a node, step()
 * hands it the frame's time, and stop() lets go of the node. Timed actions turn the time that has
 * passed into a progress, and their update() writes a position, scale, angle, opacity or colour
 * from it. Groups drive their parts through Group::stepOne(), which starts a part when its turn
 * comes and stops it when it has ended; time that a part did not need travels on as its leftover.
 * The functions at the end build these actions for callers.
 */
#include "engine/Actions.h"

#include <cmath>

#include "engine/Director.h"
#include "engine/Easing.h"
#include "engine/Log.h"
#include "engine/Node.h"

namespace engine {

namespace {

// Sums of frame times are a little off: thirty frames of 1/30 s are one second.
constexpr double kRounding = 1e-5;

// Limits the value before converting it, since an eased progress may lie outside 0 to 1 and a
// float beyond the byte's range must not be cast. Rounds to the nearest: 127.5 becomes 128.
uint8_t toByte(float value) {
    return uint8_t(std::lround(std::min(255.0f, std::max(0.0f, value))));
}

// At progress 1 the goal itself is returned, because from + (to - from) can miss it by a rounding
// error. Other values are not limited: progress 1.1 from 0 to 100 gives 110.
float between(float from, float to, float progress) {
    return progress == 1 ? to : from + (to - from) * progress;
}

}  // namespace

// Bases

void InstantAction::start(Node* target) {
    Action::start(target);
    m_done = false;
}

// The end is noted before run(), so that a start() from within run() is not overwritten. The time
// scale is read before and after: with dt 0.02 and a change from 1 to 0.5 in run(), 0.01 is left
// over.
void InstantAction::step(float dt) {
    m_done = true;
    const Scheduler& scheduler = Director::get().scheduler();
    float scale = scheduler.getTimeScale();
    run();
    // When it began or ended slow motion, the rest of this frame counts accordingly.
    m_leftover = scale > 0 ? dt * scheduler.getTimeScale() / scale : dt;
}

// Negative durations and NaN become 0, since neither compares as greater than 0.
bool IntervalAction::init(float duration) {
    m_duration = duration > 0 ? duration : 0;
    return true;
}

void IntervalAction::start(Node* target) {
    Action::start(target);
    m_elapsed = 0;
    m_done = false;
}

// A duration of 0 fails the first comparison and goes straight to the end, so the division never
// sees a zero. With duration 1 and 1.02 elapsed, 0.02 is left over.
void IntervalAction::step(float dt) {
    m_elapsed += dt;
    if (m_elapsed + kRounding < m_duration) {
        update(float(m_elapsed / m_duration));
        return;
    }
    // The tolerance can end the action a little early, at 0.999995 of 1 for instance; the limit
    // keeps the leftover from becoming negative.
    m_leftover = float(std::max(0.0, m_elapsed - m_duration));
    m_done = true;
    update(1);
}

// Actions made of others

bool Group::init(const std::vector<Action*>& actions) {
    m_actions.reserve(actions.size());
    for (Action* action : actions) {
        if (action)
            m_actions.emplace_back(action);
        else
            log("An action made of others was given none in one place");
    }
    return true;
}

// A part is started just before its first step, so it reads the node's values as the parts before
// it left them, not as they were when the group began.
bool Group::stepOne(Action* action, bool& started, float dt) {
    // Asked in every step, also for a part that already runs. Groups say that they take no time
    // and get through; the question is then put for their own parts.
    if (action->takesTime() && !Director::get().scheduler().mayGoOn(m_target)) return false;
    if (!started) {
        started = true;
        action->start(m_target);
    }
    action->step(dt);
    if (!action->isDone()) return false;
    // Cleared so that the same part starts afresh in another round of Repeat. stop() leaves the
    // leftover alone, so callers can still read it after true was returned.
    started = false;
    action->stop();
    return true;
}

// A part has a target just while it runs: stepOne() has already stopped those that ended, and
// those whose turn has not come were never started.
void Group::stop() {
    for (const Ref<Action>& action : m_actions)
        if (action->getTarget()) action->stop();
    Action::stop();
}

void Group::targetDied() {
    for (const Ref<Action>& action : m_actions)
        action->targetDied();
    Action::targetDied();
}

// Appends the opposites in the order of the parts. After a failure the list ends with a null, so
// callers must look at the result before using it.
bool Group::reverseAll(std::vector<Action*>& reversed) const {
    for (const Ref<Action>& action : m_actions) {
        reversed.push_back(action->reverse());
        if (reversed.back()) continue;
        log("An action without an opposite cannot be reversed");
        return false;
    }
    return true;
}

void Sequence::start(Node* target) {
    Action::start(target);
    m_next = 0;
    m_started = false;
}

// One frame may pass through several parts. With delay(0.5f) in front and dt 0.6, the delay takes
// 0.5 and the next part is started and stepped with 0.1 in the same frame. What the last part
// leaves becomes the sequence's own leftover, so nested sequences lose no time either.
void Sequence::step(float dt) {
    for (; m_next < m_actions.size(); ++m_next) {
        Action* action = m_actions[m_next];
        if (!stepOne(action, m_started, dt)) return;
        dt = action->getLeftover();
    }
    m_leftover = dt;
}

// What was done last is undone first: A, B becomes the opposite of B, then the opposite of A.
Action* Sequence::reverse() const {
    std::vector<Action*> reversed;
    if (!reverseAll(reversed)) return nullptr;
    std::reverse(reversed.begin(), reversed.end());
    return create(reversed);
}

namespace {

// Runs its parts side by side, each with the full frame time, and ends with the slowest. Without
// parts it is done at once and leaves all the time over.
class Spawn : public Group {
public:
    void start(Node* target) override {
        Action::start(target);
        // Replaces all the states, so a kept action begins anew when it is run again.
        m_states.assign(m_actions.size(), {});
        m_left = m_actions.size();
    }
    void step(float dt) override {
        m_leftover = dt;
        for (size_t i = 0; i < m_actions.size(); ++i) {
            State& state = m_states[i];
            if (state.done || !stepOne(m_actions[i], state.started, dt)) continue;
            state.done = true;
            --m_left;
            // The part that needed the most of this frame decides: if two parts end with 0.08 and
            // 0.03 left, 0.03 goes on. Parts that ended in earlier frames are passed over above
            // and do not count.
            m_leftover = std::min(m_leftover, m_actions[i]->getLeftover());
        }
    }
    bool isDone() const override { return m_left == 0; }
    Action* reverse() const override {
        std::vector<Action*> reversed;
        return reverseAll(reversed) ? spawn(reversed) : nullptr;
    }

private:
    struct State {
        bool started = false;
        bool done = false;
    };
    std::vector<State> m_states;
    size_t m_left = 0;
};

// Runs one action several times. A negative number of times means for ever: the count of rounds
// left then stays negative and never reaches 0.
class Repeat : public Group {
public:
    bool init(Action* action, int times) {
        m_times = times;
        return Group::init({action});
    }
    void start(Node* target) override {
        Action::start(target);
        // A null action was skipped by Group::init(); with 0 rounds the repeat is done at once and
        // step() never reaches into the empty list.
        m_left = m_actions.empty() ? 0 : m_times;
        m_started = false;
    }
    // Several rounds fit into one frame: with an action of 0.1 and dt 0.25, two rounds end and the
    // third begins with 0.05. A counted repeat of an instant action runs all its rounds in one
    // step.
    void step(float dt) override {
        while (m_left != 0) {
            Action* action = m_actions[0];
            if (!stepOne(action, m_started, dt)) return;
            if (m_left > 0) --m_left;
            // A round that took no time would go on for ever within this frame.
            bool tookTime = action->getLeftover() < dt;
            dt = action->getLeftover();
            if (m_left < 0 && !tookTime) return;
            // A round may have removed the node, so the scheduler is asked before the next one
            // begins. After the last round it is not asked, and the repeat can end normally.
            if (m_left != 0 && !Director::get().scheduler().mayGoOn(m_target)) return;
        }
        m_leftover = dt;
    }
    bool isDone() const override { return m_left == 0; }
    Action* reverse() const override {
        std::vector<Action*> reversed;
        return reverseAll(reversed) && !reversed.empty() ? make<Repeat>(reversed[0], m_times) : nullptr;
    }

protected:
    // An endless repeat counts as timed even around an instant action, so a group does not begin
    // or continue it on a node that may not go on.
    bool takesTime() const override { return m_times < 0; }

private:
    int m_times = 0;
    int m_left = 0;
    bool m_started = false;
};

// Place

// Changes one of a node's values: to a goal, or by a way that is added to whatever others do to it meanwhile.
class Change : public IntervalAction {
public:
    enum class Value { Position, Scale, Rotation };
    // To and JumpTo take the goal as a place, By takes it as a way from the start. To overwrites
    // what others set; By and JumpTo carry it along.
    enum class Kind { To, By, JumpTo };

    bool init(float duration, Value value, Kind kind, Vec2 goal, float height = 0, int jumps = 0) {
        m_value = value;
        m_kind = kind;
        m_goal = goal;
        m_height = height;
        m_jumps = jumps;
        return IntervalAction::init(duration);
    }

    void start(Node* target) override {
        IntervalAction::start(target);
        m_from = m_last = read();
        m_to = m_kind == Kind::By ? m_from + m_goal : m_goal;
    }

    // What others changed since the last frame is the difference between the present value and the
    // one left behind, and it shifts both ends. Example: a move by 100 from 0 stands at 50 when
    // someone sets 60; the ends become 10 and 110, and progress 0.6 gives 70.
    void update(float progress) override {
        if (m_kind != Kind::To) {
            Vec2 others = read() - m_last;
            m_from += others;
            m_to += others;
        }
        Vec2 now(between(m_from.x, m_to.x, progress), between(m_from.y, m_to.y, progress));
        if (m_jumps > 0 && progress < 1) {
            // The fraction of the current jump. 4 * jump * (1 - jump) is 0 at both ends and 1 in
            // the middle: with two jumps, progress 0.25 gives 0.5 and so the full height. At
            // progress 1 nothing is added, so the node lands exactly on its goal.
            float jump = std::fmod(progress * m_jumps, 1.0f);
            now.y += m_height * 4 * jump * (1 - jump);
        }
        write(now);
        // Read back instead of copied from the value written: if the node keeps it in a slightly
        // different form, that difference must not count as a change by others.
        m_last = read();
    }

    Action* reverse() const override {
        // The other kinds learn their start from the node when they begin, so there is no known
        // place to go back to. A reversed jump goes the other way with the same height, still
        // upwards.
        if (m_kind != Kind::By) return nullptr;
        return make<Change>(getDuration(), m_value, m_kind, -m_goal, m_height, m_jumps);
    }

private:
    // All three values travel as a Vec2; a rotation uses x alone and leaves y at 0.
    Vec2 read() const {
        if (m_value == Value::Position) return m_target->getPosition();
        if (m_value == Value::Scale) return {m_target->getScaleX(), m_target->getScaleY()};
        return {m_target->getRotation(), 0};
    }
    void write(Vec2 now) {
        if (m_value == Value::Position)
            m_target->setPosition(now);
        else if (m_value == Value::Scale)
            m_target->setScale(now.x, now.y);
        else
            m_target->setRotation(now.x);
    }

    Value m_value = Value::Position;
    Kind m_kind = Kind::To;
    int m_jumps = 0;
    float m_height = 0;
    Vec2 m_goal;
    Vec2 m_from;
    Vec2 m_to;
    Vec2 m_last;  // as this action left it
};

// Multiplies the scale with a factor, whatever others do to it meanwhile.
class ScaleBy : public IntervalAction {
public:
    bool init(float duration, Vec2 factor) {
        m_factor = factor;
        return IntervalAction::init(duration);
    }
    void start(Node* target) override {
        IntervalAction::start(target);
        m_from = m_last = {target->getScaleX(), target->getScaleY()};
        m_reached = {1, 1};
    }
    // If the scale is not what was left behind, dividing it by the part of the factor reached so
    // far gives the new base. Example: factor 2 from scale 1 stands at 1.5 halfway; someone sets
    // 3, the base becomes 3 / 1.5 = 2, and the end is 4. Where the reached part is 0 this division
    // is impossible and the former base stays.
    void update(float progress) override {
        Vec2 now(m_target->getScaleX(), m_target->getScaleY());
        if (now.x != m_last.x && m_reached.x != 0) m_from.x = now.x / m_reached.x;
        if (now.y != m_last.y && m_reached.y != 0) m_from.y = now.y / m_reached.y;
        m_reached = {between(1, m_factor.x, progress), between(1, m_factor.y, progress)};
        m_last = {m_from.x * m_reached.x, m_from.y * m_reached.y};
        m_target->setScale(m_last.x, m_last.y);
    }
    Action* reverse() const override {
        // A factor of 0 has no inverse.
        if (m_factor.x == 0 || m_factor.y == 0) return nullptr;
        return make<ScaleBy>(getDuration(), Vec2(1 / m_factor.x, 1 / m_factor.y));
    }

private:
    Vec2 m_factor;
    Vec2 m_from;     // what the scale would be without this action
    Vec2 m_reached;  // of the factor
    Vec2 m_last;     // as this action left it
};

// Takes its angles from the caller and does not read the node's present turn, so the node jumps to
// the start angle. That also makes it reversible: 0 by 90 becomes 90 by -90.
class Turn : public IntervalAction {
public:
    bool init(float duration, float start, float delta) {
        m_start = start;
        m_delta = delta;
        return IntervalAction::init(duration);
    }
    void update(float progress) override { m_target->setTurn(m_start + m_delta * progress); }
    Action* reverse() const override { return make<Turn>(getDuration(), m_start + m_delta, -m_delta); }

private:
    float m_start = 0;
    float m_delta = 0;
};

// Look

class Fade : public IntervalAction {
public:
    bool init(float duration, uint8_t opacity) {
        m_to = opacity;
        return IntervalAction::init(duration);
    }
    void start(Node* target) override {
        IntervalAction::start(target);
        // Read at the start and not at creation, so a fade inside a sequence continues from
        // whatever opacity the node has by then.
        m_from = target->getOpacity();
    }
    void update(float progress) override { m_target->setOpacity(toByte(between(m_from, m_to, progress))); }

private:
    uint8_t m_from = 0;
    uint8_t m_to = 0;
};

class Tint : public IntervalAction {
public:
    bool init(float duration, Color3B color) {
        m_to = color;
        return IntervalAction::init(duration);
    }
    void start(Node* target) override {
        IntervalAction::start(target);
        m_from = target->getColor();
    }
    // Each channel goes its own straight way from the colour found at the start, and toByte()
    // keeps it in range when easing overshoots.
    void update(float progress) override {
        m_target->setColor({toByte(between(m_from.r, m_to.r, progress)),
                            toByte(between(m_from.g, m_to.g, progress)),
                            toByte(between(m_from.b, m_to.b, progress))});
    }

private:
    Color3B m_from;
    Color3B m_to;
};

// Inherits the empty update() and merely lets time pass. It is its own opposite, so sequences with
// pauses in them can still be reversed.
class Delay : public IntervalAction {
public:
    Action* reverse() const override { return delay(getDuration()); }
};

// An empty function is allowed and does nothing. There is no opposite, so a group that contains a
// call cannot be reversed.
class Call : public InstantAction {
public:
    bool init(std::function<void(Node*)> function) {
        m_function = std::move(function);
        return true;
    }

protected:
    void run() override {
        if (m_function) m_function(m_target);
    }

private:
    std::function<void(Node*)> m_function;
};

// Easing

class Eased : public IntervalAction {
public:
    // The inner action must not be null, as its duration is read here; eased() sees to that.
    bool init(IntervalAction* inner, Easing curve, float parameter) {
        m_inner = inner;
        m_curve = curve;
        m_parameter = parameter;
        return IntervalAction::init(inner->getDuration());
    }
    void start(Node* target) override {
        IntervalAction::start(target);
        m_inner->start(target);
    }
    // The inner action is never stepped and keeps no time of its own: this one counts the time and
    // passes on the bent progress, which may leave 0 to 1 on the way for curves that overshoot.
    void update(float progress) override { m_inner->update(ease(m_curve, progress, m_parameter)); }
    void stop() override {
        m_inner->stop();
        IntervalAction::stop();
    }
    // The opposite keeps the same curve rather than a mirrored one. The cast also turns a missing
    // opposite into null.
    Action* reverse() const override {
        auto* reversed = dynamic_cast<IntervalAction*>(m_inner->reverse());
        return reversed ? make<Eased>(reversed, m_curve, m_parameter) : nullptr;
    }
    void targetDied() override {
        m_inner->targetDied();
        IntervalAction::targetDied();
    }

private:
    Ref<IntervalAction> m_inner;
    Easing m_curve = Easing::Linear;
    float m_parameter = 0;
};

// Sequences, spawns, repeats and calls are not interval actions, so they come back unchanged. Null
// comes back as null, which a group then skips.
Action* eased(Action* action, Easing curve, float parameter = 0) {
    auto* timed = dynamic_cast<IntervalAction*>(action);
    if (timed) return make<Eased>(timed, curve, parameter);
    log("Easing: %s", action ? "only a single timed action can be eased" : "there is no action");
    return action;
}

}  // namespace

// What callers use

Action* sequence(const std::vector<Action*>& actions) {
    return Sequence::create(actions);
}
Action* spawn(const std::vector<Action*>& actions) {
    return make<Spawn>(actions);
}
Action* repeatForever(Action* action) {
    return make<Repeat>(action, -1);
}
Action* repeat(Action* action, int times) {
    // Negative counts are raised to 0, because Repeat would take them as for ever. With 0 the
    // action never runs.
    return make<Repeat>(action, std::max(0, times));
}
Action* delay(float duration) {
    return make<Delay>(duration);
}

Action* moveTo(float duration, Vec2 position) {
    return make<Change>(duration, Change::Value::Position, Change::Kind::To, position);
}
Action* moveBy(float duration, Vec2 way) {
    return make<Change>(duration, Change::Value::Position, Change::Kind::By, way);
}
Action* jumpTo(float duration, Vec2 position, float height, int jumps) {
    return make<Change>(duration, Change::Value::Position, Change::Kind::JumpTo, position, height, jumps);
}
Action* jumpBy(float duration, Vec2 way, float height, int jumps) {
    // Uses By and not JumpTo, so the way counts from where the node stands at the start, and the
    // jump has an opposite.
    return make<Change>(duration, Change::Value::Position, Change::Kind::By, way, height, jumps);
}
Action* scaleTo(float duration, float scale) {
    return scaleTo(duration, scale, scale);
}
Action* scaleTo(float duration, float x, float y) {
    return make<Change>(duration, Change::Value::Scale, Change::Kind::To, Vec2(x, y));
}
Action* scaleBy(float duration, float factor) {
    return scaleBy(duration, factor, factor);
}
Action* scaleBy(float duration, float x, float y) {
    return make<ScaleBy>(duration, Vec2(x, y));
}
Action* rotateTo(float duration, float degrees) {
    return make<Change>(duration, Change::Value::Rotation, Change::Kind::To, Vec2(degrees, 0));
}
Action* rotateBy(float duration, float degrees) {
    return make<Change>(duration, Change::Value::Rotation, Change::Kind::By, Vec2(degrees, 0));
}
Action* orbit(float duration, float startDegrees, float deltaDegrees) {
    return make<Turn>(duration, startDegrees, deltaDegrees);
}

Action* fadeIn(float duration) {
    return fadeTo(duration, 255);
}
Action* fadeOut(float duration) {
    return fadeTo(duration, 0);
}
Action* fadeTo(float duration, uint8_t opacity) {
    return make<Fade>(duration, opacity);
}
Action* tintTo(float duration, Color3B color) {
    return make<Tint>(duration, color);
}

Action* callWithNode(std::function<void(Node*)> function) {
    return make<Call>(std::move(function));
}
Action* call(std::function<void()> function) {
    // An empty function is passed on as null, which Call checks for. Wrapped in the lambda below
    // it would look callable and throw std::bad_function_call when run.
    if (!function) return callWithNode(nullptr);
    return callWithNode([function = std::move(function)](Node*) { function(); });
}
Action* show() {
    return callWithNode([](Node* node) { node->setVisible(true); });
}
Action* hide() {
    return callWithNode([](Node* node) { node->setVisible(false); });
}
Action* place(Vec2 position) {
    return callWithNode([position](Node* node) { node->setPosition(position); });
}
Action* removeSelf(bool cleanup) {
    return callWithNode([cleanup](Node* node) { node->removeFromParent(cleanup); });
}

Action* easeIn(Action* action, float rate) {
    return eased(action, Easing::In, rate);
}
Action* easeOut(Action* action, float rate) {
    return eased(action, Easing::Out, rate);
}
Action* easeInOut(Action* action, float rate) {
    return eased(action, Easing::InOut, rate);
}
Action* easeSineIn(Action* action) {
    return eased(action, Easing::SineIn);
}
Action* easeSineOut(Action* action) {
    return eased(action, Easing::SineOut);
}
Action* easeSineInOut(Action* action) {
    return eased(action, Easing::SineInOut);
}
Action* easeBackIn(Action* action) {
    return eased(action, Easing::BackIn);
}
Action* easeBackOut(Action* action) {
    return eased(action, Easing::BackOut);
}
Action* easeBounceInOut(Action* action) {
    return eased(action, Easing::BounceInOut);
}
Action* easeElasticIn(Action* action, float period) {
    // The period travels in the same parameter that carries the rate for easeIn(), easeOut() and
    // easeInOut(); the curve decides how it is read.
    return eased(action, Easing::ElasticIn, period);
}
Action* easeElasticOut(Action* action, float period) {
    return eased(action, Easing::ElasticOut, period);
}

}  // namespace engine
