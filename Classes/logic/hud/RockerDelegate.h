#pragma once

#include "engine/Geometry.h"

// Whoever the joystick steers.
class RockerDelegate {
public:
    virtual ~RockerDelegate() = default;
    virtual void moveToPoint(engine::Vec2 offset) = 0;  // the way of each frame, in points
    virtual void beginControl() = 0;
    virtual void endControl() = 0;
};
