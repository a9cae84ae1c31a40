#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "protobuf/Opcodes.h"
#include "sample/server/Player.h"

// Activities of the market. What they offer stands in the texts of their details; here is what taking, buying
// and exchanging does to them.

std::pair<unsigned, int> findActivity(Player& player, const CS23803& request) {
    const PB_OpeActLabel* label =
        findIn(player.panel<SC23802>().mutable_labels(), &PB_OpeActLabel::caseid, request.caseid());
    if (!label) return {0, 0};
    return {activityDetailReply(label->handletype()), request.caseid()};
}

// An entry whose reward is ready becomes one that is taken. The activity is marked as long as others wait.
template <class Entries, class Entry, class Reply>
static void take(Player& player, int caseId, Entries* entries, Entry* entry, Reply& reply) {
    if (!entry || entry->rewardstatus() != 1) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    entry->set_rewardstatus(2);
    player.grant(rewardsOf(entry->rewards()), reply);
    auto* labels = player.panel<SC23802>().mutable_labels();
    if (PB_OpeActLabel* label = findIn(labels, &PB_OpeActLabel::caseid, caseId))
        label->set_hasrewardtip(findIn(entries, &Entry::rewardstatus, 1) != nullptr);
}

static void onLoginDays(Player& player, const CS23821& request, SC23822& reply) {
    auto* entries = player.panel<SC23804>(request.caseid()).mutable_continuousloginentries();
    take(player, request.caseid(), entries,
         findIn(entries, &PB_OpeActContinuousLogin::logindays, request.logindays()), reply);
    reply.set_logindays(request.logindays());
}

static void onTimes(Player& player, const CS23823& request, SC23824& reply) {
    auto* entries = player.panel<SC23808>(request.caseid()).mutable_timestargetentries();
    take(player, request.caseid(), entries, findIn(entries, &PB_OpeActTimesTarget::times, request.times()),
         reply);
    reply.set_times(request.times());
}

static void onRecruit(Player& player, const CS23829& request, SC23830& reply) {
    auto* entries = player.panel<SC23812>(request.caseid()).mutable_herorecruitentries();
    take(player, request.caseid(), entries, findIn(entries, &PB_OpeActHeroRecruit::id, request.id()), reply);
    reply.set_id(request.id());
}

static void onSpent(Player& player, const CS23841& request, SC23842& reply) {
    auto* entries = player.panel<SC23840>(request.caseid()).mutable_consumetargetentries();
    take(player, request.caseid(), entries,
         findIn(entries, &PB_OpeActConsumeTarget::consume, request.consume()), reply);
    reply.set_consume(request.consume());
}

static void onRecharged(Player& player, const CS23843& request, SC23844& reply) {
    auto* entries = player.panel<SC23820>(request.caseid()).mutable_continuousrechargeentries();
    take(player, request.caseid(), entries, findIn(entries, &PB_OpeActContinuousRecharge::id, request.id()),
         reply);
    reply.set_id(request.id());
}

static void onSingleRecharge(Player& player, const CS23847& request, SC23848& reply) {
    auto* entries = player.panel<SC23880>(request.caseid()).mutable_singlerechargeentries();
    take(player, request.caseid(), entries,
         findIn(entries, &PB_OpeActSingleRecharge::rechargeamount, request.rechargeamount()), reply);
    reply.set_rechargeamount(request.rechargeamount());
}

