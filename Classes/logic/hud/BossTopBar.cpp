/*
 * Puts a boss's health bar, energy bar, name, portrait and count of remaining health segments
 * together on one frame. init builds the parts once, and setCurrentHp then drives the health bar,
 * which reports its segment back for the count.
 */
#include "logic/hud/BossTopBar.h"

bool BossTopBar::init(const std::string& name, const std::string& icon, int64_t hp, int count, bool withTrail,
                      float trailTime) {
    setCascadeOpacity(true);
    engine::Sprite* frame = engine::Sprite::create("ql_resource/image/battlewiget/diban_zhandou_04.png");
    // The other parts hang on the frame, so an empty sprite replaces a missing picture.
    if (!frame) frame = engine::Sprite::create();
    frame->setCascadeOpacity(true);
    frame->setPosition(120, 0);
    addChild(frame);
    const auto add = [frame](engine::Node* part, float x, float y) {
        part->setPosition(x, y);
        frame->addChild(part);
    };

    m_pHpBar = MutiTopBar::create(hp, count, false);
    // No callback here, since the count text doesn't exist yet.
    m_pHpBar->setCurrent(0, nullptr, true);
    add(m_pHpBar, 2, 31);
    m_pEnergyBar = TopBar::create("", "ql_resource/image/battlewiget/nuqi.png", {1, 0}, withTrail, trailTime);
    add(m_pEnergyBar, 210, 20);
    m_pHpBar->setRotation(30);  // their pictures rise
    m_pEnergyBar->setRotation(30);
    // The bars have every colour, and what is behind the name too.
    const auto addText = [&add](const std::string& words, float x, float y) {
        engine::Text* text = engine::Text::create(words);
        text->setOutline({42, 27, 69, 255}, 2);
        add(text, x, y);
        return text;
    };
    addText(name, 204, 62);
    m_pCountText = addText("X" + std::to_string(count), 210, 40);
    // Without a portrait picture the bar still works.
    if (engine::Sprite* portrait = engine::Sprite::create(icon)) add(portrait, 469, 39);
    return true;
}

void BossTopBar::setCurrentHp(int64_t hp, bool animate) {
    // The bar calls back with the segment, so the text follows the bar instead of being computed
    // from hp here.
    m_pHpBar->setCurrent(
        hp, [this](int segment) { m_pCountText->setString("X" + std::to_string(segment)); }, animate);
}
