/*
 * Makes item icons and puts them into widgets of a layout: one alone, in a row or over numbered
 * places. Every icon comes from addIcon, which creates, fills, positions and scales it; the
 * functions around it choose the position and empty the place first, so a repeated call replaces
 * the icons. addName and addStars only add children, so a second call adds a second set.
 */
#include "ui/IconRows.h"

#include "ui/FitText.h"
#include "ui/Texts.h"

using namespace engine;

namespace {

WidgetItemIconEx* addIcon(Node* place, Vec2 position, const GoodsItem& goods, IconWish wish) {
    auto* icon = WidgetItemIconEx::create(wish.size, wish.style, wish.info);
    icon->setItemContent(goods);
    icon->setTouchEnabled(true);
    icon->setPosition(position);
    place->addChild(icon);
    // With a scale of 0 the two directions are stretched separately: an icon of 72 by 72 in a
    // place of 108 by 90 gets 1.5 and 1.25. A place without a size sets no scale.
    const Size own = icon->getContentSize(), room = place->getContentSize();
    if (wish.scale > 0)
        icon->setScale(wish.scale);
    else if (room.width > 0 && room.height > 0)
        icon->setScale(room.width / own.width, room.height / own.height);
    return icon;
}

}  // namespace

WidgetItemIconEx* showIcon(Node* place, const GoodsItem& goods, IconWish wish) {
    place->removeAllChildren();
    return addIcon(place, place->getMiddle(), goods, wish);
}

WidgetItemIconEx* showIconAt(Node* point, const GoodsItem& goods, IconWish wish) {
    point->removeAllChildren();
    return addIcon(point, {}, goods, wish);
}

std::vector<WidgetItemIconEx*> showIconRowAt(Node* point, const std::vector<GoodsItem>& goods, float step,
                                             IconWish wish) {
    std::vector<WidgetItemIconEx*> icons = showIconRow(point, goods, step, wish);
    // The row comes back laid out around the middle of the point's size; taking that middle off
    // centres it on the point's origin.
    for (WidgetItemIconEx* icon : icons)
        icon->setPosition(icon->getPosition() - point->getMiddle());
    return icons;
}

std::vector<WidgetItemIconEx*> showIconRow(Node* place, const std::vector<GoodsItem>& goods, float step,
                                           IconWish wish) {
    std::vector<WidgetItemIconEx*> icons;
    place->removeAllChildren();
    // Three icons with a step of 100 stand at -100, 0 and 100 from the middle. In the loop,
    // icons.size() still counts only the icons before this one.
    float left = -float(goods.size() - 1) / 2 * step;
    for (const GoodsItem& one : goods)
        icons.push_back(
            addIcon(place, place->getMiddle() + Vec2(left + step * float(icons.size()), 0), one, wish));
    return icons;
}

void fillPlace(Node* icon) {
    const float width = icon->getContentSize().width, place = icon->getParent()->getContentSize().width;
    if (width > 0 && place > 0) icon->setScale(place / width);
}

Widget* placeIn(const Form& form, const std::string& name) {
    if (Widget* place = form.findIfThere(name)) return place;
    Widget* place = Widget::create();
    place->setName(name);
    place->setPosition(form.widget()->getMiddle());
    form.widget()->addChild(place);
    return place;
}

void showIcons(const Form& form, const std::string& places, const std::vector<GoodsItem>& goods,
               IconWish wish) {
    for (size_t i = 0;; ++i) {
        std::string name = places + std::to_string(i);
        // The first missing name ends the run, so the numbers must have no gaps, and goods beyond
        // the last place are not shown.
        Widget* place = i == 0 ? form.find(name) : form.findIfThere(name);
        if (!place) return;
        place->setVisible(i < goods.size());
        if (i < goods.size()) showIcon(place, goods[i], wish);
    }
}

Text* addName(Node* icon, const GoodsItem& goods) {
    constexpr float kAbove = 63;  // the icon's middle
    auto* text = Text::create();
    text->setTextArea({98, 46});
    text->setVerticalAlignment(VAlign::Center);
    showFitting(text, PublicFunc_Poj::getItemName(goods.m_nType, int(goods.m_llValue)));
    text->setColor(UtilityHelpFunction::getColor(goods.m_nType, int(goods.m_llValue)));
    text->setOutline({20, 24, 44, 220}, 2);  // whatever glows behind it
    text->setPosition(icon->getMiddle() + Vec2(0, kAbove));
    icon->addChild(text);
    return text;
}

void addStars(Node* parent, int count, Vec2 middle, float step) {
    for (int i = 0; i < count; ++i) {
        Sprite* star = Sprite::create("ql_resource/image/common/xingxing_small.png");
        if (!star) return;
        // Four stars with a step of 12 stand at -18, -6, 6 and 18.
        star->setPosition(middle + Vec2((float(i) - float(count - 1) / 2) * step, 0));
        parent->addChild(star);
    }
}
