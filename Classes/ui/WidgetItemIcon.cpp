/*
 * Builds an icon from layers, which are picture, mask, quality frame and effects over a
 * background, and fills it from an id, a table record or a picture path. The overloads of
 * setItemContent turn what they get into a picture and a quality and pass these to show, which
 * swaps the textures and clears old effects. init has to run first, because it makes the layers
 * that the others write to. A null record leaves the icon as it was.
 */
#include "ui/WidgetItemIcon.h"

#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "tables/EquipTables.h"
#include "tables/ItemTables.h"
#include "tables/MonsterTables.h"
#include "ui/IconParts.h"

using namespace engine;

bool WidgetItemIcon::init(int style) {
    m_style = std::clamp(style, 0, 2);
    if (!Sprite::init()) return false;
    setTexture(s_pszItemBkg[m_style]);
    m_picture = addLayer(unknownPicture(m_style), 1);
    m_picture->setContentSize(m_picture->getContentSize());  // every picture fills the same square
    // The placeholder has served to fix the size of this layer. Until content is set, the mask
    // picture takes its place.
    m_picture->setTexture(iconMask(m_style));
    addLayer(iconMask(m_style), 2);
    m_border = addLayer(qualityBorder(0, m_style), 5);
    m_effects = addIconEffects(this, m_style);
    return true;
}

Sprite* WidgetItemIcon::addLayer(const std::string& picture, int order) {
    auto* layer = Sprite::create();
    layer->setTexture(picture);
    layer->setPosition(getMiddle());
    addChild(layer, order);
    return layer;
}

// The type of the record that is looked up picks the overload, and that overload deals with null.
void WidgetItemIcon::setItemContent(int id, int kind) {
    switch (kind) {
        case GoodsType::Hero:
            return setItemContent(heroes().GetDataById(id));
        case GoodsType::Item:
            return setItemContent(items().GetItemById(id));
        case GoodsType::Equip:
            return setItemContent(TDataManager<EquipData>::m_pMySelf->GetDataByID(id));
        case GoodsType::Spar:
            return setItemContent(HeroSparDataManager::GetItemById(id));
        case GoodsType::Gold:
            return setItemContent(currencyPicture(kind), 2);
        case GoodsType::Exp:
        case GoodsType::HeroExp:
            return setItemContent("resource/image/ui/common/exp.png");
        case GoodsType::SparEnergy:
            return setItemContent(currencyPicture(kind), 4);
        case GoodsType::GoldIngot:
        case GoodsType::HeroCoin:
        case GoodsType::WantedCoin:
        case GoodsType::CorpsCoin:
            return setItemContent(currencyPicture(kind));
    }
}

void WidgetItemIcon::setItemContent(const ItemData* item) {
    if (!item) return;
    show(lookOf(*item));
    // Has to follow show, which empties m_effects and would take the new effect away again.
    showItemEffect(m_effects, item->m_nId);
}

void WidgetItemIcon::setItemContent(const EquipData* equip) {
    if (equip) show(lookOf(*equip));
}

void WidgetItemIcon::setItemContent(const HeroSparData* spar) {
    if (spar) show(lookOf(*spar));
}

void WidgetItemIcon::setItemContent(const HeroItemData* hero) {
    if (hero) show(lookOf(*hero));
}

void WidgetItemIcon::setItemContent(const HeroData* hero) {
    if (hero) setItemContent(hero->getHeroModel());
}

void WidgetItemIcon::setItemContent(const MonsterItemData* monster) {
    if (monster) show(lookOf(*monster));
}

void WidgetItemIcon::setItemContent(const std::string& picture, int quality) {
    show({picture, quality});
}

// An empty picture path keeps the old picture, but the frame and the effects change all the same.
void WidgetItemIcon::show(const IconLook& look) {
    if (!look.picture.empty()) m_picture->setTexture(look.picture);
    m_border->setTexture(qualityBorder(look.quality, m_style));
    m_effects->removeAllChildren();
}

void WidgetItemIcon::reset() {
    show({s_pszItemBkg[m_style], 0});
}
