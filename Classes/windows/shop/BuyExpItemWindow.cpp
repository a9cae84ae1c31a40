/*
 * Sells one kind of item in a chosen amount for gold ingots. show() takes the item id from the
 * opening event, looks up its price and starts at one piece; the buttons then go through
 * setCount(), which redraws amount and cost together. buy() just sends the request, and the window
 * closes when the purchase or a change in item amounts is reported.
 */
#include "windows/shop/BuyExpItemWindow.h"

#include <algorithm>

#include "messages/Items.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/GrowthTables.h"
#include "tables/ItemTables.h"
#include "ui/IconRows.h"
#include "ui/Texts.h"

static constexpr int kMost = 100;

BuyExpItemWindow::BuyExpItemWindow() : IWindow("BuyExpItemWindow") {
    handle({
        {EventId::kShowBuyExp, Opens, [this](const Params& params) { show(params.number(0)); }},
        {EventId::kExpItemBought, WhileOpen, [this] { BackInDestory(); }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { BackInDestory(); }},
    });
}

void BuyExpItemWindow::onLoad() {
    ::bindClick(widget(), [this] { BackInDestory(); });
    m_countButtons.bind(*this, "buyexpitem/menu/minus", "buyexpitem/menu/plus", [this](int step) {
        // The buttons pass on just a direction. Minus stops at 1 and plus at what affordable()
        // allows at that moment.
        setCount(step < 0 ? std::max(m_count - 1, 1) : std::min(m_count + 1, affordable()));
    });
    bindClick("buyexpitem/menu/max", [this] { setCount(affordable()); });
    bindClick("buyexpitem/buy", [this] { buy(); });
}

void BuyExpItemWindow::onTick() {
    m_countButtons.tick();
}

void BuyExpItemWindow::show(int itemId) {
    const ItemData* item = items().GetItemById(itemId);
    const BuyExpPriceData* price = TDataManager<BuyExpPriceData>::m_pMySelf->GetDataByID(itemId);
    m_itemId = itemId;
    // An item without a price row gets 0, which disables the buy button below and makes
    // affordable() answer 1.
    m_price = price ? price->m_nPrice : 0;
    setEnabled("buyexpitem/buy", m_price > 0);
    showIconAt(find("buyexpitem/icon"), {GoodsType::Item, itemId, 1},
               {WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers, WidgetItemIconEx::OpensTip});
    setText("buyexpitem/name", PublicFunc_Poj::getItemName(GoodsType::Item, itemId));
    if (item) setTextColor("buyexpitem/name", qualityColor(item->m_nQuality));
    setText("buyexpitem/exp", "+" + std::to_string(item ? item->m_nUseParameter : 0));
    setCount(1);
}

int BuyExpItemWindow::affordable() const {
    // Keeps the division below from meeting a price of 0.
    if (m_price <= 0) return 1;
    // 950 ingots at a price of 30 give 31 pieces; 5000 would give 166 and are cut to kMost. The
    // minimum is taken in 64 bits, so the cast to int gets a small number.
    return int(std::min<int64_t>(localPlayer().GetPlayerGoldIngot() / m_price, kMost));
}

void BuyExpItemWindow::setCount(int count) {
    m_count = count;
    const int cost = m_price * count;
    const bool isEnough = localPlayer().GetPlayerGoldIngot() >= cost;
    setText("buyexpitem/buynum", count);
    setText("buyexpitem/price", cost);
    setTextColor("buyexpitem/price",
                 isEnough ? engine::Color3B(255, 255, 255) : engine::Color3B(227, 42, 125));
}

void BuyExpItemWindow::buy() {
    CS21207 request;
    request.set_itemtemplateid(m_itemId);
    request.set_amount(m_count);
    send(request);
}
