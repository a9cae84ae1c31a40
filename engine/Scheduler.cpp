#include "engine/Scheduler.h"

#include <vector>

#include "engine/Actions.h"
#include "engine/Log.h"
#include "engine/Node.h"

namespace engine {

namespace {

// Sums of frame times are a little off: what is due within this time is due now.
constexpr double kRounding = 1e-5;

}  // namespace

// A function of a node. Lives until the end of the update in which it ended, since it may be running.
struct Schedule {
    Node* node;  // null: ended
    Schedule* previous;
    Schedule* next;
    std::string key;
    std::function<void(float)> function;
    double elapsed = 0;
    double late = 0;  // the share of `elapsed` that lay before the last call
    double due;       // the next call comes when so much has elapsed
    double interval;
    int callsLeft;
    bool first = true;
    bool delayed;    // its first call comes after a delay of its own
    bool offScreen;  // runs although its node is not on screen
};

struct Scheduler::Lists {
    struct Running {
        Node* node;
        Action* action;  // owned; null: ended
        bool started;
        bool paused;
    };

    // In order of arrival. Ended ones leave a gap that is closed after the update.
    std::vector<Running> actions;
    std::vector<Schedule*> schedules;
    std::vector<Node*> updates;
    bool gaps = false;
    bool updating = false;

