// How replies fill the pages of the market activities.

#include "messages/MarketActivities.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/Texts.h"

using TimesItem = TimesActivityItemDataStruct;
using ShopItem = GoodsActivityItemDataStruct;
using VipItem = VipsWeekShopActivityDataStruct::VipShopItemDataStruct;

// The first step of each UpdateDetail. The ids it stores are what setRewardTip later uses to find
// the activity's tab.
void MarketActivityDataManager::setHead(ActDetail& head, const PB_OpeActDetail& detail) const {
    head.m_nCaseId = detail.caseid();
    head.m_nCaseDetailId = detail.casedetailid();
    head.m_nActivityId = detail.activityid();
    head.m_llOpenTime = detail.activityopentime();
    head.m_llCloseTime = detail.activityclosetime();
    head.m_Close = Countdown(detail.closecountdown());
    head.m_strName = detail.activityname();
    head.m_strDescription = detail.activitydesc();
    head.m_nLink = detail.link();
    // The day repeat flag is taken from the selected tab, not from the reply, so the selected tab
    // should be the one whose details were asked for. With no valid selection it is false.
    bool isTab = m_nSelectedTab >= 0 && m_nSelectedTab < int(m_vecTab.size());
    head.m_bDayRepeat = isTab && m_vecTab[m_nSelectedTab].m_bDayRepeat;
}

// Finds the tab by case and case detail, without the activity id, and stops at the first match.
// When no tab matches, nothing changes.
void MarketActivityDataManager::setRewardTip(const ActDetail& head, bool hasTip) {
    for (TabDataStruct& tab : m_vecTab) {
        if (tab.m_nCaseId != head.m_nCaseId || tab.m_nCaseDetailId != head.m_nCaseDetailId) continue;
        tab.m_bHasRewardTip = hasTip;
        return;
    }
}

// Targets

template <class Entry>
static TimesItem toTarget(const Entry& entry, int target, const std::string& label) {
    // The target is also the key by which setTargetTaken finds the item again, so a caller has to
    // pass the same number that the reply to taking the reward will bring.
    TimesItem item;
    item.m_nTarget = target;
    item.m_strLabel = label;
    item.m_vecReward = toGoods(entry.rewards());
    item.m_nRewardStatus = entry.rewardstatus();
    return item;
}

static std::string progressText(int reached, int target) {
    // Progress is capped at the target: 7 of 5 shows as "5/5", 3 of 5 as "3/5".
    return std::to_string(std::min(reached, target)) + "/" + std::to_string(target);
}

// Six kinds of reply fill m_Times, each clearing the items first, so it holds the targets of one
// activity at a time. Login days have no label of their own: text 378 is filled with the number of
// days, and no progress is set.
void MarketActivityDataManager::UpdateDetail(const SC23804& reply) {
    setHead(m_Times, reply.actdetail());
    m_Times.m_vecItem.clear();
    for (const PB_OpeActContinuousLogin& entry : reply.continuousloginentries())
        m_Times.m_vecItem.push_back(toTarget(entry, entry.logindays(), langText(378, entry.logindays())));
    m_Times.Sort();
}

void MarketActivityDataManager::UpdateDetail(const SC23808& reply) {
    static const int kExtraActivity = 22;
    setHead(m_Times, reply.actdetail());
    m_Times.m_vecItem.clear();
    for (const PB_OpeActTimesTarget& entry : reply.timestargetentries()) {
        TimesItem item = toTarget(entry, entry.times(), formatText(entry.labeltext(), entry.times()));
        item.m_strProgress = progressText(reply.totaltimes(), entry.times());
        // Reads the activity id that setHead has just stored, so setHead must come before the
        // loop.
        item.m_bExtra = m_Times.m_nActivityId == kExtraActivity;
        m_Times.m_vecItem.push_back(item);
    }
    m_Times.Sort();
}

void MarketActivityDataManager::UpdateDetail(const SC23820& reply) {
    setHead(m_Times, reply.actdetail());
    m_Times.m_vecItem.clear();
    for (const PB_OpeActContinuousRecharge& entry : reply.continuousrechargeentries()) {
        // The entry's id is the target here, not the amount, because SC23844 names the taken
        // reward by id. The amount goes into the label and the progress instead.
        TimesItem item = toTarget(entry, entry.id(), formatText(entry.labeltext(), entry.rechargeamount()));
        item.m_strProgress = progressText(reply.totalrechargeamount(), entry.rechargeamount());
        item.m_bExtra = true;
        item.m_nBuyPrice = entry.buyprice();
        m_Times.m_vecItem.push_back(item);
    }
    m_Times.Sort();
}

