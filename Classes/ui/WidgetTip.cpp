#include "ui/WidgetTip.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "engine/Text.h"

using namespace engine;

namespace {

constexpr int kOrder = 4500;  // over windows, below message boxes
constexpr float kStep = 50;   // between two tips
constexpr int kMost = 2;      // besides the new one
constexpr float kWidest = 242, kLongPlate = 650, kLongestLine = 600, kBorder = 12;
const char* const kPlate = "ql_resource/image/xiaotishidiban.png";

float startHeight() {
    return Director::get().getVisibleSize().height / 6;
}

}  // namespace

Weak<WidgetTip> WidgetTip::ms_pInstance;

void WidgetTip::ShowTip(const Words& words) {
    ShowTip(words, Color3B());
}

void WidgetTip::ShowTip(const Words& words, Color3B color) {
    if (words.text.empty()) {
        log("warnint WidgetTip::ShowTip pszTip`s conten is empty");
        return;
    }
    Node* scene = Director::get().getScene();
    if (!scene) return;
    if (!ms_pInstance) {
        ms_pInstance = make<WidgetTip>();
        Size screen = Director::get().getVisibleSize();
        ms_pInstance->setPosition(screen.width / 2, screen.height / 2);
        scene->addChild(ms_pInstance, kOrder);
    }
    ms_pInstance->add(words.text, color);
}

void WidgetTip::makeRoom(float height) {
    float step = std::max(kStep, (kStep + height) / 2);
    bool isCrowded = getChildrenCount() > kMost;
    for (const Ref<Node>& tip : getChildren()) {
        tip->runAction(moveBy(0.12f, {0, step}));
        if (isCrowded && tip->getPositionY() > startHeight() + 80) tip->setVisible(false);
    }
}

void WidgetTip::add(const std::string& words, Color3B color) {
    auto* plate = Sprite::create();
    plate->setName("tip");
    plate->setTexture(kPlate);
    Size size = plate->getNaturalSize();
    plate->setNineSlice(true, {size.width / 2, size.height / 2, 1, 1});

    auto* text = Text::create(words);
    text->setColor(color);
    if (text->getContentSize().width > kWidest) size.width = kLongPlate;
    if (text->getContentSize().width > kLongestLine) text->setTextArea({kLongestLine, 0});
    size.height = std::max(size.height, text->getContentSize().height + 2 * kBorder);
    plate->setContentSize(size);
    text->setPosition(size.width / 2, size.height / 2);
    plate->addChild(text);

    makeRoom(size.height);
    plate->setCascadeOpacity(true);
    plate->setOpacity(0);
    plate->setPosition(0, startHeight());
    plate->runAction(sequence(
        {fadeIn(0.1f), delay(1.3f), spawn({moveBy(0.7f, {0, 55}), fadeOut(0.7f)}), removeSelf(), call([this] {
             if (getChildrenCount() == 0) removeFromParent();
         })}));
    addChild(plate);
}
