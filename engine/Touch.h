#pragma once

#include <set>
#include <vector>

#include "engine/Callback.h"
#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

// The numbers are the ones that widget callbacks receive.
enum class TouchPhase { Began = 0, Moved = 1, Ended = 2, Cancelled = 3 };

// One finger on the screen, in world coordinates (design points).
struct Touch {
    int finger = 0;  // stays the same from began to ended
    Vec2 start;
    Vec2 previous;
    Vec2 position;
};

// What a layer listens with: give it to Node::addTouchListener. It hears touches while its node is on screen,
// in one order with the widgets, topmost drawn first.
class TouchListener : public Object {
public:
    static TouchListener* create() { return make<TouchListener>(); }
    bool init() { return true; }

    // One by one: a finger belongs to the listener when `began` answers true; the other three follow only
    // then.
    Callback<bool(const Touch&)> began;
    Callback<void(const Touch&)> moved;
    Callback<void(const Touch&)> ended;
    Callback<void(const Touch&)> cancelled;
    // A claimed touch goes no further down when this is set.
    bool swallow = false;

    // All fingers of a frame at once, never swallowing. Comes with the next frame.
    Callback<void(TouchPhase, const std::vector<Touch>&)> all;

    bool enabled = true;

private:
    friend class Node;
    std::set<int> m_fingers;  // those that belong to it
};

}  // namespace engine
