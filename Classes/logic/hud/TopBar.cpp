/*
 * Shows a percentage as a progress picture, with an optional half-transparent copy of it as a
 * trail. setPercentage changes the main picture at once and lets the copy run to the same value
 * over the trail time, so the difference stays visible for a while.
 */
#include "logic/hud/TopBar.h"

#include "engine/Actions.h"

using engine::delay;
using engine::removeSelf;
using engine::sequence;

bool TopBar::init(const std::string& background, const std::string& bar, engine::Vec2 offset, bool withTrail,
                  float trailTime) {
    Sprite::init();
    if (!background.empty()) setTexture(background);
    setAnchorPoint({0, 0});
    setCascadeOpacity(true);
    m_pBar = addBar(bar, offset);
    if (!withTrail) return true;
    m_pTrail = addBar(bar, offset);
    m_pTrail->setOpacity(150);
    m_fTrailTime = trailTime;
    return true;
}

engine::ProgressNode* TopBar::addBar(const std::string& picture, engine::Vec2 offset) {
    engine::Sprite* sprite = engine::Sprite::create(picture);
    // A missing picture gives an empty sprite, so the bar still exists and can take values.
    engine::ProgressNode* bar = engine::ProgressNode::create(sprite ? sprite : engine::Sprite::create());
    bar->setAnchorPoint({0, 0});
    bar->setPosition(offset);
    addChild(bar);
    return bar;
}

void TopBar::setPercentage(float percent, bool animate) {
    m_pBar->setPercent(percent);
    if (!m_pTrail) return;
    // A new value ends the run to the former one; the trail goes on from where it stands.
    m_pTrail->stopAllActions();
    if (animate)
        m_pTrail->runAction(engine::progressTo(m_fTrailTime, percent));
    else
        m_pTrail->setPercent(percent);
}

void TopBar::fadeOut(float wait, float time) {
    runAction(sequence({delay(wait), engine::fadeOut(time), removeSelf()}));
}
