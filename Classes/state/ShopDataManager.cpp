/*
 * Keeps one shop, the last that was sent, with its currencies, goods and price tiers, and the dots
 * of the shops by type. updateShopData builds the shop anew, updateGoods later renews a single
 * item in place, and updateGoodsPrice brings the tiers that getPriceByBuyTimes adds up. Icons come
 * from a map filled with each shop, so it has to be ready before currencies, goods or the refresh
 * cost look theirs up. Amounts of money are copies from the player's state and change only when
 * updateMoneyInfo runs.
 */
#include "state/ShopDataManager.h"

#include "messages/Session.pb.h"
#include "messages/Shops.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/CorpsTables.h"

static std::vector<shopDataItem::Price> readPrices(const PB_AndPrice& prices) {
    std::vector<shopDataItem::Price> result;
    // The icon stays empty here. updateGoodsInfo fills it for goods; the tiers are left without
    // one.
    for (const PB_Price& price : prices.price())
        result.push_back({price.moneytype(), price.amount(), ""});
    return result;
}

// The level of the corps' shop that opens this place (from 1); -1 when none does.
static int corpsShopLevel(int place) {
    const auto& levels = *TDataManager<CorpsShopUpgradeData>::m_pMySelf;
    int level = -1;
    for (unsigned i = 0; i < levels.GetDataNumber(); i++) {
        const CorpsShopUpgradeData* row = levels.GetDataByPos(i);
        // The search goes on after a match, so if several rows list the place, the last one
        // counts.
        if (std::count(row->m_vecGoods.begin(), row->m_vecGoods.end(), place)) level = row->m_nId;
    }
    return level;
}

bool ShopDataManager::isMaterialShop() const {
    return m_shop.m_nShopType == PB_ShopType::material;
}

bool ShopDataManager::isCorpsShop() const {
    return m_shop.m_nShopType == PB_ShopType::armyGroupShop;
}

// A reply without page numbers keeps the old ones, but the shop itself is replaced in any case.
void ShopDataManager::updateShopBroadData(const SC22502& reply) {
    if (reply.has_page()) m_shop.m_nPage = reply.page();
    if (reply.has_maxpage()) m_shop.m_nMaxPage = reply.maxpage();
    updateShopData(reply.shop());
}

void ShopDataManager::updateShopData(const PB_Shop& shop) {
    m_shop.m_nShopType = shop.shoptype();
    m_shop.m_strShopName = shop.shopname();
    m_shop.m_strBackGroundImg = shop.backgroundimg();
    m_shop.m_strShopNameImg = shop.shopnameimg();
    m_shop.m_vecImgList.assign(shop.imglist().begin(), shop.imglist().end());
    m_mapTip[m_shop.m_nShopType] = false;  // he sees now what is new

    // Emptied first, so that no icon of the shop before is used for this one.
    m_mapMoneyIcon.clear();
    m_shop.m_vecMoney.clear();
    for (const PB_ShopMoneyView& view : shop.moneyview()) {
        m_mapMoneyIcon.emplace(view.moneytype(), view.bigicon());
        // The amount of 0 holds only until updateMoneyInfo below fills in what the player has.
        m_shop.m_vecMoney.push_back({view.moneytype(), GetIconNameByMoneyType(view.moneytype()), 0});
    }
    updateMoneyInfo();

    m_shop.m_llAutoRefreshTime = shop.autorefreshtime();
    m_shop.m_RemainRefreshTime = Countdown::ofSeconds(shop.remainrefreshtime());
    m_shop.m_bHasRefreshCost = shop.has_manualrefreshcost();
    // Without a cost the old icon and amount stay, so m_bHasRefreshCost has to be read before
    // them.
    if (m_shop.m_bHasRefreshCost) {
        m_shop.m_strRefreshCostIcon = GetIconNameByMoneyType(shop.manualrefreshcost().moneytype());
        m_shop.m_llRefreshCostAmount = shop.manualrefreshcost().amount();
    }

    m_vecGoods.clear();
    for (const PB_Goods& goods : shop.goodslist()) {
        shopDataItem& item = m_vecGoods.emplace_back();
        updateGoodsInfo(item, goods);
        // The size already includes this item, so the first one has place 1. updateGoodsInfo
        // doesn't touch this level, and it therefore survives updateGoods.
        if (isCorpsShop()) item.m_nCorpsShopLevel = corpsShopLevel(int(m_vecGoods.size()));
    }
    // In the corps' shop the first parameter is the shop's level, which is kept with the corps and
    // not here.
    if (isCorpsShop() && !shop.params().empty())
        corps().getCorpsBroad().m_Shop.m_nLevel = int(shop.params(0));
}

