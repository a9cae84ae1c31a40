/*
 * Turns records of goods and prices into names, colours, pictures and label texts. The functions
 * keep no state and look up the player's money and corps afresh on each call.
 */
#include "windows/shop/ShopLabels.h"

#include "state/CorpsDataManager.h"
#include "state/Goods.h"
#include "state/Texts.h"
#include "ui/FitText.h"
#include "ui/Texts.h"

static const engine::Color3B kEnough(255, 255, 255), kTooMuch(227, 42, 125);

std::string goodsName(const GoodsItem& goods) {
    return PublicFunc_Poj::getItemName(goods.m_nType, int(goods.m_llValue));
}

void showGoodsName(engine::Text* text, const GoodsItem& goods, const std::string& suffix) {
    showFitting(text, goodsName(goods) + suffix);
    // Goods of another kind match nothing here, so the text keeps the colour it already has.
    for (int kind : {GoodsType::Hero, GoodsType::Item, GoodsType::Equip})
        if (goods.m_nType == kind) text->setColor(UtilityHelpFunction::getColor(kind, int(goods.m_llValue)));
}

void showPrice(const Form& form, const std::string& icon, const std::string& text,
               const shopDataItem::Price& price) {
    // Having exactly the price is enough: 100 of 100 stays white, 99 turns red.
    bool isEnough = ShopDataManager::GetMoneyAmountByMoneyType(price.m_nMoneyType) >= price.m_llAmount;
    form.setImage(icon, moneyPicture(price.m_strIcon));
    form.setText(text, price.m_llAmount);
    form.setTextColor(text, isEnough ? kEnough : kTooMuch);
}

void showArenaGroup(const Form& form, const std::string& text, int group) {
    // Group 1 gives text 242 and group 6 text 247; a number outside 1 to 6 empties the label.
    constexpr int kHighest = 242, kGroups = 6;
    form.setText(text, group >= 1 && group <= kGroups ? langText(kHighest + group - 1) : "");
}

std::string moneyPicture(const std::string& icon) {
    return "ql_resource/image/money/" + icon;
}

bool isCorpsLocked(const shopDataItem& goods) {
    return goods.m_nCorpsShopLevel > corps().getCorpsBroad().m_Shop.m_nLevel;
}