static void onSigned(Player& player, const CS23849& request, SC23850& reply) {
    auto* entries = player.panel<SC23882>(request.caseid()).mutable_signrechargeentries();
    PB_OpeActSignRecharge* entry = findIn(entries, &PB_OpeActSignRecharge::signdays, request.signdays());
    const int price = entry && entry->rewardstatus() == 1 ? entry->buyprice() : 0;
    if (!player.pay(PB_RoleProperty::gold_ingot, price,
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    take(player, request.caseid(), entries, entry, reply);
    reply.set_signdays(request.signdays());
}

static void onDailyRecharge(Player& player, const CS23845& request, SC23846& reply) {
    SC23816& days = player.panel<SC23816>(request.caseid());
    if (days.revrewarddays() >= std::min(days.rechargedays(), days.dailyrewards_size())) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    player.grant(rewardsOf(days.dailyrewards(days.revrewarddays()).rewards()), reply);
    days.set_revrewarddays(days.revrewarddays() + 1);
    reply.set_revrewarddays(days.revrewarddays());
}

// Shops

template <class Goods, class Reply>
static void buy(Player& player, Goods* goods, const std::vector<PB_Reward>& rewards, Reply& reply) {
    if (!goods || goods->buytimeslimit() == 0) {
        player.refuse("It is sold out.");
        return;
    }
    const auto coin = goods->currencytype() == 1 ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
    if (!player.pay(coin, goods->discountprice(), reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    goods->set_buytimes(goods->buytimes() + 1);
    reply.set_goodsid(goods->goodsid());
    reply.set_buytimes(goods->buytimes());
    player.grant(rewards, reply);
}

static void onBuy(Player& player, const CS23825& request, SC23826& reply) {
    auto* goods = findIn(player.panel<SC23810>(request.caseid()).mutable_shopgoods(),
                         &PB_OpeActCommonLimitShopGoods::goodsid, request.goodsid());
    if (goods && goods->buytimes() >= goods->buytimeslimit()) goods = nullptr;
    buy(player, goods, goods ? rewardsOf(goods->goods()) : std::vector<PB_Reward>(), reply);
}

static void onBuyOfDay(Player& player, const CS23835& request, SC23836& reply) {
    SC23832& week = player.panel<SC23832>(request.caseid());
    PB_OpeAct7DaysShopGoods* goods = nullptr;
    for (PB_OpeAct7DaysShop& day : *week.mutable_shop())
        if (!goods && day.day() <= week.curday())
            goods = findIn(day.mutable_shopgoods(), &PB_OpeAct7DaysShopGoods::goodsid, request.goodsid());
    buy(player, goods, goods ? std::vector<PB_Reward>{goods->goods()} : std::vector<PB_Reward>(), reply);
    if (!player.refusal.empty()) return;
    goods->set_buytimeslimit(goods->buytimeslimit() - 1);  // here it is what is left
    reply.set_buytimeslimit(goods->buytimeslimit());
}

static void onBuyOfVip(Player& player, const CS23837& request, SC23838& reply) {
    auto* goods = findIn(player.panel<SC23834>(request.caseid()).mutable_goods(),
                         &PB_OpeActVIPShopGoods::goodsid, request.goodsid());
    if (goods && player.amountOf(PB_RoleProperty::vip_level) < goods->viplimit()) {
        player.refuse("This parcel isn't for you.");
        return;
    }
    if (goods && goods->buytimes() >= goods->buytimeslimit()) goods = nullptr;
    buy(player, goods, goods ? rewardsOf(goods->goods()) : std::vector<PB_Reward>(), reply);
}

static void onExchange(Player& player, const CS23827& request, SC23828& reply) {
    auto* swap = findIn(player.panel<SC23814>(request.caseid()).mutable_itemexchangeentries(),
                        &PB_OpeActItemExchange::id, request.id());
    if (!swap || (swap->exchangetimeslimit() != -1 && swap->exchangetimes() >= swap->exchangetimeslimit())) {
        player.refuse("Nobody wants that any more.");
        return;
    }
    for (const PB_Item& item : swap->consumeitems())
        if (player.ownedOf(item.templateid()) < item.amount())
            player.refuse("Something is missing for that.");
    if (!player.refusal.empty()) return;
    for (const PB_CurrencyCost& cost : swap->costs()) {
        const auto coin =
            cost.currencytype() == currency_gold ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
        if (!player.pay(coin, cost.cost(), reply.mutable_rewardsresult()->mutable_roleproperties())) return;
    }
    for (const PB_Item& item : swap->consumeitems())
        *reply.add_changeditems() = player.changeItem(item.templateid(), -item.amount());
    swap->set_exchangetimes(swap->exchangetimes() + 1);
    reply.set_id(request.id());
    reply.set_exchangedtimes(swap->exchangetimes());
    player.grant(rewardsOf(swap->exchangedrewards()), reply);
}

extern const HandlerTable kMarketHandlers = {
    handledBy(onLoginDays), handledBy(onTimes),          handledBy(onRecruit),  handledBy(onSpent),
    handledBy(onRecharged), handledBy(onSingleRecharge), handledBy(onSigned),   handledBy(onDailyRecharge),
    handledBy(onBuy),       handledBy(onBuyOfDay),       handledBy(onBuyOfVip), handledBy(onExchange),
};
