/*
 * Fills labels and icon places in panels that belong to the caller. Equipment goes through
 * showEquipProperties, which turns the array of values into rows, and on to showProperties, which
 * filters the rows and writes them.
 */
#include "windows/common/ItemLabels.h"

#include "state/HeroData.h"
#include "ui/FitText.h"
#include "ui/Texts.h"

void showOwned(const Form& panel, int64_t amount) {
    panel.setText("Label_bag_count_1", static_cast<long long>(amount));
    // The number is written first and the labels follow from left to right, as each is placed by
    // the one before it.
    placeBehind(panel.find("Label_bag_count_0"), panel.find("Label_bag_count_1"));
    placeBehind(panel.find("Label_bag_count_1"), panel.find("Label_bag_count_2"));
}

WidgetBagItemIcon* showItemIcon(engine::Widget* place, const ItemData* item, int size) {
    place->removeAllChildren();
    auto* icon = WidgetBagItemIcon::create(item, size);
    icon->setAmountVisible(false);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
    return icon;
}

void showProperties(const Form& panel, const std::string& names, std::vector<PropertyRow> rows) {
    constexpr size_t kMostRows = 3;
    // Filtered before rows are counted, so that Fighting takes none of the three places: of four
    // rows with one Fighting, the other three all show.
    rows.erase(std::remove_if(rows.begin(), rows.end(),
                              [](const PropertyRow& row) { return row.property == HeroProperty::Fighting; }),
               rows.end());
    for (size_t i = 0; i < kMostRows; ++i) {
        std::string name = names + std::to_string(i), value = names + "value_" + std::to_string(i);
        panel.setShown(name, i < rows.size());
        panel.setShown(value, i < rows.size());
        // The labels left over are already hidden here, and rows[i] would be out of range.
        if (i >= rows.size()) continue;
        panel.setText(name, getPropertyName(rows[i].property));
        panel.setText(value, "+" + std::to_string(rows[i].value));
        placeBehind(panel.find(name), panel.find(value));
    }
}

void showEquipProperties(const Form& panel, const EquipData& equip) {
    std::vector<PropertyRow> rows;
    // The index in the array is the number of the property. It starts at 1, and a value of 0 gets
    // no row.
    for (int property = 1; property <= EquipProperties::kLast; ++property)
        if (int value = int(equip.m_Properties.m_arrValue[property])) rows.push_back({property, value});
    showProperties(panel, "Label_equip_prop_", rows);
}
