#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/DrawNodes.h"
#include "engine/Sprite.h"
#include "engine/Text.h"

// A bar that jumps to its new value at once; what was lost fades behind it.
class TopBar : public engine::Sprite {
public:
    // Without a background when that is empty.
    static TopBar* create(const std::string& background, const std::string& bar, engine::Vec2 offset,
                          bool withTrail, float trailTime);
    bool init(const std::string& background, const std::string& bar, engine::Vec2 offset, bool withTrail,
              float trailTime);
    void setPercentage(float percent, bool animate);
    float getPercentage() const { return m_pBar ? m_pBar->getPercent() : 0; }
    void fadeOut(float delay, float time);  // and away

private:
    engine::Ref<engine::ProgressNode> m_pBar;
    engine::Ref<engine::ProgressNode> m_pTrail;
    float m_fTrailTime = 0;
};

// Hit points and energy over a fighter's head.
class FighterTopBar : public engine::Node {
public:
    enum eType { eType_Own = 1, eType_Enemy = 2, eType_Lead = 3 };
    static FighterTopBar* create(int type, bool withTrail, float trailTime) {
        return engine::make<FighterTopBar>(type, withTrail, trailTime);
    }
    bool init(int type, bool withTrail, float trailTime);

    void setHpType(int type, bool withTrail, float trailTime);  // makes the bar anew, and full
    void setHpVisiable(bool visible);
    void setEnergVisiable(bool visible);
    void setHpPercentage(float percent, bool animate);
    void setEnergPercentage(float percent, bool animate);
    float getHpPercentage() const { return m_pHpBar ? m_pHpBar->getPercentage() : 0; }
    void fadeOut(float delay, float time);

private:
    engine::Ref<TopBar> m_pHpBar;
    engine::Ref<TopBar> m_pEnergyBar;
};

// One large value as many bars, one behind the other.
class MutiTopBar : public engine::Sprite {
public:
    static MutiTopBar* create(int64_t total, int count, bool world) {
        return engine::make<MutiTopBar>(total, count, world);
    }
    bool init(int64_t total, int count, bool world);
    // Tells which bar is the present one, from 1; nothing when all are full.
    void setCurrent(int64_t value, const std::function<void(int)>& onSegment, bool animate);
    int getSegmentCount() const { return int(m_vecSegment.size()); }
    void fadeOut(float delay, float time);

private:
    std::vector<int64_t> m_vecSegment;  // the first is the last one to be lost
    std::vector<TopBar*> m_vecBars;     // of each segment; from the 14th on they share those of the pool
    std::vector<engine::Ref<TopBar>> m_vecPool;
    engine::Ref<TopBar> m_pBase;
    bool m_bFirstUpdate = true;
};

// A boss at the top of the screen.
class BossTopBar : public engine::Node {
public:
    static BossTopBar* create(const std::string& name, const std::string& icon, int64_t hp, int count,
                              bool withTrail, float trailTime) {
        return engine::make<BossTopBar>(name, icon, hp, count, withTrail, trailTime);
    }
    bool init(const std::string& name, const std::string& icon, int64_t hp, int count, bool withTrail,
              float trailTime);
    void setCurrentHp(int64_t hp, bool animate);
    void setHpVisiable(bool visible);
    void setEnergVisiable(bool visible);
    void setEnergPercentage(float percent, bool animate);
    void fadeOut(float delay, float time);

private:
    engine::Ref<MutiTopBar> m_pHpBar;
    engine::Ref<TopBar> m_pEnergyBar;
    engine::Ref<engine::Text> m_pCountText;
};
