/*
 * Lists the shop's goods with their prices and what the player may still buy, and sends a request
 * with the goods' id when a buy button is tapped.
 */
#include "messages/MarketActivities.pb.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/IconRows.h"
#include "windows/shop/MarketActivityWindow/Pages.h"
#include "windows/shop/ShopLabels.h"

void MarketActivityWindow::GoodsActivityStruct::onLoad() {
    m_goods = TemplateList(*this, "GoodsList");
}

void MarketActivityWindow::GoodsActivityStruct::UpdateSubName() {
    setText("GASubTittleName", marketActivities().m_Goods.GetCountdownText());
}

void MarketActivityWindow::GoodsActivityStruct::SetData() {
    constexpr int kLeftForYou = 386;
    const GoodsActivityDataStruct& shop = marketActivities().m_Goods;
    setText("GATittleName", shop.m_strName);
    UpdateSubName();
    m_goods.fill(int(shop.m_vecItem.size()), [&](const Form& row, int i) {
        const GoodsActivityItemDataStruct& goods = shop.m_vecItem[size_t(i)];
        const bool isLimited = goods.m_nBuyLimit != -1;
        // A limit of 5 with 3 bought leaves 2, and with 6 bought 0 rather than -1. Without a limit
        // (-1) this is 0 as well, so the button must test isLimited first.
        const int left = std::max(goods.m_nBuyLimit - goods.m_nBought, 0);
        row.setFittingText("itemName", goodsName(goods.m_Goods));
        fillPlace(showIcon(row.find("itemIcon"), goods.m_Goods));
        showOfferPrices(row, goods.m_nCurrencyType, goods.m_nListPrice, goods.m_nDiscountPrice);
        row.setText("itemCanBuyTimes", isLimited ? langText(kLeftForYou, left) : "");
        // Copies the id, because the tap comes after the references used here are gone.
        row.bindClick("itemBuy", [this, id = goods.m_nGoodsId] {
            CS23825 request = requestFor<CS23825>(marketActivities().m_Goods);
            request.set_goodsid(id);
            send(request);
        });
        row.setEnabled("itemBuy", !isLimited || left > 0);
    });
}
