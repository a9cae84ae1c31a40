#pragma once

#include "logic/ai/HeroAI.h"

// The lead's: how far he looks for enemies by himself depends on what the player has switched on.
class PlayerAI : public HeroAI {
public:
    bool IsInDiscoverRange();
};
