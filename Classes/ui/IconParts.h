#pragma once

#include "engine/Node.h"

// What the kinds of item icons have in common. Sizes are 0 to 2, see s_pszItemBkg.

const char* iconMask(int size);        // lies over the picture
const char* unknownPicture(int size);  // "?"; every picture is shown as large as this one

// The picture of a currency by its kind; null for other kinds.
const char* currencyPicture(int kind);

// A node in the icon's middle for what sparkles there.
engine::Node* addIconEffects(engine::Node* icon, int size);
// Some items sparkle by themselves; for all others this only clears the node.
void showItemEffect(engine::Node* effects, int itemId);
// So does noble equipment.
void showQualityEffect(engine::Node* effects, int quality);
