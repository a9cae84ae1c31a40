#pragma once

#include <string>

#include "engine/Text.h"
#include "logic/hud/MutiTopBar.h"

// A boss at the top of the screen: name, portrait, energy and his many bars of hit points.
class BossTopBar : public engine::Node {
public:
    static BossTopBar* create(const std::string& name, const std::string& icon, int64_t hp, int count,
                              bool withTrail, float trailTime) {
        return engine::make<BossTopBar>(name, icon, hp, count, withTrail, trailTime);
    }
    bool init(const std::string& name, const std::string& icon, int64_t hp, int count, bool withTrail,
              float trailTime);

    void setCurrentHp(int64_t hp, bool animate);
    void setHpVisiable(bool visible) { m_pHpBar->setVisible(visible); }
    void setEnergVisiable(bool visible) { m_pEnergyBar->setVisible(visible); }
    void setEnergPercentage(float percent, bool animate) { m_pEnergyBar->setPercentage(percent, animate); }
    void fadeOut(float delay, float time) { m_pHpBar->fadeOut(delay, time); }

private:
    engine::Ref<MutiTopBar> m_pHpBar;
    engine::Ref<TopBar> m_pEnergyBar;
    engine::Ref<engine::Text> m_pCountText;  // "X3": bars that are left
};
