/*
 * Runs the activities of the market: it lists the tabs that still have time, tells their details,
 * hands out what is reached, and sells or exchanges goods. All state is in the player's panels,
 * the tabs in SC23802 and each activity's own under its caseId. A reward goes from 0 to 1 when it
 * is reached and from 1 to 2 when it is taken. Taking, buying and exchanging check the time before
 * they pay and grant, and failures are noted with refuse(). renewMarket() does the step to a new
 * day and begins everything anew once all tabs have ended.
 */
#include <algorithm>
#include <cmath>

#include "engine/Clock.h"
#include "messages/HeroSuites.pb.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/MarketActivities.pb.h"
#include "messages/NewServer.pb.h"
#include "protobuf/Opcodes.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"

// Activities of the market. Their tabs stand in 23802.txt. What an activity offers stands in a text of its
// own, named after its reply and its caseId; here is what taking, buying and exchanging does to it.

static auto* tabsOf(Player& player) {
    // This points to the stored tabs themselves, so a change through it lasts.
    return player.panel<SC23802>().mutable_labels();
}

static long long timeLeft(const PB_OpeActLabel& tab) {  // in milliseconds
    // The cast keeps the subtraction signed: an end that has passed gives a negative number, which
    // becomes 0. The rest of the code takes 0 as over.
    return std::max(0LL, (long long)tab.activityclosetime() - engine::Clock::seconds() * 1000LL);
}

// Null, and a refusal, when it isn't there any more.
static PB_OpeActLabel* runningActivity(Player& player, int caseId) {
    // An unknown caseId and an activity that has ended get the same refusal.
    PB_OpeActLabel* tab = findIn(tabsOf(player), &PB_OpeActLabel::caseid, caseId);
    if (tab && timeLeft(*tab) > 0) return tab;
    player.refuse("Too late: this is over.");
    return nullptr;
}

// What he has done elsewhere counts.
static void updateProgress(Player& player, const PB_OpeActLabel& tab) {
    constexpr int kStagesPassed = 2;     // an achieve_type
    constexpr int kBagsOfDiamonds = 22;  // an activity that counts something else
    if (tab.handletype() == times_target && tab.activityid() != kBagsOfDiamonds) {
        SC23808& targets = player.panel<SC23808>(tab.caseid());
        // The total has to be set before the targets are compared with it. At 30 the targets for
        // 10, 20 and 30 open and the one for 40 stays at 0. Targets at 1 or 2 are left alone, so
        // nothing taken opens again.
        targets.set_totaltimes(progressOf(player, kStagesPassed));
        for (PB_OpeActTimesTarget& target : *targets.mutable_timestargetentries())
            if (target.rewardstatus() == 0 && target.times() <= targets.totaltimes())
                target.set_rewardstatus(1);
    }
    if (tab.handletype() == consume_total) {
        SC23840& targets = player.panel<SC23840>(tab.caseid());
        // All activities of this kind read the same sum, which beginNewEvents() sets back to 0.
        targets.set_totalconsume(int(player.spentDiamonds));
        for (PB_OpeActConsumeTarget& target : *targets.mutable_consumetargetentries())
            if (target.rewardstatus() == 0 && target.consume() <= targets.totalconsume())
                target.set_rewardstatus(1);
    }
    if (tab.handletype() == hero_recruit)
        for (PB_OpeActHeroRecruit& hero : *player.panel<SC23812>(tab.caseid()).mutable_herorecruitentries())
            if (hero.rewardstatus() == 0 && findHeroOfTemplate(player, hero.recruitheroid()))
                hero.set_rewardstatus(1);
}

// Gives the opcode and caseId under which the details are kept, the same pair that findPanel()
// gets in hasReward(). Progress is worked out first so that the details show it. An unknown caseId
// gives two zeros.
std::pair<unsigned, int> findActivity(Player& player, const CS23803& request) {
    const PB_OpeActLabel* tab = findIn(tabsOf(player), &PB_OpeActLabel::caseid, request.caseid());
    if (!tab) return {0, 0};
    updateProgress(player, *tab);
    return {activityDetailReply(tab->handletype()), request.caseid()};
}

