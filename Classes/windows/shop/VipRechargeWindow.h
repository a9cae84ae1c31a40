#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

struct GoodData;

// What can be recharged: month cards and diamonds, two in a column, below the player's way to the next VIP
// level.
class VipRechargeWindow : public IWindow {
public:
    VipRechargeWindow();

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
