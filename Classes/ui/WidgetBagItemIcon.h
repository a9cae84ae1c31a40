#pragma once

#include "engine/Text.h"
#include "ui/WidgetItemIcon.h"

struct EquipItem;
struct HeroSparInstanceData;

// The icon of something that the player has: with its amount, its level or its stars.
class WidgetBagItemIcon : public WidgetItemIcon {
public:
    template <class Content>
    static WidgetBagItemIcon* create(const Content& content, int style) {
        WidgetBagItemIcon* icon = engine::make<WidgetBagItemIcon>(style);
        icon->setItemContent(content);
        return icon;
    }
    bool init(int style);

    void setItemContent(const ItemData* item);
    void setItemContent(const EquipItem* equip);
    void setItemContent(const HeroSparInstanceData* spar);
    void setItemContent(const HeroData* hero);

    // Of a hero, from now on: wider apart, and from the icon's corner on.
    void setStarsWide() { m_starsWide = true; }
    void setAmountVisible(bool visible) { m_amountPlate->setVisible(visible); }

private:
    engine::Text* write(engine::Sprite* plate, long long number);
    void showLevel(int level);

    engine::Ref<engine::Sprite> m_levelPlate;
    engine::Ref<engine::Sprite> m_amountPlate;
    engine::Ref<engine::Node> m_stars;
    bool m_starsWide = false;
};