// Whether a list of the message has an entry that is reached and not taken.
static bool hasOpenReward(const google::protobuf::Message& details) {
    // Reflection is used because each kind of activity has a message type of its own, and a new
    // kind needs no change here as long as its entries have a rewardStatus.
    const google::protobuf::Reflection& fields = *details.GetReflection();
    std::vector<const google::protobuf::FieldDescriptor*> filled;
    fields.ListFields(details, &filled);
    for (const google::protobuf::FieldDescriptor* list : filled) {
        // Single fields, lists of plain values and entries without a rewardStatus give null, and
        // the loop below then doesn't run.
        const auto* status = list->is_repeated() && list->message_type()
                                 ? list->message_type()->FindFieldByName("rewardStatus")
                                 : nullptr;
        for (int i = 0; status && i < fields.FieldSize(details, list); i++) {
            const google::protobuf::Message& entry = fields.GetRepeatedMessage(details, list, i);
            // GetInt32() demands that rewardStatus is an int32 in each of these messages.
            if (entry.GetReflection()->GetInt32(entry, status) == 1) return true;
        }
    }
    return false;
}

static bool hasReward(Player& player, const PB_OpeActLabel& tab) {
    // Without this, a target that was reached a moment ago would still stand at 0.
    updateProgress(player, tab);
    if (tab.handletype() == daily_recharge) {
        const SC23816& days = player.panel<SC23816>(tab.caseid());
        // Here two counts take the place of a status: with three days recharged and two taken, one
        // is waiting.
        return days.revrewarddays() < days.rechargedays();
    }
    const auto* details = player.findPanel(activityDetailReply(tab.handletype()), tab.caseid());
    return details && hasOpenReward(*details);
}

bool hasMarketRewards(Player& player) {
    const auto& tabs = *tabsOf(player);
    // The time is asked first, so a tab that has ended neither counts nor has its progress
    // updated.
    return std::any_of(tabs.begin(), tabs.end(),
                       [&](const auto& tab) { return timeLeft(tab) > 0 && hasReward(player, tab); });
}

bool doublesTrials(Player& player) {
    // This one is looked up by its kind, as the caller has no caseId to give.
    const PB_OpeActLabel* tab = findIn(tabsOf(player), &PB_OpeActLabel::handletype, double_rewards);
    return tab && timeLeft(*tab) > 0;
}

// The day after the last event has ended, all of them begin anew. Their numbers tell the game that they are
// others.
static void beginNewEvents(Player& player) {
    constexpr int kNextTime = 1000;
    // It must be a copy: the reset on the next line replaces the panel, and the old numbers are
    // needed in the loop.
    SC23802 before = player.panel<SC23802>();
    player.resetPanel<SC23802>();
    for (PB_OpeActLabel& tab : *tabsOf(player)) {
        const PB_OpeActLabel* last = findIn(before.mutable_labels(), &PB_OpeActLabel::caseid, tab.caseid());
        // The number grows from round to round: 23 becomes 1023 and then 2023. A tab that wasn't
        // there before keeps the number it comes with.
        if (last) tab.set_casedetailid(last->casedetailid() + kNextTime);
        // The details go back as well, and with them the statuses and the counts of what was
        // bought.
        player.resetPanel(activityDetailReply(tab.handletype()), tab.caseid());
    }
    player.resetPanel<SC23710>();  // the lucky cat and the rare post are back as well
    player.resetPanel<SC24502>();
    // The suites are saved before their panel is reset and put back after it.
    const Suites crews = suitesOf(player);  // whoever has been paid for one stays so
    player.resetPanel<SC24002>();
    *player.panel<SC24002>().mutable_herosuitentries() = crews;
    // Otherwise what was spent in the old round would open the targets of the new one at the next
    // updateProgress().
    player.spentDiamonds = 0;
}

// Whoever comes on the next day has come one day more, and who stays away begins again; a week's events go on
// to their next page.
void renewMarket(Player& player) {
    const auto& tabs = *tabsOf(player);
    // A single tab with time left is enough to keep the round going. An empty list counts as
    // ended, since all_of() is true for it.
    if (std::all_of(tabs.begin(), tabs.end(), [](const auto& tab) { return timeLeft(tab) == 0; })) {
        beginNewEvents(player);
        // The new events start as their texts have them, without the step for the day below.
        return;
    }
    for (const PB_OpeActLabel& tab : *tabsOf(player)) {
        if (tab.handletype() == continuous_login) {
            SC23804& days = player.panel<SC23804>(tab.caseid());
            // Four days become five, or one if he was away. Days that are open or taken keep their
            // status even when the count falls back.
            days.set_continuouslogindays(player.wasAway ? 1 : days.continuouslogindays() + 1);
            for (PB_OpeActContinuousLogin& day : *days.mutable_continuousloginentries())
                if (day.rewardstatus() == 0 && day.logindays() <= days.continuouslogindays())
                    day.set_rewardstatus(1);
        }
        if (tab.handletype() == day7Shop && timeLeft(tab) > 0) {
            // Its end tells the day: it may be another week, which has begun while he was away.
            const double left = double(tab.activityclosetime() / 1000 - nextTime(0)) / 86400;
            SC23832& week = player.panel<SC23832>(tab.caseid());
            // The page follows from the days that are left after nextTime(0): with seven pages and
            // three days left it is the fourth. Rounding evens out an end that is some minutes or
            // an hour off a whole day.
            week.set_curday(week.shop_size() - int(std::lround(left)));
        }
    }
}

