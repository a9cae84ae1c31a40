/*
 * Draws a row of the exchange page: what is given in the first three places, and what is got in
 * the fourth. The row is filled from the record in the data manager, and a tap on its button sends
 * the exchange's id to the server.
 */
#include <algorithm>

#include "messages/MarketActivities.pb.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "windows/shop/MarketActivityWindow/Pages.h"
#include "windows/shop/ShopLabels.h"

namespace {

constexpr int kInputs = 3;
constexpr int kOutput = kInputs;  // the place behind them

void showThing(const Form& row, int place, const GoodsItem* goods, IconWish wish) {
    const std::string title = numbered("itemTittle_", place);
    const std::string holder = numbered("itemIcon_", place);
    row.setShown(title, goods != nullptr);
    row.setShown(holder, goods != nullptr);
    if (!goods) return;
    row.setFittingText(title, goodsName(*goods));
    const engine::Rect frame = row.find(holder)->getBoundingBox();
    row.find(title)->setPositionX(frame.x + frame.width / 2);
    WidgetItemIconEx* icon = showIcon(row.find(holder), *goods, wish);
    if (place != kOutput) icon->checkItemAmoutEnough();
    fillPlace(icon);
}

}  // namespace

void MarketActivityWindow::ExchangeActivityStruct::showRow(const Form& row, int index) {
    const ExchangeActivityItemDataStruct& swap = marketActivities().m_Exchange.m_vecItem[size_t(index)];
    std::vector<GoodsItem> given = swap.m_vecConsumed;
    given.insert(given.end(), swap.m_vecCost.begin(), swap.m_vecCost.end());
    // Consumed goods come before costs. With two of the first and one of the second, places 0 and
    // 1 show owned and needed amounts and place 2 plain numbers; a fourth one would not be shown.
    for (int i = 0; i < kInputs; ++i) {
        const bool isThere = i < int(given.size());
        const bool isItem = i < int(swap.m_vecConsumed.size());
        showThing(row, i, isThere ? &given[size_t(i)] : nullptr,
                  {WidgetItemIconEx::Medium,
                   isItem ? WidgetItemIconEx::OwnedAndNeeded : WidgetItemIconEx::Numbers});
    }
    showThing(row, kOutput, swap.m_vecReward.empty() ? nullptr : &swap.m_vecReward[0],
              {WidgetItemIconEx::Medium});

    const bool isLimited = swap.m_nLimit != -1;
    row.setText("itemProgress", isLimited ? formatText("%d/%d", swap.m_nExchanged, swap.m_nLimit) : "");
    row.bindClick("itemTemplate_Btn", [this, id = swap.m_nId] {
        CS23827 request = requestFor<CS23827>(marketActivities().m_Exchange);
        request.set_id(id);
        send(request);
    });
    // A limit of -1 means none. With a limit of 3, two exchanges leave the button on and the third
    // turns it off.
    row.setEnabled("itemTemplate_Btn", !isLimited || swap.m_nExchanged < swap.m_nLimit);
}