void MarketActivityDataManager::UpdateDetail(const SC23840& reply) {
    setHead(m_Times, reply.actdetail());
    m_Times.m_vecItem.clear();
    for (const PB_OpeActConsumeTarget& entry : reply.consumetargetentries()) {
        // The amount to consume serves as key, label number and goal at once. With 120 consumed
        // and a target of 100, the progress reads "100/100".
        TimesItem item = toTarget(entry, entry.consume(), formatText(entry.labeltext(), entry.consume()));
        item.m_strProgress = progressText(reply.totalconsume(), entry.consume());
        m_Times.m_vecItem.push_back(item);
    }
    m_Times.Sort();
}

// A target here is the amount of a recharge. No progress text is set, so it keeps its default.
void MarketActivityDataManager::UpdateDetail(const SC23880& reply) {
    setHead(m_Times, reply.actdetail());
    m_Times.m_vecItem.clear();
    for (const PB_OpeActSingleRecharge& entry : reply.singlerechargeentries())
        m_Times.m_vecItem.push_back(
            toTarget(entry, entry.rechargeamount(), formatText(entry.labeltext(), entry.rechargeamount())));
    m_Times.Sort();
}

void MarketActivityDataManager::UpdateDetail(const SC23882& reply) {
    setHead(m_Times, reply.actdetail());
    m_Times.m_vecItem.clear();
    for (const PB_OpeActSignRecharge& entry : reply.signrechargeentries()) {
        TimesItem item = toTarget(entry, entry.signdays(), formatText(entry.labeltext(), entry.signdays()));
        item.m_bSign = true;
        item.m_nOriginalPrice = entry.originalprice();
        item.m_nSignBuyPrice = entry.buyprice();
        // The days signed so far and the day's recharge belong to the whole activity; each item
        // gets the same two numbers.
        item.m_nTotalSignDays = reply.totalsigndays();
        item.m_nDayRecharge = reply.dayrecharge();
        m_Times.m_vecItem.push_back(item);
    }
    m_Times.Sort();
}

// Only the target's number is used to find the item, so m_Times must still hold the activity from
// which the reward was taken.
void MarketActivityDataManager::setTargetTaken(int target) {
    bool canTakeMore = false;
    for (TimesItem& item : m_Times.m_vecItem) {
        // The status changes before the check below; otherwise the reward just taken would keep
        // the tip on. With targets 3 and 7 both ready, taking 3 leaves the tip on because of 7,
        // and taking 7 then turns it off.
        if (item.m_nTarget == target) item.m_nRewardStatus = TimesItem::Taken;
        canTakeMore |= item.m_nRewardStatus == TimesItem::CanTake;
    }
    m_Times.Sort();
    setRewardTip(m_Times, canTakeMore);
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23822& reply) {
    setTargetTaken(reply.logindays());
}
void MarketActivityDataManager::UpdateSingleItemData(const SC23824& reply) {
    setTargetTaken(reply.times());
}
void MarketActivityDataManager::UpdateSingleItemData(const SC23842& reply) {
    setTargetTaken(reply.consume());
}
// The id matches the target that UpdateDetail set from the entry's id.
void MarketActivityDataManager::UpdateSingleItemData(const SC23844& reply) {
    setTargetTaken(reply.id());
}
void MarketActivityDataManager::UpdateSingleItemData(const SC23848& reply) {
    setTargetTaken(reply.rechargeamount());
}
void MarketActivityDataManager::UpdateSingleItemData(const SC23850& reply) {
    setTargetTaken(reply.signdays());
}

// Announcements

void MarketActivityDataManager::UpdateDetail(const SC23806& reply) {
    setHead(m_Annouce, reply.actdetail());
}

void MarketActivityDataManager::UpdateDetail(const SC23818& reply) {
    setHead(m_Annouce, reply.actdetail());
    m_Annouce.m_strImage = reply.image();
    m_Annouce.m_strButton = reply.normalbtn();
    m_Annouce.m_strButtonPressed = reply.clickedbtn();
}

// Shops

// What the offers of all shops have.
template <class Item, class Offer>
static Item toOffer(const Offer& offer) {
    // Works for any pair of types with these field names, so renaming a field in one shop's item
    // breaks the build for its offers.
    Item item;
    item.m_nGoodsId = offer.goodsid();
    item.m_nCurrencyType = offer.currencytype();
    item.m_nListPrice = offer.originalprice();
    item.m_nDiscountPrice = offer.discountprice();
    item.m_nBuyLimit = offer.buytimeslimit();
    item.m_nBought = offer.buytimes();
    return item;
}