static void onTabs(Player& player, const CS23801&, SC23802& reply) {
    reply.clear_labels();
    for (const PB_OpeActLabel& tab : *tabsOf(player)) {
        if (timeLeft(tab) == 0) continue;
        PB_OpeActLabel& told = *reply.add_labels();
        // The whole tab is copied first, since it would otherwise overwrite the two fields that
        // are worked out below. The stored tab doesn't get them.
        told = tab;
        told.set_closecountdown(timeLeft(tab));
        told.set_hasrewardtip(hasReward(player, tab));
    }
}

// The details of every kind begin alike, with what the tab says too.
static void onDetails(Player& player, const google::protobuf::Message& request,
                      google::protobuf::Message& reply) {
    // The cast holds because the table below registers this handler for CS23803 and nothing else.
    const PB_OpeActLabel* tab = runningActivity(player, static_cast<const CS23803&>(request).caseid());
    if (!tab) return;
    // The type of the reply depends on the activity, so the common part is found by its name. Each
    // of these types must have an actDetail that is a PB_OpeActDetail.
    const auto* head = reply.GetDescriptor()->FindFieldByName("actDetail");
    auto& detail = static_cast<PB_OpeActDetail&>(*reply.GetReflection()->MutableMessage(&reply, head));
    detail.set_caseid(tab->caseid());
    // After beginNewEvents() this is the raised number, by which the game knows the round.
    detail.set_casedetailid(tab->casedetailid());
    detail.set_activityid(tab->activityid());
    detail.set_activityopentime(tab->activityopentime());
    detail.set_activityclosetime(tab->activityclosetime());
    detail.set_closecountdown(timeLeft(*tab));
    detail.set_activityname(tab->label());
    // A link that the activity's own text gives is kept, and -1 is filled in where it has none.
    if (!detail.has_link()) detail.set_link(-1);
}