void ShopDataManager::updateGoodsInfo(shopDataItem& item, const PB_Goods& goods) const {
    item.m_nGoodsId = goods.goodsid();
    item.m_Goods = toGoods(goods.reward());

    item.m_nTotalTimes = goods.totalbuytimes();
    item.m_nGlobalTotalTimes = goods.globaltotalbuytimes();
    // A total of -1 means that there is no limit of this kind.
    item.m_bHasSelfLimit = item.m_nTotalTimes != -1;
    item.m_bHasGlobalLimit = item.m_nGlobalTotalTimes != -1;
    // The limit for everybody goes before the player's own. With 10 left for all and 2 for him
    // this is 10, while m_nMostTimes below becomes 2.
    item.m_nRemainTimes = item.m_bHasGlobalLimit ? goods.globalremainbuytimes()
                          : item.m_bHasSelfLimit ? goods.remainbuytimes()
                                                 : 0;
    // What he has bought already: 5 in total with 2 remaining gives 3. A remainder above the total
    // gives 0, not a negative number.
    item.m_nOwnTimes = item.m_bHasSelfLimit ? std::max(item.m_nTotalTimes - goods.remainbuytimes(), 0) : 0;
    // -1 stands for as many as he likes; with both limits the smaller remainder counts.
    item.m_nMostTimes = item.m_bHasSelfLimit ? goods.remainbuytimes() : -1;
    if (item.m_bHasGlobalLimit)
        item.m_nMostTimes = item.m_bHasSelfLimit ? std::min(item.m_nMostTimes, goods.globalremainbuytimes())
                                                 : goods.globalremainbuytimes();
    // Goods without a limit have 0 remaining as well, so the limits have to be asked too.
    item.m_bCanBuy = item.m_nRemainTimes != 0 || !(item.m_bHasGlobalLimit || item.m_bHasSelfLimit);
    // m_bCanBuy goes by the common stock and stays true when only his own share is used up, so
    // both flags have to be looked at.
    item.m_bSelfSoldOut = item.m_bCanBuy && item.m_bHasGlobalLimit && goods.remainbuytimes() == 0;

    item.m_fDiscount = goods.price().discount();
    item.m_bDiscount = item.m_fDiscount != 1;
    item.m_vecPrice = readPrices(goods.price());
    for (shopDataItem::Price& price : item.m_vecPrice)
        price.m_strIcon = GetIconNameByMoneyType(price.m_nMoneyType);
    // Leaves exactly one or two prices: three are cut to the first, and none becomes one default
    // price, so the first can be read without a check.
    if (item.m_vecPrice.size() != 2) item.m_vecPrice.resize(1);

    item.m_bNeedArenaGroup = false;
    for (const PB_ShopBuyCondition& condition : goods.buycondition()) {
        if (condition.conditiontype() != PB_ShopBuyCondition::arena_group) continue;
        item.m_bNeedArenaGroup = true;
        // This and the group are written only under such a condition. They mean something only
        // while m_bNeedArenaGroup is true.
        item.m_bConditionEnabled = condition.enable() == 1;
        if (!condition.param().empty()) item.m_nArenaGroup = condition.param(0);
    }
    item.m_bRoleNeed = goods.roleneed();
}

void ShopDataManager::updateGoods(const PB_Goods& goods) {
    // Comes before the search, so the amounts are renewed even if the goods aren't in this shop;
    // the list stays as it is then.
    updateMoneyInfo();
    for (shopDataItem& item : m_vecGoods) {
        if (item.m_nGoodsId != goods.goodsid()) continue;
        updateGoodsInfo(item, goods);
        return;
    }
}

void ShopDataManager::updateGoodsPrice(const SC22508& reply) {
    m_vecTimePrice.clear();
    for (const PB_GoodsTimePrice& tier : reply.timepricelist())
        m_vecTimePrice.push_back({tier.buytimes(), readPrices(tier.price())});
}

