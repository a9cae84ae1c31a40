/*
 * Switches a building between rest, pressed and locked by changing its effects, plates and
 * opacity. The button and labelPlate must be set before these methods run, while the effects,
 * text, lit plate and lock may be null. showPressed handles the building and passes the name on to
 * lightName.
 */
#include "windows/lobby/LobbyWindow/ButtonItem.h"

#include "ui/AnimationEx.h"

using namespace engine;

static const Color3B kNameColor{90, 206, 255};
static const Color3B kNameColorPressed{222, 254, 255};

// Only x is tested, so {-1, 20} means the middle as well.
Vec2 ButtonItem::place(Vec2 position) const {
    Size size = button->getContentSize();
    return position.x == -1 ? Vec2(size.width * 0.5f, size.height * 0.5f) : position;
}

void ButtonItem::addLabelOn() {
    labelPlateOn = ImageView::create("lobby_diban_zhujiemian_04_on.png", TextureSource::Frame);
    if (!labelPlateOn) return;
    labelPlateOn->setPosition(labelPlate->getPosition());
    labelPlateOn->setVisible(false);
    labelPlate->getParent()->addChild(labelPlateOn, 0);
}

Node* ButtonItem::addEffect(int effectId, Vec2 position) const {
    Action* play = nullptr;
    Node* effect = CreateEffectBody(effectId, false, &play);
    if (!effect) return nullptr;
    effect->setPosition(place(position));
    button->addChild(effect);
    // The action starts only once the effect hangs on the button.
    if (play) effect->runAction(play);
    return effect;
}

void ButtonItem::applyBtnEffect(int normalId, int pressedId, Vec2 position) {
    if (normalId > 0) normalEffect = addEffect(normalId, position);
    if (pressedId > 0) pressedEffect = addEffect(pressedId, position);
    if (pressedEffect) pressedEffect->setVisible(false);
}

void ButtonItem::addBuildMask(const std::string& picture) {
    masked = true;
    labelPlate->setVisible(true);
    if (labelText) labelText->setVisible(false);
    lock = ImageView::create(picture);
    if (!lock) return;
    lock->setPosition(place({-1, -1}));
    button->addChild(lock, 100);
}

void ButtonItem::removeBuildMask() {
    masked = false;
    if (labelText) labelText->setVisible(true);
    if (lock) lock->removeFromParent();
    lock = nullptr;
}

void ButtonItem::showPressed(bool pressed) const {
    button->setScale(pressed ? 0.97f : 1);
    if (normalEffect) {
        // Without a pressed effect the button's own picture takes that part: opaque under the
        // finger, invisible at rest. Without a normal effect only the scale and the name change.
        if (pressedEffect)
            pressedEffect->setVisible(pressed);
        else
            button->setOpacity(pressed ? 255 : 0);
        if (hidesWhenPressed) normalEffect->setVisible(!pressed);
    }
    lightName(pressed);
}

void ButtonItem::lightName(bool pressed) const {
    // A locked building keeps its plate as it is, since its text is hidden.
    if (masked) return;
    labelPlate->setOpacity(pressed ? 0 : 255);
    if (labelPlateOn) labelPlateOn->setVisible(pressed);
    if (labelText) labelText->setColor(pressed ? kNameColorPressed : kNameColor);
}
