#pragma once

#include "base/Singleton.h"

// Keeps the place of the tutorial. It never begins yet.
class GuideSystem : public vestra_win::Singleton<GuideSystem> {
public:
    bool Init();
    void Tick() {}
    void Destroy() {}
};
