#pragma once

#include "tables/GoodsItem.h"
#include "ui/TemplateList.h"

// What the shops among the pages have in common.

// The old price and the new one, in gold or diamonds.
void showOfferPrices(const Form& form, int currencyType, int listPrice, int discountPrice);

// A parcel's contents in a row, the first one in the middle. As many as there is room for.
void showContents(engine::Node* place, const std::vector<GoodsItem>& goods);

// Buttons in a row, one of them chosen: the days of a week, or the VIP levels. Those that are not the
// player's yet look different.
class SelectorButtons {
public:
    void load(const Form& page);
    // The first `open` ones are his. `title` is a text of the language that takes the number, which begins
    // with `first`.
    void fill(int count, int open, int title, int first, const std::function<void(int index)>& onTap);
    void select(int index);
    int count() const { return m_buttons.count(); }
    Form button(int index) const { return m_buttons.row(index); }

private:
    TemplateList m_buttons;
};
