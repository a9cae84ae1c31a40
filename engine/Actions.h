#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Node;
class FrameAnimation;

// Changes a node over time: node->runAction(sequence({fadeIn(0.2f), call([=] { ... }), removeSelf()})).
// An action works on one node at a time; a kept one may run again when it has ended.
class Action : public Object {
public:
    void setTag(int tag) { m_tag = tag; }
    int getTag() const { return m_tag; }
    Node* getTarget() const { return m_target; }

    // Called when the action begins to work on a node, for every frame, and when it has ended or was stopped.
    virtual void start(Node* target) { m_target = target; }
    virtual void step(float dt) = 0;
    virtual bool isDone() const = 0;
    virtual void stop() { m_target = nullptr; }
    // Instead of stop() when the node was deleted: there is nothing left to work on.
    virtual void targetDied() { m_target = nullptr; }

    // What the last step had left over when the action ended in it; a sequence hands it to its next action.
    float getLeftover() const { return m_leftover; }

    // Null where an action has no opposite.
    virtual Action* reverse() const { return nullptr; }

protected:
    friend class Scheduler;
    friend class Group;

    // False for what ends at once, and for what is made of others and asks them.
    virtual bool takesTime() const { return true; }

    Node* m_target = nullptr;  // the running action keeps its target alive during a step
    float m_leftover = 0;

private:
    friend class Node;

    int m_tag = -1;
    int m_slot = -1;           // in the scheduler's list; -1 while it does not run by itself
    Action* m_next = nullptr;  // of the same node
    Action* m_previous = nullptr;
};

// Ends in the same frame in which it starts. Derive and override run().
class InstantAction : public Action {
public:
    void start(Node* target) override;
    void step(float dt) override;
    bool isDone() const override { return m_done; }

protected:
    virtual void run() = 0;
    bool takesTime() const override { return false; }

private:
    bool m_done = false;
};

// Lasts a known time. Derive and override update(), which receives the progress and always ends with
// exactly 1.
class IntervalAction : public Action {
public:
    bool init(float duration);
    float getDuration() const { return m_duration; }
    void start(Node* target) override;
    void step(float dt) override;
    bool isDone() const override { return m_done; }
    virtual void update(float progress) {}

private:
    double m_elapsed = 0;  // delays may last for hours
    float m_duration = 0;
    bool m_done = false;
};

// The base of actions made of others.
class Group : public Action {
public:
    bool init(const std::vector<Action*>& actions);  // null entries are logged and skipped
    void stop() override;
    void targetDied() override;

protected:
    // Steps one of them, starting it first. False while it has not ended, or may not go on now.
    bool stepOne(Action* action, bool& started, float dt);
    bool takesTime() const override { return false; }
    // The opposites of all of them, null when one has none.
    bool reverseAll(std::vector<Action*>& reversed) const;

    std::vector<Ref<Action>> m_actions;
};

// One action after the other. Instant steps behind a step that removes its own node still run in that frame,
// timed ones do not.
class Sequence : public Group {
public:
    static Sequence* create(const std::vector<Action*>& actions) { return make<Sequence>(actions); }
    void start(Node* target) override;
    void step(float dt) override;
    bool isDone() const override { return m_next >= m_actions.size(); }
    Action* reverse() const override;

private:
    size_t m_next = 0;
    bool m_started = false;
};

// Order and time.
Action* sequence(const std::vector<Action*>& actions);
Action* spawn(const std::vector<Action*>& actions);
Action* repeatForever(Action* action);
Action* repeat(Action* action, int times);
Action* delay(float duration);

// Place and look. "By" actions add up with each other and with values set meanwhile; scales are multiplied.
Action* moveTo(float duration, Vec2 position);
Action* moveBy(float duration, Vec2 way);
Action* jumpTo(float duration, Vec2 position, float height, int jumps);
Action* jumpBy(float duration, Vec2 way, float height, int jumps);
Action* scaleTo(float duration, float scale);
Action* scaleTo(float duration, float x, float y);
Action* scaleBy(float duration, float factor);
Action* scaleBy(float duration, float x, float y);
Action* rotateTo(float duration, float degrees);
Action* rotateBy(float duration, float degrees);
Action* fadeIn(float duration);  // always ends at 255
Action* fadeOut(float duration);
Action* fadeTo(float duration, uint8_t opacity);
Action* tintTo(float duration, Color3B color);
// Turns a card about its vertical axis; the end angle stays.
Action* orbit(float duration, float startDegrees, float deltaDegrees);
Action* animate(FrameAnimation* animation);
Action* progressTo(float duration, float percent);  // progress nodes and loading bars

// At once.
Action* call(std::function<void()> function);
Action* callWithNode(std::function<void(Node*)> function);
Action* show();
Action* hide();
Action* place(Vec2 position);
Action* removeSelf(bool cleanup = true);

// Easing: wraps one timed action; anything else is logged and runs as it is.
Action* easeIn(Action* action, float rate);
Action* easeOut(Action* action, float rate);
Action* easeInOut(Action* action, float rate);
Action* easeSineIn(Action* action);
Action* easeSineOut(Action* action);
Action* easeSineInOut(Action* action);
Action* easeBackIn(Action* action);
Action* easeBackOut(Action* action);
Action* easeBounceInOut(Action* action);
Action* easeElasticIn(Action* action, float period = 0.3f);
Action* easeElasticOut(Action* action, float period = 0.3f);

}  // namespace engine