// An entry whose reward is ready becomes one that is taken. Some cost diamonds even then.
template <class Entry, class Reply>
static void take(Player& player, int caseId, Entry* entry, Reply& reply, int price = 0) {
    if (!runningActivity(player, caseId)) return;
    // A null entry, one that isn't reached and one that is taken already all end here, so callers
    // may pass on what they found without a check.
    if (!entry || entry->rewardstatus() != 1) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    // A negative price costs nothing, as max() makes it 0.
    if (!player.pay(PB_RoleProperty::gold_ingot, std::max(price, 0),
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    // The status changes after the payment, so whoever can't pay can still take it later.
    entry->set_rewardstatus(2);
    player.grant(rewardsOf(entry->rewards()), reply);
}

static void onLoginDays(Player& player, const CS23821& request, SC23822& reply) {
    auto* entries = player.panel<SC23804>(request.caseid()).mutable_continuousloginentries();
    // The day itself is the key of an entry, and renewMarket() is what opens it.
    take(player, request.caseid(), findIn(entries, &PB_OpeActContinuousLogin::logindays, request.logindays()),
         reply);
    reply.set_logindays(request.logindays());
}

static void onTimes(Player& player, const CS23823& request, SC23824& reply) {
    // The statuses aren't worked out here. updateProgress() has set them when the tabs or the
    // details were asked for.
    auto* entries = player.panel<SC23808>(request.caseid()).mutable_timestargetentries();
    take(player, request.caseid(), findIn(entries, &PB_OpeActTimesTarget::times, request.times()), reply);
    reply.set_times(request.times());
}

static void onRecruit(Player& player, const CS23829& request, SC23830& reply) {
    auto* entries = player.panel<SC23812>(request.caseid()).mutable_herorecruitentries();
    // The key is the id of the entry and not that of the hero who had to be recruited.
    take(player, request.caseid(), findIn(entries, &PB_OpeActHeroRecruit::id, request.id()), reply);
    reply.set_id(request.id());
}

static void onSpent(Player& player, const CS23841& request, SC23842& reply) {
    auto* entries = player.panel<SC23840>(request.caseid()).mutable_consumetargetentries();
    // The amount to be spent is the key, so two targets of one activity can't share the same
    // amount.
    take(player, request.caseid(), findIn(entries, &PB_OpeActConsumeTarget::consume, request.consume()),
         reply);
    reply.set_consume(request.consume());
}

static void onRecharged(Player& player, const CS23843& request, SC23844& reply) {
    auto* entries = player.panel<SC23820>(request.caseid()).mutable_continuousrechargeentries();
    PB_OpeActContinuousRecharge* entry = findIn(entries, &PB_OpeActContinuousRecharge::id, request.id());
    // The price is read here, before take() checks the entry, so null needs its own case. The 0 is
    // never paid, as take() refuses a null entry first.
    take(player, request.caseid(), entry, reply, entry ? entry->buyprice() : 0);
    reply.set_id(request.id());
}

static void onSingleRecharge(Player& player, const CS23847& request, SC23848& reply) {
    auto* entries = player.panel<SC23880>(request.caseid()).mutable_singlerechargeentries();
    // Entries are told apart by the amount of the recharge, and taking one costs nothing more.
    take(player, request.caseid(),
         findIn(entries, &PB_OpeActSingleRecharge::rechargeamount, request.rechargeamount()), reply);
    reply.set_rechargeamount(request.rechargeamount());
}

static void onSigned(Player& player, const CS23849& request, SC23850& reply) {
    auto* entries = player.panel<SC23882>(request.caseid()).mutable_signrechargeentries();
    PB_OpeActSignRecharge* entry = findIn(entries, &PB_OpeActSignRecharge::signdays, request.signdays());
    // As with onRecharged(), an entry can have a price on top of being ready.
    take(player, request.caseid(), entry, reply, entry ? entry->buyprice() : 0);
    reply.set_signdays(request.signdays());
}

// When all days are done, what the last one begins with is there once more.
static void onDailyRecharge(Player& player, const CS23845& request, SC23846& reply) {
    SC23816& days = player.panel<SC23816>(request.caseid());
    if (!runningActivity(player, request.caseid())) return;
    const int taken = days.revrewarddays(), all = days.dailyrewards_size();
    // The number of days taken is also the index of the next one. With three days recharged and
    // two taken, index 2 is granted, the third day, and the count becomes 3.
    if (taken < std::min(days.rechargedays(), all)) {
        player.grant(rewardsOf(days.dailyrewards(taken).rewards()), reply);
    } else if (all > 0 && taken == all) {
        // With seven days this happens at a count of exactly 7. It then becomes 8, and the next
        // request is refused. The last day must have at least one reward.
        player.grant({days.dailyrewards(all - 1).rewards(0)}, reply);
    } else {
        player.refuse("There is nothing to take yet.");
        return;
    }
    days.set_revrewarddays(taken + 1);
    reply.set_revrewarddays(taken + 1);
}

// Shops. A limit of -1 is none.

static bool isLeft(int limit, int bought) {
    // A limit of 3 lets him buy at 0, 1 and 2 bought, and stops him at 3.
    return limit == -1 || bought < limit;
}

template <class Goods, class Reply>
static void buy(Player& player, int caseId, Goods* goods, const std::vector<PB_Reward>& rewards,
                Reply& reply) {
    if (!runningActivity(player, caseId)) return;
    // Callers pass null for goods that don't exist as well as for those whose limit is reached.
    if (!goods) {
        player.refuse("It is sold out.");
        return;
    }
    // Currency 1 is gold, and every other number is paid in gold_ingot.
    const auto coin = goods->currencytype() == 1 ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
    if (!player.pay(coin, goods->discountprice(), reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    // The purchase counts once it is paid, and the reply is filled after that so that it tells the
    // new number.
    goods->set_buytimes(goods->buytimes() + 1);
    reply.set_goodsid(goods->goodsid());
    reply.set_buytimes(goods->buytimes());
    player.grant(rewards, reply);
}

static void onBuy(Player& player, const CS23825& request, SC23826& reply) {
    auto* goods = findIn(player.panel<SC23810>(request.caseid()).mutable_shopgoods(),
                         &PB_OpeActCommonLimitShopGoods::goodsid, request.goodsid());
    if (goods && !isLeft(goods->buytimeslimit(), goods->buytimes())) goods = nullptr;
    // The rewards are worked out before buy() can look at goods, so null gets an empty list here.
    buy(player, request.caseid(), goods, goods ? rewardsOf(goods->goods()) : std::vector<PB_Reward>(), reply);
}

// Here the limit is what is left.
static void onBuyOfDay(Player& player, const CS23835& request, SC23836& reply) {
    SC23832& week = player.panel<SC23832>(request.caseid());
    PB_OpeAct7DaysShopGoods* goods = nullptr;
    // Pages of later days aren't searched: on day 3, goods of day 5 count as sold out. The search
    // ends with the first match.
    for (PB_OpeAct7DaysShop& day : *week.mutable_shop())
        if (!goods && day.day() <= week.curday())
            goods = findIn(day.mutable_shopgoods(), &PB_OpeAct7DaysShopGoods::goodsid, request.goodsid());
    if (goods && player.amountOf(PB_RoleProperty::vip_level) < goods->viplimit()) {
        player.refuse("This isn't for you.");
        return;
    }
    // 0 means that none are left, while -1 passes as no limit.
    if (goods && goods->buytimeslimit() == 0) goods = nullptr;
    buy(player, request.caseid(), goods,
        goods ? std::vector<PB_Reward>{goods->goods()} : std::vector<PB_Reward>(), reply);
    // buy() returns nothing, so the refusal has to tell how it went. It also guards the lines
    // below, which read goods, from the null that buy() refuses.
    if (!player.refusal.empty()) return;
    // A limit of 3 becomes 2 with each purchase counted here, and -1 stays as it is.
    if (goods->buytimeslimit() > 0) goods->set_buytimeslimit(goods->buytimeslimit() - 1);
    reply.set_buytimeslimit(goods->buytimeslimit());
}

static void onBuyOfVip(Player& player, const CS23837& request, SC23838& reply) {
    auto* goods = findIn(player.panel<SC23834>(request.caseid()).mutable_goods(),
                         &PB_OpeActVIPShopGoods::goodsid, request.goodsid());
    // A level equal to the limit is enough. This is asked before the stock, so the refusal names
    // the true reason.
    if (goods && player.amountOf(PB_RoleProperty::vip_level) < goods->viplimit()) {
        player.refuse("This parcel isn't for you.");
        return;
    }
    // Unlike in the shop of the day, the limit stays fixed here and is compared with the number
    // bought.
    if (goods && !isLeft(goods->buytimeslimit(), goods->buytimes())) goods = nullptr;
    buy(player, request.caseid(), goods, goods ? rewardsOf(goods->goods()) : std::vector<PB_Reward>(), reply);
}

static void onExchange(Player& player, const CS23827& request, SC23828& reply) {
    auto* swap = findIn(player.panel<SC23814>(request.caseid()).mutable_itemexchangeentries(),
                        &PB_OpeActItemExchange::id, request.id());
    if (!runningActivity(player, request.caseid())) return;
    if (!swap || !isLeft(swap->exchangetimeslimit(), swap->exchangetimes())) {
        player.refuse("Nobody wants that any more.");
        return;
    }
    // All items are checked before anything is paid or removed, so a missing second item doesn't
    // cost him the first.
    for (const PB_Item& item : swap->consumeitems())
        if (player.ownedOf(item.templateid()) < item.amount())
            player.refuse("Something is missing for that.");
    if (!player.refusal.empty()) return;
    for (const PB_CurrencyCost& cost : swap->costs()) {
        const auto coin =
            cost.currencytype() == currency_gold ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
        if (!player.pay(coin, cost.cost(), reply.mutable_rewardsresult()->mutable_roleproperties())) return;
    }
    // The negative amount takes the items away, and what changeItem() returns tells the game about
    // each.
    for (const PB_Item& item : swap->consumeitems())
        *reply.add_changeditems() = player.changeItem(item.templateid(), -item.amount());
    // This is the number that isLeft() compares with the limit at the next exchange.
    swap->set_exchangetimes(swap->exchangetimes() + 1);
    reply.set_id(request.id());
    reply.set_exchangedtimes(swap->exchangetimes());
    player.grant(rewardsOf(swap->exchangedrewards()), reply);
}

// onDetails stands here with its packet type because it takes plain messages, while the others
// name their request and reply types in their parameters.
extern const HandlerTable kMarketHandlers = {
    {CS23803::PB_PackType, onDetails},
    handledBy(onTabs),
    handledBy(onLoginDays),
    handledBy(onTimes),
    handledBy(onRecruit),
    handledBy(onSpent),
    handledBy(onRecharged),
    handledBy(onSingleRecharge),
    handledBy(onSigned),
    handledBy(onDailyRecharge),
    handledBy(onBuy),
    handledBy(onBuyOfDay),
    handledBy(onBuyOfVip),
    handledBy(onExchange),
};
