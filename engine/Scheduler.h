#pragma once

#include <functional>
#include <string>

#include "engine/Object.h"

namespace engine {

class Action;
class Node;
struct Schedule;

constexpr int kForever = -1;

// A frame that loads a window takes long. What began in it has not missed that time: its first step counts no
// more than the longest regular frame.
constexpr float kLongestFirstStep = 0.05f;

// Calls functions and updates in frame time. Nodes offer the operations that callers use (Node::schedule and
// others); this is their engine, held by the director. A node's functions run only while it is running and
// not paused, visible or not. A one-shot with delay 0 runs in the next frame even for a node that never was
// on screen. Functions may be added and removed at any time, also by the function that runs; what is added
// during an update begins with the next one.
class Scheduler {
public:
    Scheduler();
    ~Scheduler();

    // Multiplies the time of schedules, actions, skeletons and particles (slow motion); not
    // Application::tick.
    void setTimeScale(float scale) { m_timeScale = scale; }
    float getTimeScale() const { return m_timeScale; }

    // Runs one frame: first updates and schedules, then actions. `dt` is unscaled.
    void update(float dt);

    // Stops all actions that run at this moment, on any node, until they are resumed. Later ones run.
    void pauseRunningActions();
    void resumeRunningActions();

    // For actions made of others: false when a step of the action under way has stopped it, taken its node
    // off the screen or paused it. Instant steps still follow then, timed ones do not.
    bool mayGoOn(const Node* target) const;

private:
    friend class Node;
    struct Lists;

    void schedule(Node* node, const std::string& key, std::function<void(float)> function, float interval,
                  int repeat, float delay);
    void unschedule(Node* node, const std::string& key);
    void unscheduleAll(Node* node);
    bool isScheduled(const Node* node, const std::string& key) const;
    void setUpdates(Node* node, bool on);
    void runAction(Node* node, Action* action);
    void stopAction(Node* node, Action* action);
    void nodeDied(Node* node);
    void end(Schedule* schedule);

    void callSchedules(float dt, size_t count);
    void stepActions(float dt, size_t count);
    void closeGaps();

    Lists* m_lists;
    float m_timeScale = 1;
};

}  // namespace engine
