/*
 * Puts a hit point bar above an energy bar for one fighter and fades them together. The hit point
 * bar is rebuilt when its type changes, while the energy bar is made once in init, which must run
 * before fadeOut.
 */
#include "logic/hud/FighterTopBar.h"

namespace {

constexpr char kOwn[] = "ql_resource/image/battlewiget/blood_bar_0.png";
constexpr char kEnemy[] = "ql_resource/image/battlewiget/blood_bar_1.png";
constexpr char kLead[] = "ql_resource/image/battlewiget/blood_bar_2.png";

}  // namespace

bool FighterTopBar::init(int type, bool withTrail, float trailTime) {
    setCascadeOpacity(true);
    makeHpBar(type == eType_Own ? kOwn : type == eType_Lead ? kLead : kEnemy, withTrail, trailTime);
    m_pEnergyBar =
        TopBar::create("ql_resource/image/battlewiget/energy_bar_bg.png",
                       "ql_resource/image/battlewiget/energy_bar.png", {1, 0}, withTrail, trailTime);
    m_pEnergyBar->setPosition(-34, 20);
    addChild(m_pEnergyBar);
    return true;
}

void FighterTopBar::setHpType(int type, bool withTrail, float trailTime) {
    makeHpBar(type == eType_Own ? kOwn : kEnemy, withTrail, trailTime);
}

void FighterTopBar::makeHpBar(const char* picture, bool withTrail, float trailTime) {
    // Setting the type again replaces the bar, so the old one has to leave the node first or both
    // would be drawn.
    if (m_pHpBar) m_pHpBar->removeFromParent();
    m_pHpBar = TopBar::create("ql_resource/image/battlewiget/blood_bar_bg.png", picture, {1, 2}, withTrail,
                              trailTime);
    m_pHpBar->setPosition(-34, 23);
    // A new bar starts full without animation; after setHpType the caller has to set the real
    // value again.
    m_pHpBar->setPercentage(100, false);
    addChild(m_pHpBar);
}

void FighterTopBar::fadeOut(float delay, float time) {
    m_pHpBar->fadeOut(delay, time);
    m_pEnergyBar->fadeOut(delay, time);
}
