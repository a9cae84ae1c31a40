#pragma once

#include <map>

#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/shop/ShopGoodsPanel.h"

struct shopDataItem;

// One of the eight shops: its goods, what the player can pay with, and panels over them to buy something, to
// have other goods brought in, and to sell what is only good for that. The server's reply to a request for a
// shop opens it.
class ShopWindow : public IWindow {
public:
    ShopWindow();
    void OnEventHandler(int id, EventParams& params) override;

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void updateTittleInfo();
    void decorate(const std::string& name, const std::string& picture);
    void updateMoneyInfo();
    void showMoney(const Form& slot, int index);
    void updateShopList();
    void insertToList(const Form& cell, int index);
    void showLimits(const Form& cell, const shopDataItem& goods);

    void touchGoods(int index);
    void showPriced();
    void OnShowContent(int index);
    void openPanel(const std::string& panel);
    void OnCloseContent(const std::string& panel);

    void askForRefresh();
    void refresh();
    void OnReOpenShopClick(bool next);
    void OnShowMoneyItems();
    void OnClose();

    TemplateList m_rows;
    std::map<std::string, engine::Ref<engine::Widget>> m_ownDecoration;  // by name, as the layout has it
    ShopGoodsPanel m_goodsPanel;
    bool m_cameByLink = false;
    int m_pricedGoods = 0;  // whose prices the server was asked for
};
