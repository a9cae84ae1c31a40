/*
 * Offers an icon with a count and a title as one node, whose parts can be filled together or
 * changed one by one. The create calls pass their arguments through make to init, and the setters
 * need the parts made there.
 */
#pragma once

#include "engine/Text.h"
#include "tables/GoodsItem.h"
#include "ui/WidgetItemIcon.h"

// An icon with its count in the corner and its name below. The node's own place is the icon's middle.
class WidgetItemIconExCount : public engine::Node {
public:
    static WidgetItemIconExCount* create(int id, int kind, int count, int style, bool titleVisible,
                                         bool countVisible) {
        return engine::make<WidgetItemIconExCount>(id, kind, count, style, titleVisible, countVisible);
    }
    static WidgetItemIconExCount* create(const GoodsItem& goods, int style, bool titleVisible,
                                         bool countVisible) {
        return create(int(goods.m_llValue), goods.m_nType, int(goods.m_llAmount), style, titleVisible,
                      countVisible);
    }
    bool init(int id, int kind, int count, int style, bool titleVisible, bool countVisible);

    void setItemContent(int id, int kind, int count);
    void setItemContent(const GoodsItem& goods);
    void setItemContent(const std::string& picture, int quality, const std::string& title, int count);

    // Writes plain digits for whatever is shown. Gold is formatted only by the setItemContent that
    // knows the kind.
    void setCount(int count);
    void setTitle(const std::string& title) { m_title->setString(title); }
    void setTitleColor(engine::Color3B color) { m_title->setColor(color); }
    void setTitleColor(int rgb);  // 0xrrggbb

    engine::Size getContentSize() const override;  // the icon's

    // Agreed with callers elsewhere
    void setCountVisiable(bool visible) { m_plate->setVisible(visible); }
    // Measured from the icon's middle, and replaces the place below the icon that init has chosen.
    void setTitlePosition(engine::Vec2 position) { m_title->setPosition(position); }
    void setTitleVisiable(bool visible) { m_title->setVisible(visible); }

private:
    // The count decides the alignment, while the text is what is shown, since formatted gold can
    // differ from its digits.
    void showCount(int count, const std::string& text);

    engine::Ref<WidgetItemIcon> m_icon;
    engine::Ref<engine::Sprite> m_plate;
    // A child of the plate, so hiding the plate hides the number too.
    engine::Ref<engine::Text> m_count;
    engine::Ref<engine::Text> m_title;
};