void ShopDataManager::updateMoneyInfo() {
    for (shopData::Money& money : m_shop.m_vecMoney)
        money.m_llAmount = GetMoneyAmountByMoneyType(money.m_nMoneyType);
}

int64_t ShopDataManager::GetMoneyAmountByMoneyType(int moneyType) {
    const LocalPlayerDataManager& player = localPlayer();
    switch (moneyType) {
        case PB_MoneyType::gold:
            return player.GetPlayerGold();
        case PB_MoneyType::gold_ingot:
            return player.GetPlayerGoldIngot();
        case PB_MoneyType::courage_medal:
            return player.getMedalAmount();
        case PB_MoneyType::arena_score:
            return player.getArenaPointsAmount();
        case PB_MoneyType::expedition:
            return player.GetExpeditionCoin();
        case PB_MoneyType::hero_coin:
            return player.GetHeroFragCoin();
        case PB_MoneyType::wanted_coin:
            return player.GetWangtedCoin();
        case PB_MoneyType::army_group_type:
            return player.GetCorpsCoin();
        default:
            // An unknown currency counts as none owned, so a price above 0 in it can't be paid.
            return 0;
    }
}

std::string ShopDataManager::GetIconNameByMoneyType(int moneyType) const {
    auto icon = m_mapMoneyIcon.find(moneyType);
    return icon == m_mapMoneyIcon.end() ? "icon_jinbi_2.png" : icon->second;
}

// Adds up the price of count further purchases after those already bought, as far as the money
// goes. With tiers of 10 below 3 and 20 below 5, 2 bought, 3 wanted and 35 owned, it adds 10 and
// 20, stops at 50 and returns 30 with affordable 2 and enough false. The tiers have to come with
// rising m_nBuyTimes, since number only goes up.
std::vector<int64_t> ShopDataManager::getPriceByBuyTimes(int count, int bought, bool twoPrices, bool& enough,
                                                         int& affordable) const {
    enough = true;
    affordable = 0;
    std::vector<int64_t> totals(2);
    int number = bought;  // purchases are numbered from 0; each tier ends below its m_nBuyTimes
    for (const TimePrice& tier : m_vecTimePrice) {
        for (; number < tier.m_nBuyTimes; number++) {
            // Asked before the next price is added, so a count of 0 costs nothing.
            if (affordable == count) return totals;
            std::vector<int64_t> withThis = totals;
            bool isPayable = true;
            // Totals are kept by the position of the price, not by currency, and the second
            // position counts only with twoPrices.
            for (size_t i = 0; i < tier.m_vecPrice.size() && i < (twoPrices ? 2 : 1); i++) {
                withThis[i] += tier.m_vecPrice[i].m_llAmount;
                isPayable &= withThis[i] <= GetMoneyAmountByMoneyType(tier.m_vecPrice[i].m_nMoneyType);
            }
            if (isPayable || affordable == 0) {  // the window shows at least the price of one
                totals = withThis;
                affordable++;
            }
            if (isPayable) continue;
            // Affordable can be 1 here although the money lacks even for that: 5 owned at a price
            // of 10 gives 10, 1 and false. So enough has to be read as well.
            enough = false;
            return totals;
        }
    }
    // The tiers ended first. Enough is still true, and affordable may be less than count.
    return totals;
}

void ShopDataManager::updateTip(const google::protobuf::RepeatedPtrField<PB_ShopStatusData>& states) {
    // Shops that the new list doesn't name lose their dot.
    m_mapTip.clear();
    for (const PB_ShopStatusData& state : states)
        m_mapTip.emplace(state.shoptype(), state.showtip() != 0);
}

bool ShopDataManager::getHasTipByType(int shopType) const {
    auto tip = m_mapTip.find(shopType);
    // A type that no list has named has no dot.
    return tip != m_mapTip.end() && tip->second;
}

bool ShopDataManager::getTip() const {
    return std::any_of(m_mapTip.begin(), m_mapTip.end(), [](const auto& tip) { return tip.second; });
}

void ShopDataManager::LoadHeartbeat(const SC21004& reply) {
    // An absent list arrives as an empty one and so puts out the dots, unlike the usual rule for
    // heartbeats.
    updateTip(reply.shopstatusdata());
}
