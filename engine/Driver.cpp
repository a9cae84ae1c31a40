/*
 * Sends scripted touches and keys straight to the Director's touch handling and to the Keyboard,
 * and lets time pass only through frames(), which steps the Director by m_frame. Waiting, tapping
 * and dragging are built from these parts. Director, Keyboard and Clock are shared by the whole
 * program, so constructor and destructor both reset them, and two Drivers must not live at once.
 */
#include "engine/Driver.h"

#include <cmath>

#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/Find.h"
#include "engine/Log.h"

namespace engine {

namespace {

// An arbitrary day, the same in every run: 1 June 2024, 12:00 UTC.
constexpr int64_t kStart = 1717243200LL * 1000000;

// Depth first, a parent before its children. An invisible node ends the search in its whole
// branch.
Node* firstVisible(Node* node, const std::string& name) {
    if (!node || !node->isVisible()) return nullptr;
    if (node->getName() == name) return node;
    for (const Ref<Node>& child : node->getChildren())
        if (Node* found = firstVisible(child, name)) return found;
    return nullptr;
}

// Fingers and focus are let go before the scene is taken away, and the pool is drained last, after
// all the other steps.
void clear() {
    Director& director = Director::get();
    director.touches().cancelAll();
    Keyboard::get().focus(nullptr);
    director.runScene(nullptr);
    director.scheduler().setTimeScale(1);
    director.resume();
    director.startAnimation();
    drainPool();
}

}  // namespace

Driver::Driver(float frame) : m_frame(frame) {
    clear();
    Clock::setScripted(kStart);
    Director::get().runScene(Node::create());
}

Driver::~Driver() {
    clear();
    Clock::setReal();
}

void Driver::frames(int count) {
    for (int i = 0; i < count; ++i)
        Director::get().step(m_frame, m_draws);
}

int Driver::framesIn(float seconds) const {
    // The small deduction absorbs rounding: 0.2 s at 1/30 s may come out a hair above 6 and must
    // not become 7 frames. 0.21 s gives 6.3 and so 7.
    return int(std::ceil(seconds / m_frame - 0.001f));
}

void Driver::wait(float seconds) {
    frames(framesIn(seconds));
}

bool Driver::waitUntil(const std::function<bool()>& condition, float seconds) {
    // The condition is checked before the first frame and again after the last. With time for two
    // frames it is asked up to three times; with 0 seconds, once without a step.
    for (int left = framesIn(seconds); !condition(); --left) {
        if (left <= 0) return false;
        frames();
    }
    return true;
}

Node* Driver::find(const std::string& name) const {
    return findNode(Director::get().getScene(), name);
}

Node* Driver::findVisible(const std::string& name) const {
    return firstVisible(Director::get().getScene(), name);
}

bool Driver::tap(const std::string& name) {
    Node* node = findVisible(name);
    if (!node) {
        log("tap: no visible node is called \"%s\"", name.c_str());
        return false;
    }
    Vec2 middle = node->toWorld(node->getMiddle());
    Director& director = Director::get();
    // A node can be visible and still lie off the screen or out of a touch's reach.
    if (!Rect({}, director.getVisibleSize()).contains(middle) || !director.touches().reaches(node, middle)) {
        log("tap: \"%s\" is outside the screen, or of the view around it", name.c_str());
        return false;
    }
    tap(middle);
    return true;
}

// The frame in between lets the program run while the finger is down; the last one lets it react
// to the release.
void Driver::tap(Vec2 position) {
    press(position);
    frames();
    release(position);
    frames();
}

void Driver::press(Vec2 position, int finger) {
    Director::get().touches().began(finger, position);
}

void Driver::move(Vec2 position, int finger) {
    Director::get().touches().moved(finger, position);
}

void Driver::release(Vec2 position, int finger) {
    Director::get().touches().ended(finger, position);
}

void Driver::drag(Vec2 from, Vec2 to, float seconds, int finger) {
    // At least one step, so that the division below never meets zero. With 0.2 s at 1/30 s, a way
    // of 60 is covered in six moves of 10, the last one exactly at the goal.
    int steps = std::max(1, framesIn(seconds));
    press(from, finger);
    for (int i = 1; i <= steps; ++i) {
        frames();
        move(from + (to - from) * (float(i) / steps), finger);
    }
    frames();
    release(to, finger);
    frames();
}

void Driver::key(Key key) {
    Keyboard::get().key(key);
}

void Driver::type(const std::string& utf8) {
    Keyboard::get().text(utf8);
}

bool Driver::capture(const std::string& pngPath) {
    return Director::get().capture(pngPath);
}

}  // namespace engine