    Action* current = nullptr;
    bool currentStopped = false;
};

Scheduler::Scheduler() : m_lists(new Lists) {}

Scheduler::~Scheduler() {
    delete m_lists;
}

void Scheduler::update(float dt) {
    Lists& lists = *m_lists;
    if (lists.updating) {
        log("Scheduler: a frame cannot run inside another one");
        return;
    }
    lists.updating = true;
    dt *= m_timeScale;
    const size_t updates = lists.updates.size();
    const size_t schedules = lists.schedules.size();
    const size_t actions = lists.actions.size();

    for (size_t i = 0; i < updates; ++i) {
        Node* node = lists.updates[i];
        if (!node || !node->isTimeRunning()) continue;
        node->retain();
        node->update(dt);
        node->release();
    }
    callSchedules(dt, schedules);
    stepActions(dt, actions);

    lists.updating = false;
    if (lists.gaps) closeGaps();
}

// Schedules

void Scheduler::schedule(Node* node, const std::string& key, std::function<void(float)> function,
                         float interval, int repeat, float delay) {
    for (Schedule* known = node->m_schedules; known; known = known->next) {
        if (known->key != key) continue;
        known->interval = interval;
        if (!known->delayed) known->due = interval;
        return;
    }
    auto* added = new Schedule;
    added->node = node;
    added->previous = nullptr;
    added->next = node->m_schedules;
    if (added->next) added->next->previous = added;
    node->m_schedules = added;
    added->key = key;
    added->function = std::move(function);
    added->interval = interval;
    added->delayed = delay > 0;
    added->due = added->delayed ? delay : interval;
    added->callsLeft = repeat < 0 ? kForever : repeat + 1;
    added->offScreen = repeat == 0 && added->due <= 0 && !node->m_running;
    m_lists->schedules.push_back(added);
}

void Scheduler::end(Schedule* schedule) {
    if (schedule->previous)
        schedule->previous->next = schedule->next;
    else
        schedule->node->m_schedules = schedule->next;
    if (schedule->next) schedule->next->previous = schedule->previous;
    schedule->node = nullptr;
    m_lists->gaps = true;
    // It may hold objects that should not wait for the next frame; but it may also be running.
    if (!m_lists->updating) std::exchange(schedule->function, nullptr);
}

void Scheduler::unschedule(Node* node, const std::string& key) {
    Ref<Node> kept = node;  // the function may hold the last reference
    for (Schedule* schedule = node->m_schedules; schedule; schedule = schedule->next) {
        if (schedule->key != key) continue;
        end(schedule);
        return;
    }
}

void Scheduler::unscheduleAll(Node* node) {
    if (!node->m_schedules) return;
    Ref<Node> kept = node;
    while (node->m_schedules)
        end(node->m_schedules);
}

bool Scheduler::isScheduled(const Node* node, const std::string& key) const {
    for (const Schedule* schedule = node->m_schedules; schedule; schedule = schedule->next)
        if (schedule->key == key) return true;
    return false;
}

void Scheduler::callSchedules(float dt, size_t count) {
    for (size_t i = 0; i < count; ++i) {
        Schedule* schedule = m_lists->schedules[i];
        Node* node = schedule->node;
        if (!node || node->isPaused() || !(node->m_running || schedule->offScreen)) continue;
        schedule->elapsed += schedule->first ? std::min(dt, kLongestFirstStep) : dt;
        schedule->first = false;
        if (schedule->elapsed + kRounding < schedule->due) continue;

        // Never more than one call in a frame: what is due several times over is late, not owed.
        float passed = float(schedule->elapsed - schedule->late);
        schedule->elapsed -= schedule->due;
        if (schedule->elapsed >= schedule->interval) schedule->elapsed = 0;
        schedule->late = schedule->elapsed;
        schedule->due = schedule->interval;
        schedule->delayed = false;

        node->retain();
        // Gone before its last call, so that the function may schedule itself again.
        if (schedule->callsLeft > 0 && --schedule->callsLeft == 0) end(schedule);
        schedule->function(passed);
        node->release();
    }
}

// Updates

void Scheduler::setUpdates(Node* node, bool on) {
    if (on == (node->m_updateSlot >= 0)) return;
    if (on) {
        node->m_updateSlot = int(m_lists->updates.size());
        m_lists->updates.push_back(node);
        return;
    }
    m_lists->updates[node->m_updateSlot] = nullptr;
    node->m_updateSlot = -1;
    m_lists->gaps = true;
}

// Actions

void Scheduler::runAction(Node* node, Action* action) {
    action->retain();
    if (action->m_slot >= 0) stopAction(m_lists->actions[action->m_slot].node, action);
    action->m_slot = int(m_lists->actions.size());
    action->m_previous = nullptr;
    action->m_next = node->m_actions;
    if (action->m_next) action->m_next->m_previous = action;
    node->m_actions = action;
    m_lists->actions.push_back({node, action, false, false});
}

void Scheduler::stopAction(Node* node, Action* action) {
    if (!action || action->m_slot < 0) return;
    Lists::Running& running = m_lists->actions[action->m_slot];
    if (running.node != node) return;
    bool started = running.started;
    running = {nullptr, nullptr, false, false};
    m_lists->gaps = true;
    action->m_slot = -1;
    if (action->m_previous)
        action->m_previous->m_next = action->m_next;
    else
        node->m_actions = action->m_next;
    if (action->m_next) action->m_next->m_previous = action->m_previous;
    action->m_previous = action->m_next = nullptr;

    // One that stops itself still needs its node until its step returns.
    if (action == m_lists->current)
        m_lists->currentStopped = true;
    else if (started)
        action->stop();
    action->release();
}

void Scheduler::stepActions(float dt, size_t count) {
    Lists& lists = *m_lists;
    for (size_t i = 0; i < count; ++i) {
        Lists::Running& running = lists.actions[i];  // valid until the action is called
        Action* action = running.action;
        if (!action || running.paused || !running.node->isTimeRunning()) continue;
        Node* node = running.node;
        bool first = !running.started;
        running.started = true;

        node->retain();
        action->retain();
        lists.current = action;
        lists.currentStopped = false;
        if (first) action->start(node);
        if (!lists.currentStopped) action->step(first ? std::min(dt, kLongestFirstStep) : dt);
        lists.current = nullptr;
        if (lists.currentStopped)
            action->stop();
        else if (action->isDone())
            stopAction(node, action);
        action->release();
        node->release();
    }
    lists.currentStopped = false;
}

bool Scheduler::mayGoOn(const Node* target) const {
    return !m_lists->current || (!m_lists->currentStopped && target && target->isTimeRunning());
}

void Scheduler::pauseRunningActions() {
    for (Lists::Running& running : m_lists->actions)
        running.paused = true;
}

void Scheduler::resumeRunningActions() {
    for (Lists::Running& running : m_lists->actions)
        running.paused = false;
}

// Housekeeping

void Scheduler::nodeDied(Node* node) {
    setUpdates(node, false);
    unscheduleAll(node);
    // Its derived part is gone already: the actions must not touch it any more.
    while (Action* action = node->m_actions) {
        m_lists->actions[action->m_slot].started = false;
        action->targetDied();
        stopAction(node, action);
    }
}

void Scheduler::closeGaps() {
    Lists& lists = *m_lists;
    lists.gaps = false;

    size_t kept = 0;
    for (const Lists::Running& running : lists.actions) {
        if (!running.action) continue;
        running.action->m_slot = int(kept);
        lists.actions[kept++] = running;
    }
    lists.actions.resize(kept);

    kept = 0;
    for (Node* node : lists.updates) {
        if (!node) continue;
        node->m_updateSlot = int(kept);
        lists.updates[kept++] = node;
    }
    lists.updates.resize(kept);

    // Functions may hold the last reference to a node, whose end comes back here: first the lists, then they.
    std::vector<Schedule*> ended;
    kept = 0;
    for (Schedule* schedule : lists.schedules) {
        if (schedule->node)
            lists.schedules[kept++] = schedule;
        else
            ended.push_back(schedule);
    }
    lists.schedules.resize(kept);
    for (Schedule* schedule : ended)
        delete schedule;
}

}  // namespace engine
