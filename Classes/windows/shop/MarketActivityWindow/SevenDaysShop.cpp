/*
 * Fills the page of a shop that has goods for each of several days, and sends the request when one
 * of them is bought. SetData() reads the activity from marketActivities(), rebuilds the row of
 * days if needed and ends in showDay(), where a tap on a day also arrives by way of tapDay().
 * m_day is an index from 0, whereas m_nCurrentDay counts from 1, so a day has begun when its index
 * is below m_nCurrentDay.
 */
#include <algorithm>

#include "messages/MarketActivities.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "windows/shop/MarketActivityWindow/Pages.h"
#include "windows/shop/ShopLabels.h"

namespace {

enum TextId { kForEachOfYou = 396, kDay = 398, kNotYet = 413 };
const char* const kPanels[] = {"itemTemplate", "itemTemplate_0"};  // a day has two things

}  // namespace

void MarketActivityWindow::SevenDaysShopActivityStruct::onLoad() {
    m_days.load(*this);
}

void MarketActivityWindow::SevenDaysShopActivityStruct::UpdateSubName() {
    setText("GASubTittleName", marketActivities().m_SevenDaysShop.GetCountdownText());
}

void MarketActivityWindow::SevenDaysShopActivityStruct::SetData() {
    SevenDaysShopActivityDataStruct& week = marketActivities().m_SevenDaysShop;
    setText("GATittleName", week.m_strName);
    UpdateSubName();
    // The flag is used up here, so a later SetData() keeps the day the player has chosen. An empty
    // row of days is filled even without the flag.
    if (week.m_bRefresh || m_days.count() == 0) {
        week.m_bRefresh = false;
        // On day 3 this is index 2; a current day of 0 gives 0 and not -1.
        m_day = std::max(week.m_nCurrentDay - 1, 0);
        m_days.fill(int(week.m_vecDay.size()), week.m_nCurrentDay, kDay, 1, [this](int day) { tapDay(day); });
    }
    showDay();
}

void MarketActivityWindow::SevenDaysShopActivityStruct::tapDay(int day) {
    if (day >= marketActivities().m_SevenDaysShop.m_nCurrentDay) return WidgetTip::ShowTip(kNotYet);
    m_day = day;
    showDay();
}

void MarketActivityWindow::SevenDaysShopActivityStruct::showDay() {
    const SevenDaysShopActivityDataStruct& week = marketActivities().m_SevenDaysShop;
    // The list may be shorter than when the day was chosen. With no days at all this gives 0,
    // isThere is false and both panels are hidden.
    m_day = std::clamp(m_day, 0, std::max(int(week.m_vecDay.size()) - 1, 0));
    m_days.select(m_day);
    const bool isThere = m_day < int(week.m_vecDay.size());
    for (size_t i = 0; i < std::size(kPanels); ++i) {
        const bool isOffered = isThere && i < week.m_vecDay[size_t(m_day)].size();
        setShown(kPanels[i], isOffered);
        if (isOffered) showGoods(part(kPanels[i]), week.m_vecDay[size_t(m_day)][i]);
    }
}

void MarketActivityWindow::SevenDaysShopActivityStruct::showGoods(const Form& panel,
                                                                  const GoodsActivityItemDataStruct& goods) {
    const bool isToCome = m_day >= marketActivities().m_SevenDaysShop.m_nCurrentDay;
    const bool isBought = goods.m_nBought > 0;
    // -1 means no limit, 0 that nothing is left.
    const bool isLeft = goods.m_nBuyLimit == -1 || goods.m_nBuyLimit > 0;
    const bool isForHim = goods.m_nVipLimit <= localPlayer().GetPlayerVIP();
    panel.setFittingText("itemName", goodsName(goods.m_Goods));
    fillPlace(showIcon(panel.find("itemIcon"), goods.m_Goods));
    showOfferPrices(panel, goods.m_nCurrencyType, goods.m_nListPrice, goods.m_nDiscountPrice);
    panel.setText("itemCanBuyTimes",
                  goods.m_nBuyLimit == -1 ? "" : langText(kForEachOfYou, goods.m_nBuyLimit));
    panel.setShown("itemOutTime", isToCome);
    panel.setShown("itemHasBuy", isBought);
    panel.setShown("itemSellOut", false);
    for (const char* name : {"itemVipBg", "itemVipTip", "itemLblVipTip"})
        panel.setShown(name, goods.m_bVipLimited);
    panel.setText("itemLblVipTip", goods.m_strVip);

    // The id is copied because goods refers into the activity's data, which may be replaced before
    // the tap.
    panel.bindClick("itemBuy", [this, id = goods.m_nGoodsId] {
        CS23835 request = requestFor<CS23835>(marketActivities().m_SevenDaysShop);
        request.set_goodsid(id);
        send(request);
    });
    panel.setEnabled("itemBuy", isLeft && isForHim && !isToCome);
}
