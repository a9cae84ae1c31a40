/*
 * Adds the player's own figures to an item icon: the amount for items, the level for equipment,
 * spars and heroes, and stars for heroes. Each setItemContent first lets WidgetItemIcon show its
 * part and then writes on the layers that init has made, so init must have succeeded before. A
 * plate stays hidden until write puts a number on it, and a null pointer leaves the icon as it
 * was.
 */
#include "ui/WidgetBagItemIcon.h"

#include "state/EquipItemManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "tables/ItemTables.h"
#include "ui/IconRows.h"

using namespace engine;

// Both plates are as large as the icon, with the plate itself in a corner.
static const char* const kLevelPlates[] = {"ql_resource/image/widgeticon/diban_lv_72.png",
                                           "ql_resource/image/widgeticon/diban_lv_90.png",
                                           "ql_resource/image/widgeticon/diban_lv_108.png"};
static const char* const kAmountPlate = "ql_resource/image/widgeticon/diban_num_72.png";

bool WidgetBagItemIcon::init(int style) {
    if (!WidgetItemIcon::init(style)) return false;
    // There are three level plates, so m_style must be 0, 1 or 2 here.
    m_levelPlate = addLayer(kLevelPlates[m_style], 3);
    m_levelPlate->setVisible(false);
    m_amountPlate = addLayer(kAmountPlate, 4);
    m_amountPlate->setVisible(false);
    m_stars = Node::create();
    addChild(m_stars, 6);
    return true;
}

Text* WidgetBagItemIcon::write(Sprite* plate, long long number) {
    auto* text = Text::create(std::to_string(number), "ql_resource/ui/font/GameRound.ttf", 18);
    // The old number goes first, so a second call replaces it and doesn't write over it.
    plate->removeAllChildren();
    plate->addChild(text);
    plate->setVisible(true);
    return text;
}

void WidgetBagItemIcon::showLevel(int level) {
    // Measured from the top edge: on a plate 72 high the number stands at 52.
    write(m_levelPlate, level)->setPosition(26, m_levelPlate->getContentSize().height - 20);
}

void WidgetBagItemIcon::setItemContent(const ItemData* item) {
    if (!item) return;
    WidgetItemIcon::setItemContent(item);
    int64_t amount = items().GetItemAmount(item->m_nId);
    Text* text = write(m_amountPlate, amount);
    float right = m_amountPlate->getContentSize().width;
    // Up to 10 the number keeps its default anchor, 26 from the right edge. From 11 on its right
    // end is fixed 14 from that edge, so longer numbers grow to the left.
    if (amount < 11) {
        text->setPosition(right - 26, 18);
    } else {
        text->setAnchorPoint({1, 0.5f});
        text->setPosition(right - 14, 18);
    }
}

void WidgetBagItemIcon::setItemContent(const EquipItem* equip) {
    if (!equip) return;
    WidgetItemIcon::setItemContent(equip->m_pTemplate);
    showLevel(equip->m_nLevel);
}

void WidgetBagItemIcon::setItemContent(const HeroSparInstanceData* spar) {
    if (!spar) return;
    WidgetItemIcon::setItemContent(spar->getHeroSparModel());
    showLevel(spar->m_nLevel);
}

void WidgetBagItemIcon::setItemContent(const HeroData* hero) {
    if (!hero) return;
    WidgetItemIcon::setItemContent(hero);
    showLevel(hero->GetIntProperty(HeroProperty::Level));
    // An icon may be given another hero, whose stars must not join the earlier ones.
    m_stars->removeAllChildren();
    int stars = hero->GetIntProperty(HeroProperty::StarLevel);
    if (m_starsWide) {
        // Up to five stars stand 16 apart; more are squeezed into the same 64. Three stars have
        // length 32, centre 26 and step 16; seven have length 64, centre 42 and a step of about
        // 10.7. The max below avoids dividing by zero for a single star.
        constexpr float kFirst = 10, kStep = 16, kLongest = 4 * kStep;  // more would reach the next icon
        const float length = std::min(float(stars - 1) * kStep, kLongest);
        addStars(m_stars, stars, {kFirst + length / 2, 10}, length / float(std::max(stars - 1, 1)));
    } else
        addStars(m_stars, stars, {getContentSize().width / 2, 8});
}
