#pragma once

#include <string>
#include <vector>

#include "ui/Form.h"
#include "ui/WidgetItemIconEx.h"

// Icons where windows want them:
//     showIcon(find("Image_icon_bg"), reward);
//     showIcons(row, "Image_item_", rewards);

// 72 points wide, with its amount, and a tap explains it: what nearly all windows want.
struct IconWish {
    int size = WidgetItemIconEx::Small;
    int style = WidgetItemIconEx::Numbers;
    int info = WidgetItemIconEx::OpensTip;
    float scale = 1;  // 0: as wide and as high as its place
};
constexpr IconWish scaled(float scale) {
    return {WidgetItemIconEx::Small, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip, scale};
}
constexpr IconWish kFillsPlace = scaled(0);

// Puts an icon into the middle of its place, instead of whatever was there.
WidgetItemIconEx* showIcon(engine::Node* place, const GoodsItem& goods, IconWish wish = {});
// The same for places that are points, whatever size a layout gives them.
WidgetItemIconEx* showIconAt(engine::Node* point, const GoodsItem& goods, IconWish wish = {});
// Icons in a row around the middle; `step` leads from one icon to the next.
std::vector<WidgetItemIconEx*> showIconRow(engine::Node* place, const std::vector<GoodsItem>& goods,
                                           float step = 100, IconWish wish = {});
// The same around a point, whatever size a layout gives it.
std::vector<WidgetItemIconEx*> showIconRowAt(engine::Node* point, const std::vector<GoodsItem>& goods,
                                             float step = 100, IconWish wish = {});
// Makes an icon as wide as the place in which it stands. A point has no width: there it stays as it is.
void fillPlace(engine::Node* icon);
// Where icons and effects go: the widget of that name, or one in the middle of the form when its layout has
// none.
engine::Widget* placeIn(const Form& form, const std::string& name);
// Fills places with numbered names, "Image_item_0" and so on. Those that are left over are hidden.
void showIcons(const Form& form, const std::string& places, const std::vector<GoodsItem>& goods,
               IconWish wish = {});

// Writes over an icon what it shows, in the colour of its quality.
engine::Text* addName(engine::Node* icon, const GoodsItem& goods);
// A row of small stars around a point of the parent.
void addStars(engine::Node* parent, int count, engine::Vec2 middle, float step = 12);
