#pragma once

#include "logic/ai/BaseAI.h"

// A hero who looks for the nearest enemy and goes for him, wherever he is.
class HeroAI : public BaseAI {
public:
    void Move() override;
};
