#pragma once

#include "ui/Form.h"
#include "ui/WidgetBagItemIcon.h"

// How many of an item the player has, in the labels "Label_bag_count_0" to "_2": words, the number, words.
void showOwned(const Form& panel, int64_t amount);
// An item without its number in the middle of its place, instead of what was there.
WidgetBagItemIcon* showItemIcon(engine::Widget* place, const ItemData* item);
