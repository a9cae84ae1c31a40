#include "ui/WidgetTheatre.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "ui/UISystem.h"

using namespace engine;

namespace {

constexpr int kOrder = 2999;  // below what people say
constexpr float kHeight = 100, kSeconds = 0.3f;

void slide(Node* bar, float y) {
    bar->stopAllActions();
    bar->runAction(easeSineInOut(moveTo(kSeconds, {0, y})));
}

}  // namespace

Weak<WidgetTheatre> WidgetTheatre::ms_pInstance;
Weak<ColorLayer> WidgetTheatre::m_pUpLayer;
Weak<ColorLayer> WidgetTheatre::m_pDownLayer;

void WidgetTheatre::ShowTheatreMode() {
    Size screen = Director::get().getVisibleSize();
    float top = screen.height / 2;
    if (!ms_pInstance || !ms_pInstance->getParent()) {
        ms_pInstance = make<WidgetTheatre>();
        ms_pInstance->setPosition(0, top);
        UISystem::m_pMySelf->GetUILayer()->addChild(ms_pInstance, kOrder);
        auto addBar = [screen](float y) {
            ColorLayer* bar = ColorLayer::create({0, 0, 0, 255}, screen.width, kHeight);
            bar->setPosition(0, y);
            ms_pInstance->addChild(bar);
            return bar;
        };
        m_pUpLayer = addBar(top);
        m_pDownLayer = addBar(-top - kHeight);
    }
    ms_pInstance->stopAllActions();  // it may have been on its way out
    slide(m_pUpLayer, top - kHeight);
    slide(m_pDownLayer, -top);
}

void WidgetTheatre::HideTheatreMode() {
    if (!ms_pInstance || !ms_pInstance->getParent()) return;
    float top = Director::get().getVisibleSize().height / 2;
    slide(m_pUpLayer, top);
    slide(m_pDownLayer, -top - kHeight);
    ms_pInstance->stopAllActions();
    ms_pInstance->runAction(sequence({delay(0.4f), removeSelf()}));
}