template <class Item, class Offer>
static Item toVipOffer(const Offer& offer) {
    Item item = toOffer<Item>(offer);
    item.m_nVipLimit = offer.viplimit();
    // A VIP limit of 0 means that the offer is open to everyone; the VIP text is made even then.
    item.m_bVipLimited = offer.viplimit() > 0;
    item.m_strVip = langText(397, offer.viplimit());
    return item;
}

template <class Item>
static Item* findOffer(std::vector<Item>& items, int goodsId) {
    // The pointer leads into the vector and holds only until that is refilled or grows. Null means
    // that the shop has no such goods, which callers must check.
    for (Item& item : items)
        if (item.m_nGoodsId == goodsId) return &item;
    return nullptr;
}

void MarketActivityDataManager::UpdateDetail(const SC23810& reply) {
    setHead(m_Goods, reply.actdetail());
    m_Goods.m_vecItem.clear();
    for (const PB_OpeActCommonLimitShopGoods& offer : reply.shopgoods()) {
        ShopItem& item = m_Goods.m_vecItem.emplace_back(toOffer<ShopItem>(offer));
        // An offer shows only the first of its goods; with an empty list the item keeps its
        // default goods.
        if (!offer.goods().empty()) item.m_Goods = toGoods(offer.goods(0));
    }
}

void MarketActivityDataManager::UpdateDetail(const SC23832& reply) {
    setHead(m_SevenDaysShop, reply.actdetail());
    m_SevenDaysShop.m_nCurrentDay = reply.curday();
    m_SevenDaysShop.m_bRefresh = true;
    m_SevenDaysShop.m_vecDay.clear();
    for (const PB_OpeAct7DaysShop& day : reply.shop()) {
        // The reference stays good through the inner loop, since m_vecDay grows only when the next
        // day begins.
        std::vector<ShopItem>& items = m_SevenDaysShop.m_vecDay.emplace_back();
        for (const PB_OpeAct7DaysShopGoods& offer : day.shopgoods())
            items.emplace_back(toVipOffer<ShopItem>(offer)).m_Goods = toGoods(offer.goods());
    }
}

void MarketActivityDataManager::UpdateDetail(const SC23834& reply) {
    setHead(m_VipsWeekShop, reply.actdetail());
    // Read before the loop because each item's text contains it. It is a copy from the time of the
    // reply: a VIP level gained later shows only after the next one.
    m_VipsWeekShop.m_nPlayerVip = localPlayer().GetPlayerVIP();
    m_VipsWeekShop.m_bRefresh = true;
    m_VipsWeekShop.m_vecItem.clear();
    for (const PB_OpeActVIPShopGoods& offer : reply.goods()) {
        VipItem& item = m_VipsWeekShop.m_vecItem.emplace_back(toVipOffer<VipItem>(offer));
        item.m_vecGoods = toGoods(offer.goods());
        item.m_strVipTag = "v" + std::to_string(offer.viplimit());
        item.m_strPlayerVip = langText(400, m_VipsWeekShop.m_nPlayerVip);
    }
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23826& reply) {
    // The reply brings the number bought so far, which replaces the old one rather than being
    // added to it. Goods that aren't in the list are passed over.
    if (ShopItem* item = findOffer(m_Goods.m_vecItem, reply.goodsid())) item->m_nBought = reply.buytimes();
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23836& reply) {
    // Goes on after a match, as the same goods may be offered on several days and each of them
    // must show the new number.
    for (std::vector<ShopItem>& day : m_SevenDaysShop.m_vecDay) {
        ShopItem* item = findOffer(day, reply.goodsid());
        if (!item) continue;
        item->m_nBought = reply.buytimes();
        // The limit changes only when the reply carries one; otherwise the limit from the page's
        // details stays.
        if (reply.has_buytimeslimit()) item->m_nBuyLimit = reply.buytimeslimit();
    }
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23838& reply) {
    VipItem* item = findOffer(m_VipsWeekShop.m_vecItem, reply.goodsid());
    if (item) item->m_nBought = reply.buytimes();
}

// Exchanges

