#pragma once

#include "engine/Geometry.h"

class FighterObject;

// A frame of walking.
class BaseMoveController {
public:
    enum eDirecton { eDirecton_Left = 1, eDirecton_Right = 2, eDirecton_Up = 3, eDirecton_Down = 4 };

    static void BaseMove(FighterObject& fighter, eDirecton direction);
    static void BaseMoveTo(FighterObject& fighter, engine::Vec2 point);  // may overshoot by less than a step
};
