#pragma once

#include "tables/EquipTables.h"
#include "ui/Form.h"
#include "ui/WidgetBagItemIcon.h"

// How many of an item the player has, in the labels "Label_bag_count_0" to "_2": words, the number, words.
void showOwned(const Form& panel, int64_t amount);
// An item without its number in the middle of its place, instead of what was there.
WidgetBagItemIcon* showItemIcon(engine::Widget* place, const ItemData* item,
                                int size = WidgetItemIcon::Medium);

struct PropertyRow {
    int property;
    int value;
};
// Up to three properties of a hero, in labels with a number behind their names: "Label_prop_0" and
// "Label_prop_value_0" for "Label_prop_".
void showProperties(const Form& panel, const std::string& names, std::vector<PropertyRow> rows);
// What equipment gives who wears it, in "Label_equip_prop_0" and so on.
void showEquipProperties(const Form& panel, const EquipData& equip);
