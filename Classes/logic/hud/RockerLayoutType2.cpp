/*
 * Turns touches on a panel into steering offsets for a delegate. A touch moves the base under the
 * finger and begins control, each movement sends an offset no longer than the radius, and the end
 * of the touch puts everything back and ends control. Without a delegate the pictures still move.
 */
#include "logic/hud/RockerLayoutType2.h"

#include "engine/Config.h"

using engine::TouchPhase;
using engine::Vec2;

bool RockerLayoutType2::init(engine::Rect area) {
    Panel::init();
    setName("ControlLayout");
    setAnchorPoint({0, 0});
    setContentSize({area.width, area.height});
    setPosition(area.x, area.y);
    setTouchEnabled(true);

    const engine::Config& config = engine::Config::get();
    m_fRadius = config.getFloat("rocker.init.radius", 70);
    m_InitPos = {config.getFloat("rocker.init.pos.x", 150), config.getFloat("rocker.init.pos.y", 140)};
    m_pBg = engine::ImageView::create("ql_resource/image/battlewiget/control_dise.png");
    m_pBg->setName("m_pBg");
    addChild(m_pBg);
    m_pKnob = engine::ImageView::create("ql_resource/image/battlewiget/control_anniu.png");
    m_pKnob->setName("HeroSkill");
    m_pBg->addChild(m_pKnob);
    rest();
    setTouchHandler([this](engine::Widget*, TouchPhase phase) { touch(phase); });
    return true;
}

void RockerLayoutType2::rest() {
    m_pBg->setPosition(m_InitPos);
    m_pKnob->setPosition(Vec2(m_pBg->getContentSize().width, m_pBg->getContentSize().height) / 2);
}

void RockerLayoutType2::touch(TouchPhase phase) {
    if (phase == TouchPhase::Began) {
        m_pBg->setPosition(toLocal(getTouchBeganPosition()));
        if (m_pDelegate) m_pDelegate->beginControl();
    } else if (phase == TouchPhase::Moved) {
        const Vec2 centre = Vec2(m_pBg->getContentSize().width, m_pBg->getContentSize().height) / 2;
        // Measured in the base's own coordinates, in which the knob is placed too.
        Vec2 offset = m_pBg->toLocal(getTouchMovePosition()) - centre;
        const float length = offset.length();
        // With a radius of 70 and the finger 100 to the right, the knob stays at 70 and the base
        // moves on by 30, which brings the knob under the finger again.
        if (length > m_fRadius) {
            const Vec2 reach = offset * (m_fRadius / length);
            m_pBg->setPosition(m_pBg->getPosition() + offset - reach);
            offset = reach;
        }
        m_pKnob->setPosition(centre + offset);
        if (m_pDelegate) m_pDelegate->moveToPoint(offset);
    } else {
        // Reached by every phase other than Began and Moved, so control can't outlast the touch.
        rest();
        if (m_pDelegate) m_pDelegate->endControl();
    }
}
