#pragma once

#include "logic/ai/BaseAI.h"

// A hero who guards a post in tower defence. He never goes for enemies beyond the heroes' limit.
class HeroAI_TowerDefence : public BaseAI {
public:
    void Move() override;
    bool IsInDiscoverRange();
};
