#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

struct GoodData;

// What can be recharged: month cards and diamonds, two in a column, below the player's way to the next VIP
// level.
class VipRechargeWindow : public IWindow {
public:
    VipRechargeWindow();

    // For a publisher's shop, when it reports that somebody has paid: what he has bought appears as soon as
    // the server has heard of it, which can take half a minute.
    void refreshAfterPurchase();

protected:
    void onLoad() override;

private:
    void open();
    void showProducts();
    void refresh();
    void showProduct(const Form& cell, const GoodData& product);
    void leave();

    TemplateList m_columns;
    std::vector<Form> m_cells;
};
