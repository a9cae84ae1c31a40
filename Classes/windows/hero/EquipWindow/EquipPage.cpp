/*
 * Holds what the pages of the window have in common. load ties a page to its layer, and
 * EquipGrowthPage::show draws the frame of a growth page: it clears effects and the old icon,
 * switches between the two panels and calls showPiece only when a piece is selected. The overrides
 * can therefore take a reference and use showProperties and showNextStep for the parts that look
 * alike.
 */
#include "windows/hero/EquipWindow/EquipPage.h"

#include "state/EquipItemManager.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

using namespace engine;

static constexpr int kEffectOrder = 20;  // above icons

void EquipPage::load() {
    // Before onLoad, whose lookups start from this root.
    setRoot(m_window.find(m_layer));
    onLoad();
}

void EquipGrowthPage::show() {
    m_window.clearEffects();
    const EquipItem* equip = m_window.equip();
    setShown("Panel_" + m_name + "_no_equip", !equip);
    setShown("Panel_" + m_name + "_has_equip", equip != nullptr);
    iconPlace()->removeAllChildren();
    setText(label("equipname"), " ");
    if (!equip) return;
    showEquipIcon(iconPlace(), equip, WidgetItemIconEx::Large);
    showEquipName(*this, label("equipname"), *equip);
    showPiece(*equip);
}

void EquipGrowthPage::showProperties(const EquipItem& equip, const std::map<int, double>& gains) const {
    const std::vector<ListedProperty> listed = listedProperties(equip.m_mapProps);
    for (size_t i = 0; i < 3; ++i) {
        const std::string line = "property_" + std::to_string(i);
        const std::string name = label(line.c_str());
        const bool isListed = i < listed.size();
        // Gains are found by property, not by place in the list. A property without a gain counts
        // as 0.
        const auto found = isListed ? gains.find(listed[i].property) : gains.end();
        // The fraction is cut off, so a gain of 0.8 becomes 0 and shows neither arrow nor value.
        const long long gain = found != gains.end() ? (long long)(found->second) : 0;
        setShown(name, isListed);
        setShown(name + "_value", isListed);
        setShown(name + "_upvalue", gain > 0);
        setShown("Image_" + m_name + "_" + line + "_upicon", gain > 0);
        if (!isListed) continue;
        setText(name, listed[i].name);
        setText(name + "_value", "+" + std::to_string(listed[i].value));
        setText(name + "_upvalue", gain);
    }
}

void EquipGrowthPage::showNextStep(bool hasOne) const {
    setShown("Panel_not_max", hasOne);
    setShown(label("max_info_0"), !hasOne);
    setShown("Image_" + m_name + "_equip_lv_upicon", hasOne);
    setShown(label("equip_lv_upvalue"), hasOne);
}

// Returns null and leaves the button empty when the item is unknown. The icon is a child of the
// button, so the pointer must not be used once the button has been emptied.
WidgetItemIconEx* showMaterial(Widget* button, int itemId, int64_t needed, int size, int plusEffect) {
    button->removeAllChildren();
    const ItemData* item = items().GetItemById(itemId);
    if (!item) return nullptr;
    auto* icon = WidgetItemIconEx::create(size, WidgetItemIconEx::OwnedAndNeeded, WidgetItemIconEx::OpensTip);
    icon->setItemContent(item, needed);
    icon->setPosition(button->getMiddle());
    button->addChild(icon);
    // With 3 of 5 the plus appears, with 5 of 5 it does not.
    if (items().GetItemAmount(itemId) < needed) addEffectToNode(button, plusEffect, true, true, kEffectOrder);
    return icon;
}

void flash(Node* node, int effectId, bool withOthers) {
    // The flag is turned round on its way, so by default the new effect replaces the others.
    addEffectToNode(node, effectId, true, !withOthers, kEffectOrder, 0, true, false, true);
}
