#pragma once

#include <string>

#include "engine/DrawNodes.h"
#include "engine/Sprite.h"

// A bar that jumps to its new value at once; what was lost fades behind it.
class TopBar : public engine::Sprite {
public:
    // Without a background when that is empty.
    static TopBar* create(const std::string& background, const std::string& bar, engine::Vec2 offset,
                          bool withTrail, float trailTime) {
        return engine::make<TopBar>(background, bar, offset, withTrail, trailTime);
    }
    bool init(const std::string& background, const std::string& bar, engine::Vec2 offset, bool withTrail,
              float trailTime);
    void setPercentage(float percent, bool animate);
    float getPercentage() const { return m_pBar->getPercent(); }
    void fadeOut(float delay, float time);  // and away

private:
    engine::ProgressNode* addBar(const std::string& picture, engine::Vec2 offset);

    engine::Ref<engine::ProgressNode> m_pBar;
    engine::Ref<engine::ProgressNode> m_pTrail;  // may be null
    float m_fTrailTime = 0;
};
