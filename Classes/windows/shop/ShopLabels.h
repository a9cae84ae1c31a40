#pragma once

#include "engine/Text.h"
#include "state/ShopDataManager.h"
#include "ui/Form.h"

// What a shop writes beside its goods, in their list and in the panel where they are bought.

std::string goodsName(const GoodsItem& goods);
// In the colour of its quality; currencies keep the text's own colour.
void showGoodsName(engine::Text* text, const GoodsItem& goods, const std::string& suffix = "");
// Red when the player has less.
void showPrice(const Form& form, const std::string& icon, const std::string& text,
               const shopDataItem::Price& price);
// The league of the arena from which on somebody may buy it.
void showArenaGroup(const Form& form, const std::string& text, int group);

std::string moneyPicture(const std::string& icon);
// The shop of the player's corps is too small for it.
bool isCorpsLocked(const shopDataItem& goods);
