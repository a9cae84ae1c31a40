#pragma once

#include <functional>

#include "state/ShopDataManager.h"
#include "ui/FitText.h"
#include "ui/Form.h"
#include "windows/common/CountButtons.h"

// Where the player looks at something in a shop and buys it. The material shop sells several at once; each
// may cost more than the one before.
class ShopGoodsPanel {
public:
    // Finds its widgets in the shop's window. `close` closes the panel.
    void load(const Form& window, std::function<void()> close);
    void updateContent(const shopDataItem& goods);
    void tick();

private:
    enum Kind { Item, Equip, KindCount };

    void hide() const;
    void showThing(const Form& panel);
    void showEquip(const Form& panel);
    void showCount(const Form& panel, const std::string& caption, const std::string& amount);
    void showConditions(const Form& panel);

    void setBatchCount(int count);
    int mostAffordable() const;
    std::vector<shopDataItem::Price> prices(int count, int& affordable) const;
    void showPrices(const Form& panel);

    void buy();
    void sendPurchase() const;

    Form m_panels[KindCount][2];  // for a single piece, and of the material shop
    Description m_descriptions[2];
    std::function<void()> m_close;

    shopDataItem m_goods;
    Form m_panel;  // the one that is shown
    int m_batchCount = 1;
    CountButtons m_batchButtons;
};