void MarketActivityDataManager::UpdateDetail(const SC23814& reply) {
    setHead(m_Exchange, reply.actdetail());
    m_Exchange.m_vecItem.clear();
    for (const PB_OpeActItemExchange& entry : reply.itemexchangeentries()) {
        ExchangeActivityItemDataStruct& item = m_Exchange.m_vecItem.emplace_back();
        item.m_nId = entry.id();
        for (const PB_Item& consumed : entry.consumeitems())
            item.m_vecConsumed.push_back({GoodsType::Item, consumed.templateid(), consumed.amount()});
        for (const PB_CurrencyCost& cost : entry.costs()) {
            // Anything other than gold ingots is shown as gold. A currency has no template id,
            // hence the -1.
            bool isIngot = cost.currencytype() == currency_gold_ingot;
            item.m_vecCost.push_back({isIngot ? GoodsType::GoldIngot : GoodsType::Gold, -1, cost.cost()});
        }
        item.m_vecReward = toGoods(entry.exchangedrewards());
        item.m_nExchanged = entry.exchangetimes();
        item.m_nLimit = entry.exchangetimeslimit();
    }
    m_Exchange.Sort();
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23828& reply) {
    for (ExchangeActivityItemDataStruct& item : m_Exchange.m_vecItem) {
        if (item.m_nId != reply.id()) continue;
        item.m_nExchanged = reply.exchangedtimes();
        // It can stop at the first match, unlike the functions that take rewards, because no
        // reward tip has to be worked out from the remaining items.
        break;
    }
    // The number exchanged has changed, so the list is put in order again.
    m_Exchange.Sort();
}

// Heroes

void MarketActivityDataManager::UpdateDetail(const SC23812& reply) {
    setHead(m_HeroRecruit, reply.actdetail());
    m_HeroRecruit.m_vecItem.clear();
    for (const PB_OpeActHeroRecruit& entry : reply.herorecruitentries()) {
        HeroRecruitActivityItemDataStruct& item = m_HeroRecruit.m_vecItem.emplace_back();
        const HeroItemData* hero = heroes().GetDataById(entry.recruitheroid());
        item.m_nId = entry.id();
        // A hero unknown to the hero data gets an empty name; the rest of the item is still
        // filled.
        item.m_strHeroName = hero ? hero->m_strName : "";
        item.m_strDescription = entry.desc();
        item.m_strExtraDescription = entry.extradesc();
        item.m_Hero = {GoodsType::Hero, entry.recruitheroid(), 1};
        item.m_vecReward = toGoods(entry.rewards());
        item.m_nLink = entry.link();
        // The status becomes two flags: NotReached gives neither, CanTake gives reached only, and
        // any other status gives both.
        item.m_bReached = entry.rewardstatus() != TimesItem::NotReached;
        item.m_bReceived = item.m_bReached && entry.rewardstatus() != TimesItem::CanTake;
    }
    m_HeroRecruit.Sort();
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23830& reply) {
    bool canTakeMore = false;
    for (HeroRecruitActivityItemDataStruct& item : m_HeroRecruit.m_vecItem) {
        // Marked before the check, so that this reward no longer counts as one to take. The loop
        // runs to the end because the tip depends on the other items too.
        if (item.m_nId == reply.id()) item.m_bReceived = true;
        canTakeMore |= item.m_bReached && !item.m_bReceived;
    }
    m_HeroRecruit.Sort();
    setRewardTip(m_HeroRecruit, canTakeMore);
}

// Signing by recharging every day

void MarketActivityDataManager::UpdateDetail(const SC23816& reply) {
    setHead(m_TopUpSign, reply.actdetail());
    m_TopUpSign.m_strBackground = reply.bgimage();
    m_TopUpSign.m_nRechargeAmount = reply.rechargeamount();
    m_TopUpSign.m_nRechargeLimit = reply.rechargelimit();
    m_TopUpSign.m_nRechargeDays = reply.rechargedays();
    m_TopUpSign.m_nReceivedDays = reply.revrewarddays();
    m_TopUpSign.m_vecDay.clear();
    for (const PB_OpeActDailyRechargeReward& day : reply.dailyrewards()) {
        // The size before the push is the place of this day, counted from 0. With 2 days received,
        // places 0 and 1 are marked and place 2 isn't, so rewards count as taken in the order of
        // the days.
        bool isReceived = int(m_TopUpSign.m_vecDay.size()) < reply.revrewarddays();
        m_TopUpSign.m_vecDay.push_back({isReceived, toGoods(day.rewards())});
    }
    // Comes last, once the counts and the days are in place.
    m_TopUpSign.UpdateCurrentDay();
}

void MarketActivityDataManager::UpdateSingleItemData(const SC23846& reply) {
    int day = reply.revrewarddays();
    // The reply gives the number of days received, counted from 1, so 3 marks place 2. A number
    // outside the list marks no day but is still stored below.
    if (day >= 1 && day <= int(m_TopUpSign.m_vecDay.size())) m_TopUpSign.m_vecDay[day - 1].m_bReceived = true;
    m_TopUpSign.m_nReceivedDays = day;
    m_TopUpSign.UpdateCurrentDay();
    // The tip stays on while fewer days are received than recharged: with 5 recharged, 3 received
    // keeps it on and 5 turns it off. The recharged days are those of the last SC23816.
    setRewardTip(m_TopUpSign, day < m_TopUpSign.m_nRechargeDays);
}
