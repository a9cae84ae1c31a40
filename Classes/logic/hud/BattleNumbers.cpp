/*
 * Makes the pictures and numbers that fly up from fighters, and the action that throws a dead one
 * at the screen. createBattleNum picks a row of looks by kind and a side of it by the sign of the
 * value, joins word and number under one sprite and starts FlyUp on it. FlyUp works out scale,
 * height and opacity from the elapsed time and removes the sprite at its end. The death action is
 * only returned, for the caller to run.
 */
#include "logic/hud/BattleNumbers.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/Random.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "systems/EngineSystem.h"

namespace {

constexpr int kTopmost = 2147483646;

// What a kind looks like: a word, a number behind it, or both. Either depends on what the number means.
struct Look {
    const char* pictureBad;
    const char* pictureGood;
    const char* fontBad;
    const char* fontGood;
};
// Rows are indexed by eBattleNum, so both must keep the same order. A row has both pictures or
// neither, because the layout below tests just one of them.
constexpr Look kLooks[] = {
    {nullptr, nullptr, "ql_resource/ui/font/hp_jian_little.fnt", "ql_resource/ui/font/hp_jia_little.fnt"},
    {"ql_resource/ui/font/hong-baoji.png", "ql_resource/ui/font/lv-baoji.png",
     "ql_resource/ui/font/hp_jian_big.fnt", "ql_resource/ui/font/hp_jia_big.fnt"},
    {"ql_resource/ui/font/hong-pojia.png", "ql_resource/ui/font/hong-pojia.png",
     "ql_resource/ui/font/hp_jian_little.fnt", "ql_resource/ui/font/hp_jian_little.fnt"},
    {"ql_resource/ui/font/lv-shanbi.png", "ql_resource/ui/font/lv-shanbi.png", nullptr, nullptr},
    {"ql_resource/ui/font/xishou.png", "ql_resource/ui/font/xishou.png",
     "ql_resource/ui/font/hp_xishou_little.fnt", "ql_resource/ui/font/hp_xishou_little.fnt"},
    {"ql_resource/ui/font/mianyiwuli.png", "ql_resource/ui/font/mianyiwuli.png", nullptr, nullptr},
    {"ql_resource/ui/font/mianyimofa.png", "ql_resource/ui/font/mianyimofa.png", nullptr, nullptr},
    {"ql_resource/ui/font/hong-baoji.png", "ql_resource/ui/font/lv-baoji.png",
     "ql_resource/ui/font/hp_jia_big.fnt", "ql_resource/ui/font/hp_jian_big.fnt"},
    {"ql_resource/ui/font/daduan.png", "ql_resource/ui/font/daduan.png", nullptr, nullptr},
};

engine::Sprite* spriteOf(const char* picture) {
    engine::Sprite* sprite = picture ? engine::Sprite::create(picture) : nullptr;
    // An empty sprite stands in for no picture, so that the number still has a parent to move and
    // fade with.
    return sprite ? sprite : engine::Sprite::create();
}

// Jumps at the player, then rises and fades away. One action in place of seven: an area full of fighters may
// be struck in one frame.
class FlyUp : public engine::IntervalAction {
public:
    void start(engine::Node* target) override {
        IntervalAction::start(target);
        m_from = target->getPosition();
    }
    void step(float dt) override {
        IntervalAction::step(dt);
        if (isDone()) m_target->removeFromParent();
    }
    void update(float progress) override {
        // Over 0.7 seconds the scale goes from 0.5 to 1.5 in the first 0.1 and back to 1 by 0.2.
        // The remaining 0.5 lift it by 80 while it fades: at 0.45 it is 40 up and half
        // transparent. The duration must exceed 0.2, or the division for the rise breaks down.
        const float seconds = progress * getDuration();
        const float rise = std::max(0.0f, (seconds - 2 * kJump) / (getDuration() - 2 * kJump));
        if (seconds < kJump)
            m_target->setScale(0.5f + seconds / kJump);
        else
            m_target->setScale(std::max(1.0f, 2 - seconds / kJump / 2));
        m_target->setPosition(m_from + engine::Vec2(0, 80 * rise));
        m_target->setOpacity(uint8_t(std::lround(255 * (1 - rise))));
    }

private:
    static constexpr float kJump = 0.1f;
    engine::Vec2 m_from;
};

void flyUp(engine::Sprite& sprite) {
    // Lets the number, a child, fade along with the sprite.
    sprite.setCascadeOpacity(true);
    // The same scale that update begins with, so it can't show at full size first.
    sprite.setScale(0.5f);
    sprite.runAction(engine::make<FlyUp>(0.7f));
}

}  // namespace

engine::Node* createBattleNum(int kind, int value) {
    // An unknown kind is shown as a normal number.
    const Look& look = kLooks[kind >= 0 && kind < int(std::size(kLooks)) ? kind : eBattleNum_Normal];
    engine::Sprite* sprite = spriteOf(value < 0 ? look.pictureBad : look.pictureGood);
    if (const char* font = value > 0 ? look.fontGood : look.fontBad) {
        // Only the font tells loss from gain, as the sign is dropped. Widening first matters for
        // the smallest int, whose absolute value doesn't fit in an int.
        engine::BitmapText* number =
            engine::BitmapText::create(std::to_string(std::abs(int64_t(value))), font);
        if (look.pictureBad) {
            sprite->setAnchorPoint({0, 0});
            number->setAnchorPoint({0, 0});
            const engine::Size size = sprite->getContentSize();
            // To the right of the word with a gap of 10, centred on its height and raised by 6: a
            // word 40 high and a number 30 high give y = 11.
            number->setPosition(size.width + 10, (size.height - number->getContentSize().height) / 2 + 6);
        } else {
            number->setAnchorPoint({0.5f, 0.5f});
        }
        sprite->addChild(number);
    }
    flyUp(*sprite);
    return sprite;
}

engine::Node* createFlyOutSp(const std::string& picture) {
    engine::Sprite* sprite = engine::Sprite::create(picture);
    if (!sprite) return nullptr;
    sprite->setAnchorPoint({0, 0});
    flyUp(*sprite);
    return sprite;
}

engine::Action* createDeathFlySeq(engine::Node* node) {
    using vestra_win::Random;
    // Where he hits the glass.
    if (engine::FrameAnimation* crack = EngineSystem::m_pMySelf->GetAnimtionByName("fanwei")) {
        engine::Sprite* mark = engine::Sprite::create();
        // The mark joins the scene at once, not when the returned action runs, so the node must
        // already be in its place. Its delay matches the half second of flight.
        mark->setPosition(node->toWorldFromAnchor({}));
        engine::Director::get().getScene()->addChild(mark, kTopmost, kTopmost);
        mark->runAction(
            engine::sequence({engine::delay(0.5f), engine::animate(crack), engine::removeSelf()}));
    }
    const engine::Vec2 way(float(Random::rand() % 100), float(Random::rand() % 100));
    // The fall takes longer from higher up, at the same average speed: y 340 and a window height
    // of 960 give 1300, so 1 second.
    const float depth = node->getPositionY() + engine::Director::get().getWinSize().height;
    return engine::sequence(
        {engine::spawn({engine::scaleTo(0.5f, 2), engine::moveBy(0.5f, way), engine::rotateBy(0.5f, 720)}),
         engine::delay(0.4f), engine::easeOut(engine::moveBy(depth / 1300, {0, -depth}), 0.4f)});
}
