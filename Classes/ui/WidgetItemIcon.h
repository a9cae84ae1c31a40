#pragma once

#include <string>

#include "engine/Sprite.h"
#include "ui/Pictures.h"

class HeroData;

// An item icon that is only a picture: no numbers, no touches. Lists with hundreds of icons use it.
class WidgetItemIcon : public engine::Sprite {
public:
    enum eIconStyle { Small = 0, Medium = 1, Large = 2 };  // 72, 90, 108 points

    // Of any content that setItemContent takes: create(hero, 1).
    template <class Content>
    static WidgetItemIcon* create(const Content& content, int style) {
        WidgetItemIcon* icon = engine::make<WidgetItemIcon>(style);
        icon->setItemContent(content);
        return icon;
    }
    static WidgetItemIcon* create(int id, int kind, int style) {
        WidgetItemIcon* icon = engine::make<WidgetItemIcon>(style);
        icon->setItemContent(id, kind);
        return icon;
    }
    bool init(int style);

    void setItemContent(int id, int kind);  // kinds without a picture change nothing
    void setItemContent(const ItemData* item);
    void setItemContent(const EquipData* equip);
    void setItemContent(const HeroSparData* spar);
    void setItemContent(const HeroItemData* hero);
    void setItemContent(const HeroData* hero);
    void setItemContent(const MonsterItemData* monster);
    // An empty picture keeps the old one. Quality 0 has the plain frame.
    void setItemContent(const std::string& picture, int quality = 0);

    void reset();  // an empty place

    // Agreed with callers elsewhere
    void setBorderVisible(bool visible) { m_border->setVisible(visible); }

protected:
    engine::Sprite* addLayer(const std::string& picture, int order);  // in the middle

    int m_style = 0;

private:
    void show(const IconLook& look);

    engine::Ref<engine::Sprite> m_picture;
    engine::Ref<engine::Sprite> m_border;
    engine::Ref<engine::Node> m_effects;
};
