#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "logic/hud/TopBar.h"

// One large value as many bars, one behind the other. There are never more than 13 nodes, however many bars
// there are: their colours repeat.
class MutiTopBar : public engine::Sprite {
public:
    // `world`: the broad bars of the world boss.
    static MutiTopBar* create(int64_t total, int count, bool world) {
        return engine::make<MutiTopBar>(total, count, world);
    }
    bool init(int64_t total, int count, bool world);

    // Tells which bar is the present one, from 1; nothing when all of them are full.
    void setCurrent(int64_t value, const std::function<void(int)>& onSegment, bool animate);
    void fadeOut(float delay, float time);

private:
    TopBar* barOf(size_t segment) const;

    std::vector<int64_t> m_vecSegment;  // the first one is lost last
    engine::Ref<TopBar> m_pBase;
    std::vector<engine::Ref<TopBar>> m_vecPool;
};
