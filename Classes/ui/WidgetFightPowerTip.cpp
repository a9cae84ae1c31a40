/*
 * Plays a short effect over the current scene with a given number drawn into it. ShowTip reads the
 * effect file, and a member handler swaps the texture of one named sprite for a picture of the
 * digits. The effect then hangs under one shared root node, which is made when there is none, is
 * known through a weak pointer and leaves the scene after its last effect.
 */
#include "ui/WidgetFightPowerTip.h"

#include "base/StringHelpers.h"
#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/EffectFile.h"
#include "engine/Log.h"

using namespace engine;

namespace {

constexpr int kOrder = 4500;  // as other tips
constexpr float kSeconds = 1.66f;
const char* const kEffect = "ql_resource/effect/ui/public_zhanlitisheng_01.effect";
const char* const kNumberSprite = "mFighterNumSprite";  // the part of the effect that shows the number

// All digits side by side; the one is narrower.
const char* const kStrip = "ql_resource/ui/font/zhandouli_shuzi.png";
constexpr float kHeight = 36;
float widthOf(int digit) {
    return digit == 1 ? 20 : 28;
}
// Adds up the widths of the digits before this one in the strip: 1 starts at 28, 2 at 28 + 20 =
// 48, 3 at 76.
float startOf(int digit) {
    return digit == 0 ? 0 : startOf(digit - 1) + widthOf(digit - 1);
}

Texture2D* draw(int number) {
    Texture2D* strip = TextureCache::get().load(kStrip);
    if (!strip) return nullptr;
    std::string digits = utility::to_string(number);
    float width = 0;
    // Needs a number without a sign, since a minus would be taken for a digit. ShowTip turns away
    // 0 and less.
    for (char digit : digits)
        width += widthOf(digit - '0');
    Ref<RenderTexture> picture = RenderTexture::create(int(width), int(kHeight));
    // The drawing waits for whenComplete, so the texture may be returned before it has its digits.
    // The captured references keep picture and strip alive until then.
    TextureCache::get().whenComplete([picture, digits, strip = Ref<Texture2D>(strip)] {
        picture->begin({0, 0, 0, 0});
        float x = 0;
        for (char letter : digits) {
            int digit = letter - '0';
            auto* sprite = Sprite::createWithTexture(strip, Rect(startOf(digit), 0, widthOf(digit), kHeight));
            sprite->setAnchorPoint({0, 0});
            sprite->setPosition(x, 0);
            picture->draw(sprite);
            x += widthOf(digit);
        }
        picture->end();
    });
    return picture->getTexture();
}

bool showNumber(Node* node, int number) {
    auto* sprite = dynamic_cast<Sprite*>(node);
    if (!sprite) {
        log("%s: %s is no sprite", kEffect, kNumberSprite);
        return false;
    }
    Texture2D* picture = draw(number);
    if (!picture) return false;
    sprite->setTexture(picture);
    sprite->setFlipY(true);  // what was drawn into a texture is upside down
    return true;
}

}  // namespace

Weak<WidgetFightPowerTip> WidgetFightPowerTip::ms_pInstance;

void WidgetFightPowerTip::ShowTip(int power) {
    Node* scene = Director::get().getScene();
    if (power <= 0 || !scene) return;

    EffectReader reader("ql_resource/effect/image/");
    reader.registerClass("WidgetFightPowerTipEffect", [] { return Node::create(); });
    reader.setMemberHandler([power](int, const std::string& name, Node* node) {
        return name == kNumberSprite && showNumber(node, power);
    });
    EffectNode* effect = reader.read(kEffect);
    if (!effect) return;

    if (!ms_pInstance) {
        ms_pInstance = make<WidgetFightPowerTip>();
        Size screen = Director::get().getVisibleSize();
        ms_pInstance->setPosition(screen.width / 2, screen.height / 2);
        scene->addChild(ms_pInstance, kOrder);
    }
    WidgetFightPowerTip* root = ms_pInstance;
    root->addChild(effect);
    // removeSelf stands before the call so that this effect no longer counts as a child. While
    // another effect is playing, the root stays.
    effect->runAction(sequence({delay(kSeconds), removeSelf(), call([root] {
                                    if (root->getChildrenCount() == 0) root->removeFromParent();
                                })}));
}
