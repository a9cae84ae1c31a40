/*
 * Builds a material button in layers: an invisible button that takes the touches, an icon scaled
 * to its width and, if wanted, a plus on top. The button comes back already attached to the place,
 * so the caller can bind its own handler.
 */
#include "windows/hero/HeroWindow/HeroPage.h"

#include "engine/Button.h"
#include "ui/AnimationEx.h"
#include "ui/Pictures.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

Widget* addMaterial(Node* place, Vec2 position, const ItemData* item, int needed, bool isMissing) {
    constexpr int kPlus = 3069, kPlusOrder = 2;
    auto* button = Button::create(s_pszItemBkg[2]);
    button->setOpacity(0);  // the icon covers it
    button->setPosition(position);
    const Size size = button->getContentSize();
    auto* icon = WidgetItemIconEx::create(
        WidgetItemIconEx::Large, needed > 0 ? WidgetItemIconEx::OwnedAndNeeded : WidgetItemIconEx::NoNumbers,
        WidgetItemIconEx::OpensTip);
    icon->setScale(size.width / icon->getContentSize().width);
    icon->setItemContent(item, needed);
    icon->setPosition(button->getMiddle());
    button->addChild(icon);
    // The caller decides what is missing; amounts aren't compared here.
    if (isMissing) CreateEffectBodyEx(kPlus, button, kPlusOrder);
    place->addChild(button);
    return button;
}
