#pragma once

#include "logic/hud/TopBar.h"

// Hit points and energy over a fighter's head.
class FighterTopBar : public engine::Node {
public:
    enum eType { eType_Own = 1, eType_Enemy = 2, eType_Lead = 3 };
    static FighterTopBar* create(int type, bool withTrail, float trailTime) {
        return engine::make<FighterTopBar>(type, withTrail, trailTime);
    }
    bool init(int type, bool withTrail, float trailTime);

    // Makes the bar anew, and full. A lead's looks like an enemy's here: he gets his own when it is created.
    void setHpType(int type, bool withTrail, float trailTime);
    void setHpVisiable(bool visible) { m_pHpBar->setVisible(visible); }
    void setEnergVisiable(bool visible) { m_pEnergyBar->setVisible(visible); }
    void setHpPercentage(float percent, bool animate) { m_pHpBar->setPercentage(percent, animate); }
    void setEnergPercentage(float percent, bool animate) { m_pEnergyBar->setPercentage(percent, animate); }
    void fadeOut(float delay, float time);

private:
    void makeHpBar(const char* picture, bool withTrail, float trailTime);

    engine::Ref<TopBar> m_pHpBar;
    engine::Ref<TopBar> m_pEnergyBar;
};
