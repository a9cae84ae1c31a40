#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "ui/Form.h"
#include "ui/WidgetItemIconEx.h"

struct EquipItem;

// What several windows say about a piece of equipment that the player has, and how they show it.

// "Pilot Coat +2", in the colour of its quality.
void showEquipName(const Form& form, const std::string& label, const EquipItem& equip);
// In the middle of its place, instead of what was there. Touches reach the place.
WidgetItemIconEx* showEquipIcon(engine::Node* place, const EquipItem* equip, int size,
                                int style = WidgetItemIconEx::Numbers);

// Pieces side by side for the player to choose from, each of them a button named "piece".
struct EquipGrid {
    int columns;
    int iconSize;
    engine::Size cell;
    engine::Vec2 first;  // its middle, from the upper left corner
};
std::vector<engine::Button*> fillGrid(engine::ScrollView* view, const EquipGrid& grid,
                                      const std::vector<int64_t>& equipIds,
                                      std::function<void(int index)> onTap);

struct ListedProperty {
    int property;
    std::string name;
    long long value;
};
// The first three. What they make of its power is said nowhere.
std::vector<ListedProperty> listedProperties(const std::map<int, double>& properties);
// The same as "Health +120", in labels that end in 0, 1 and 2.
void showPropertyLines(const Form& form, const std::string& labels, const std::map<int, double>& properties);
