/*
 * Offers two ways to the battle points still missing for the chosen fight: using items that give
 * some, or paying diamonds. Both start from missingPoints, which is worked out anew at each click
 * because the player's points may have changed since the page was drawn. load has to run before
 * showItems, while showOffer needs only its panel.
 */
#include "windows/adventure/TeamBossFightPopWindow/BattlePointPages.h"

#include <algorithm>

#include "messages/TeamBoss.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "tables/ItemTables.h"
#include "tables/TeamBossTables.h"
#include "ui/FitText.h"
#include "ui/IWindow.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"

namespace {

constexpr int kGivesBattlePoints = 11;  // an ItemData::m_nFuncType

int64_t owned(const ItemData& item) {
    return items().GetItemAmount(item.m_nId);
}

// Wanting 3 with 1 in hand gives 2; having more than wanted gives 0, never a negative number.
int missingPoints() {
    return std::max(teamBoss().m_nSelectedBattlePoint - int(localPlayer().GetPlayerBP()), 0);
}

// As many as it takes, if there are so many.
void use(const ItemData& item) {
    // `each` is at least 1 because it is a divisor below.
    const int missing = missingPoints(), each = std::max(item.m_nUseParameter, 1);
    if (missing == 0)
        return IWindow::PushEvent(EventId::kCloseTeamBossPop);  // they have come back by themselves
    CS22421 request;
    request.set_bpitemid(item.m_nId);
    // Rounded up, then limited to what he owns: 5 missing points at 2 each need (5 + 1) / 2 = 3
    // items, but with 2 in the bag only 2 are used.
    request.set_amount(int(std::min<int64_t>(owned(item), (missing + each - 1) / each)));
    send(request);
}

// A row holds up to the purchase that is its id, the last one for all that follow.
int64_t priceOf(int purchase) {
    const auto& prices = *TDataManager<BuyBpData>::m_pMySelf;
    const unsigned int count = prices.GetDataNumber();
    if (count == 0) return 0;
    // Needs rows in rising order of id. With ids 1, 3 and 5, purchase 2 stops at the row of 3, and
    // purchase 9 stays on the last.
    unsigned int row = 0;
    while (row + 1 < count && prices.GetDataByIndex(row)->m_nId < purchase)
        ++row;
    return prices.GetDataByIndex(row)->m_nPrice;
}

int64_t priceOfPoints(int points) {
    int64_t price = 0;
    // Each point is a purchase of its own and continues the count of the match: after 2 purchases,
    // 3 points cost the prices of the 3rd, 4th and 5th.
    for (int i = 1; i <= points; ++i)
        price += priceOf(teamBoss().getMatch().m_nBuyBpTimes + i);
    return price;
}

void buy() {
    if (!canPayDiamonds(priceOfPoints(missingPoints()))) return;
    CS22423 request;
    // The price covers the missing points, but the request names the total wanted.
    request.set_selectbp(teamBoss().m_nSelectedBattlePoint);
    send(request);
}

}  // namespace

void BattlePointPages::load(const Form& window) {
    m_items = TemplateList(window.part("pnlBattlePoint"), "ListView_172_0");
}

bool BattlePointPages::showItems() {
    std::vector<const ItemData*> items = ItemDataManager::m_pMySelf->GetItemByFuncType(kGivesBattlePoints);
    items.erase(
        std::remove_if(items.begin(), items.end(), [](const ItemData* item) { return owned(*item) <= 0; }),
        items.end());
    m_items.fill(int(items.size()), [&items](const Form& row, int i) {
        const ItemData& item = *items[size_t(i)];
        row.setText("Label_398_0", item.m_strName);
        row.setText("Label_398", item.m_strDescription);
        showIcon(row.find("item_icon_0"), {GoodsType::Item, item.m_nId, owned(item)}, scaled(0.8f));
        // `item` refers to what the table's pointer leads to, not to the local vector, so the
        // handler does not depend on that vector.
        row.bindClick("Button_397", [&item] { use(item); });
    });
    return !items.empty();
}

void BattlePointPages::showOffer(const Form& panel, bool isForFight) {
    for (const char* label : {"Label_50_buy", "Label_51_buy"})
        panel.setShown(label, !isForFight);
    for (const char* label : {"Label_50_0_not_enough", "Label_51_0_not_enough"})
        panel.setShown(label, isForFight);
    const int missing = missingPoints();
    panel.setText("Label_51_0", missing);
    panel.setText("Label_51_1", priceOfPoints(missing));
    // Each part is placed behind the one before it, beginning at Image_53, so both numbers have to
    // be written first.
    engine::Widget* before = panel.find("Image_53");
    for (const char* name : {"Label_51_1", "Image_49", "Image_50", "Label_51_0"}) {
        placeBehind(before, panel.find(name), 0);
        before = panel.find(name);
    }
    panel.bindClick("Button_52", buy);
}
