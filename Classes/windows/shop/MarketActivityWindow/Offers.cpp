/*
 * Builds what the shop pages share: prices with their currency's picture, a parcel's icons and a
 * row of selector buttons. Each selector holds two buttons, one for what is the player's and one
 * for what is not yet; fill writes both and shows one, and select then marks the chosen index.
 * Call load before fill, and fill before select, which works on the rows that fill made.
 */
#include "windows/shop/MarketActivityWindow/Offers.h"

#include <algorithm>

#include "state/Texts.h"
#include "ui/IconRows.h"

using engine::Color3B;

namespace {

const char* const kOwn = "itemBtnCanGet";
const char* const kNotYetOwn = "itemBtnNotCanGet";
const Color3B kOwnChosen(180, 89, 57), kNotYetOwnChosen(182, 241, 255);
const Color3B kOwnOther(119, 52, 29), kNotYetOwnOther(93, 157, 187);

}  // namespace

void showOfferPrices(const Form& form, int currencyType, int listPrice, int discountPrice) {
    constexpr int kGold = 1;
    for (const char* price : {"itemSellPrice", "itemDiscountPrice"})
        if (engine::Widget* place = form.findIfThere(price))  // the parcels for VIPs may do without
            Form(place).setImage("Image_126", currencyType == kGold
                                                  ? "ql_resource/image/money/icon_jinbi_2.png"
                                                  : "ql_resource/image/money/icon_zuanshi_2.png");
    form.setText("SellPrice", listPrice);
    form.setText("DiscountPrice", discountPrice);
}

void showContents(engine::Node* place, const std::vector<GoodsItem>& goods) {
    constexpr size_t kMost = 9;
    constexpr float kStep = 1.3f;  // of an icon's width
    std::vector<GoodsItem> row;
    // Goods are added by turns at both ends. Five of them, A to E, become D B A C E, with A in the
    // middle; four become C A B D, with A just left of it.
    for (size_t i = 0; i < std::min(goods.size(), kMost); ++i)
        row.insert(i % 2 != goods.size() % 2 ? row.end() : row.begin(), goods[i]);
    for (WidgetItemIconEx* icon : showIconRow(place, row, kStep * place->getContentSize().width))
        fillPlace(icon);
}

void SelectorButtons::load(const Form& page) {
    m_buttons = TemplateList(page, "ButtonsList");
}

void SelectorButtons::fill(int count, int open, int title, int first, const std::function<void(int)>& onTap) {
    m_buttons.fill(count, [&](const Form& selector, int i) {
        for (const char* name : {kOwn, kNotYetOwn}) {
            // The number shown starts at first, while onTap gets the index from 0: with first at 1
            // the third button reads 3 and passes 2.
            selector.setText(name, langText(title, first + i));
            selector.part(name).setShownIfThere("Image_220", false);  // a mark for new ones
            selector.setShown(name, (name == kOwn) == (i < open));
            selector.bindClick(name, [onTap, i] { onTap(i); });
        }
    });
}

void SelectorButtons::select(int index) {
    for (int i = 0; i < count(); ++i) {
        const bool isChosen = i == index;
        for (const char* name : {kOwn, kNotYetOwn})
            button(i).setEnabled(name, !isChosen);
        button(i).setTextColor(kOwn, isChosen ? kOwnChosen : kOwnOther);
        button(i).setTextColor(kNotYetOwn, isChosen ? kNotYetOwnChosen : kNotYetOwnOther);
    }
    // An index outside the row leaves the buttons enabled and brings nothing into view.
    if (index >= 0 && index < count()) engine::bringIntoView(button(index).widget());
}
