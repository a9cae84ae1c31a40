/*
 * Answers what a player asks of the shops and of the sign-in calendar. Both live in the player's
 * own panels, which the handlers change in place and then copy into the reply. A shop's goods are
 * laid out by stock, cut into pages by openPage and counted down by onBuy; player.openShop
 * remembers which shop a bare page request means. The calendar is reached through signCalendarOf,
 * which first moves it to the current month, so that what follows reads the right days.
 * renewSignIn opens the next day's gift and onSignInReward hands it out, with the month's goals
 * beside it.
 */
#include "engine/Clock.h"
#include "messages/Corps.pb.h"
#include "messages/Shops.pb.h"
#include "messages/SignIn.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Letters.h"
#include "sample/server/LineUps.h"
#include "sample/server/Player.h"
#include "sample/server/Tables.h"
#include "state/FunctionOpen.h"

// The upper end for one purchase in onBuy, and what onPrices reports for goods without a limit, so
// that the two agree.
static const int kMostAtOnce = 1000;

static PB_RoleProperty::PB_RolePropertyType coinOf(PB_MoneyType money) {
    static const std::map<int, PB_RoleProperty::PB_RolePropertyType> coins = {
        {PB_MoneyType::gold, PB_RoleProperty::gold},
        {PB_MoneyType::gold_ingot, PB_RoleProperty::gold_ingot},
        {PB_MoneyType::courage_medal, PB_RoleProperty::courage_medal},
        {PB_MoneyType::arena_score, PB_RoleProperty::arena_score},
        {PB_MoneyType::expedition, PB_RoleProperty::expedition_coin},
        {PB_MoneyType::hero_coin, PB_RoleProperty::hero_coin},
        {PB_MoneyType::wanted_coin, PB_RoleProperty::wanted_coin},
        {PB_MoneyType::army_group_type, PB_RoleProperty::army_group_coin},
        {PB_MoneyType::research_coin, PB_RoleProperty::research_coin},
    };
    // at() throws for a kind of money that isn't in the list, so a new one in a price needs its
    // entry here as well.
    return coins.at(money);
}

// Other goods: those of the second text of the same shop, 22502-12 for the second one, and the next time the
// first again.
static void stock(Player& player, int type) {
    constexpr int kOtherGoods = 10;
    player.resetPanel<SC22502>(type);
    player.resetPanel<SC22502>(type + kOtherGoods);
    // The count goes up first: from 0 it becomes 1, which is odd and brings the other goods; the
    // next delivery makes it 2 and leaves the shop's own.
    const bool areOther = ++player.deliveries[type] % 2 == 1;
    // A shop without a second text keeps its own goods on odd deliveries too. Only the goods are
    // taken over; the cost of a refresh and the rest stay those of the first text.
    if (areOther && player.findPanel(SC22502::PB_PackType, type + kOtherGoods))
        *player.panel<SC22502>(type).mutable_shop()->mutable_goodslist() =
            player.panel<SC22502>(type + kOtherGoods).shop().goodslist();
}

void bringNewGoods(Player& player) {
    // The numbers between the two ends needn't all have a panel; those without one are passed
    // over.
    for (int type = PB_ShopType_MIN; type <= PB_ShopType_MAX; type++)
        if (player.findPanel(SC22502::PB_PackType, type)) stock(player, type);
}

// What the player sees of a shop that has more to offer than fits on a page. That of his corps has a single
// one: by its place there the game knows which goods the shop's level opens.
static SC22502 openPage(Player& player, int type) {
    const SC22502& shop = player.panel<SC22502>(type);
    const bool isCorps = type == PB_ShopType::armyGroupShop;
    SC22502 page = shop;
    const int count = shop.shop().goodslist_size();
    // At least 1, as the size is divided by below and an empty corps shop would make it 0.
    const int size = isCorps ? std::max(count, 1) : 6;
    // A page past the end gives an empty list instead of a read beyond it: with 14 goods page 3
    // starts at 12 and shows two, page 4 starts at 18 and shows none. The bound of count + 1 keeps
    // a huge page number from overflowing the product.
    const int first = (std::clamp(shop.page(), 1, count + 1) - 1) * size;
    page.mutable_shop()->clear_goodslist();
    for (int i = first; i < std::min(first + size, count); ++i)
        *page.mutable_shop()->add_goodslist() = shop.shop().goodslist(i);
    // Rounded up: 14 goods on pages of 6 make (14 + 5) / 6 = 3 pages. An empty shop still has one.
    page.set_maxpage(std::max((count + size - 1) / size, 1));
    if (isCorps) page.mutable_shop()->add_params(player.panel<SC22836>().shoplevel());
    // The panel holds a moment in milliseconds, the reply wants the seconds left until then.
    page.mutable_shop()->set_remainrefreshtime(shop.shop().autorefreshtime() / 1000 -
                                               engine::Clock::seconds());
    return page;
}

// Some shops belong to a function of the game, that of the corps to its members.
static bool isLetIn(Player& player, int shopType) {
    static const std::map<int, int> functions = {
        {PB_ShopType::arena, FunctionId::Arena},
        {PB_ShopType::armyGroupShop, FunctionId::Corps},
        {PB_ShopType::expeditionShop, FunctionId::SpaceRuins},
        {PB_ShopType::wantedShop, FunctionId::WantedMissions},
    };
    // A shop that isn't in the list belongs to no function and passes this check.
    const auto function = functions.find(shopType);
    if (function != functions.end() && !isOpenTo(player, function->second))
        return player.refuse(tableRow("function_open", function->second).text("lockTip"));
    if (shopType == PB_ShopType::armyGroupShop && player.record.armygroupname().empty())
        return player.refuse("Only for those who are in a corps.");
    return true;
}

// A request for another page doesn't name the shop.
static void onShop(Player& player, const CS22501& request, SC22502& reply) {
    // Remembered even when the shop then turns out to be shut or locked, so page requests after it
    // are judged by the same shop.
    if (request.has_shoptype()) player.openShop = request.shoptype();
    if (!player.findPanel(SC22502::PB_PackType, player.openShop)) {
        player.refuse("This shop is shut.");
        return;
    }
    if (!isLetIn(player, player.openShop)) return;
    // A request without a page opens the first one. openPage deals with numbers that are too high,
    // and onRefresh reads the page stored here to stay on it.
    player.panel<SC22502>(player.openShop).set_page(std::max(request.page(), 1));
    reply = openPage(player, player.openShop);
}

static void onBuy(Player& player, const CS22503& request, SC22504& reply) {
    PB_Shop& shop = *player.panel<SC22502>(request.shoptype()).mutable_shop();
    PB_Goods* goods = findIn(shop.mutable_goodslist(), &PB_Goods::goodsid, request.goodsid());
    // A missing, zero or negative number counts as one; a negative one would otherwise make the
    // price negative too.
    const int times = std::clamp(request.buytimes(), 1, kMostAtOnce);
    // A total of -1 stands for goods without a limit: their remaining number is neither looked at
    // here nor lowered below.
    if (!goods || (goods->totalbuytimes() != -1 && goods->remainbuytimes() < times)) {
        player.refuse("It is sold out.");
        return;
    }
    // All prices are checked before the first is paid; otherwise goods that cost two kinds of
    // coins could take the one and then fail on the other. The product is made in long long, since
    // 3,000,000 times 1000 doesn't fit into an int.
    for (const PB_Price& price : goods->price().price()) {
        if (player.amountOf(coinOf(price.moneytype())) >= (long long)price.amount() * times) continue;
        player.refuse("You can't pay for that.");
        return;
    }
    for (const PB_Price& price : goods->price().price())
        player.pay(coinOf(price.moneytype()), (long long)price.amount() * times,
                   reply.mutable_changedproperties());
    // Lowered before the goods are copied into the reply, so that the player sees the new number.
    if (goods->totalbuytimes() != -1) goods->set_remainbuytimes(goods->remainbuytimes() - times);
    *reply.mutable_reward() = goods->reward();
    // The reward in the reply is for all the times together: 5 pieces bought 3 times make 15. What
    // is given below is this same reward.
    reply.mutable_reward()->set_amount(goods->reward().amount() * times);
    player.give(reply.reward(), reply.mutable_rewardsresult());
    *reply.mutable_goods() = *goods;
}

static void onRefresh(Player& player, const CS22505& request, SC22506& reply) {
    const PB_Price cost = player.panel<SC22502>(request.shoptype()).shop().manualrefreshcost();
    // A refresh that can't be paid for ends here, before the goods have changed.
    if (!player.pay(coinOf(cost.moneytype()), cost.amount(), reply.mutable_changedproperties())) return;
    // stock resets the whole panel, and the page with it, so the page is put aside here and set
    // again afterwards.
    const int page = player.panel<SC22502>(request.shoptype()).page();
    stock(player, request.shoptype());
    player.panel<SC22502>(request.shoptype()).set_page(page);
    *reply.mutable_shop() = openPage(player, request.shoptype()).shop();
}

// The same price however often: one step.
static void onPrices(Player& player, const CS22507& request, SC22508& reply) {
    PB_Shop& shop = *player.panel<SC22502>(request.shoptype()).mutable_shop();
    const PB_Goods* goods = findIn(shop.mutable_goodslist(), &PB_Goods::goodsid, request.goodsid());
    if (!goods) {
        player.refuse("It is sold out.");
        return;
    }
    reply.set_goodsid(request.goodsid());
    *reply.add_timepricelist()->mutable_price() = goods->price();
    // The one entry covers all purchases up to this number: 5 for goods with a total of 5, 1000
    // for those without a limit.
    reply.mutable_timepricelist(0)->set_buytimes(goods->totalbuytimes() == -1 ? kMostAtOnce
                                                                              : goods->totalbuytimes());
}

// Signing in: the month is the real one, and every player has come on some days of it.

// The last goal that he has reached this month; an empty row without one.
static const TableRow& goalOf(const PB_SignRewardPanel& panel) {
    // Starts from a row that isn't there, so that callers can ask the result whether a goal was
    // found.
    const TableRow* goal = &tableRow("sign_continue_reward", -1);
    // The last row that fits wins, so the table has to list a month's goals by rising days. With
    // goals at 5 and 10 days and 7 days signed, it is the one of 5.
    for (const TableRow& row : tableRows("sign_continue_reward"))
        if (row.number("month") == panel.month() && row.number("days") <= panel.signdays()) goal = &row;
    return *goal;
}

// A reward that he has left lying there comes after him.
static void sendGoal(Player& player, PB_SignRewardPanel& panel) {
    if (panel.hascontinuesignreward() && goalOf(panel))
        sendLetter(player, "Purser Pell", "You forgot this",
                   "Dear colleague,\nyou have come on " + goalOf(panel).text("days") +
                       " days, and left the gift for it on my desk.\nPell, Purser",
                   goalOf(panel).goods("reward"));
    // Cleared whether or not something was sent, so that the same gift doesn't go out again.
    panel.set_hascontinuesignreward(false);
}

// Moves the calendar to the current month and returns the panel itself, so what callers set in it
// stays. A signMonth of 0 means that no month has been noted yet: the days already in the panel
// are kept then. signstate isn't touched here but in renewSignIn.
PB_SignRewardPanel& signCalendarOf(Player& player) {
    PB_SignRewardPanel& panel = *player.panel<SC22702>().mutable_panel();
    // tm_mon counts from 0, the months in the tables from 1.
    const int month = engine::Clock::localDate().tm_mon + 1;
    if (player.signMonth != 0 && player.signMonth != month) {
        // Has to come before the days go to 0 and the new month is set, as goalOf finds the goal
        // by both.
        sendGoal(player, panel);
        panel.set_signdays(0);
    }
    player.signMonth = month;
    panel.set_month(month);
    return panel;
}

// Whoever has had all gifts of a month waits for the next one.
void renewSignIn(Player& player) {
    PB_SignRewardPanel& panel = signCalendarOf(player);
    // Looks for the day after the last signed one. After 30 days it asks for the value 31, and if
    // the month has no such row the state becomes received, which onSignInReward refuses.
    // Otherwise a new day opens, and a VIP share of the day before that hasn't been fetched
    // lapses.
    const TableRow& next =
        tableRow("sign_reward", {{"month", panel.month()}, {"value", panel.signdays() + 1}});
    panel.set_signstate(next ? PB_SignRewardPanel::sign_reward_not_received
                             : PB_SignRewardPanel::sign_reward_received);
}

static void onSignIn(Player& player, const CS22701&, SC22702& reply) {
    *reply.mutable_panel() = signCalendarOf(player);
}

static void onSignInReward(Player& player, const CS22703& request, SC22704& reply) {
    PB_SignRewardPanel& panel = signCalendarOf(player);
    const bool isGoal = request.fetchsignrewardmode() == fetch_continue_sign_rewards;
    // Of the daily gifts only one fetched in full is refused; the state in which the VIP share is
    // still open gets through.
    if (isGoal ? !panel.hascontinuesignreward()
               : panel.signstate() == PB_SignRewardPanel::sign_reward_received) {
        player.refuse("You have that already.");
        return;
    }
    reply.set_fetchsignrewardmode(request.fetchsignrewardmode());
    if (isGoal) {
        player.grant(goalOf(panel).goods("reward"), reply);
        panel.set_hascontinuesignreward(false);
    } else {
        // On some days there is twice as much from a VIP level on. Who hasn't got there yet can come back for
        // it.
        const bool isNew = panel.signstate() == PB_SignRewardPanel::sign_reward_not_received;
        if (isNew) {
            // Only a goal at exactly the new number of days counts, so its gift is laid out once,
            // on the day it is reached.
            const TableRow& goal =
                tableRow("sign_continue_reward", {{"month", panel.month()}, {"days", panel.signdays() + 1}});
            const bool isReached(goal);
            // First the old goal, if its gift is still there: sendGoal finds it by the days so far
            // and clears the flag. After the next two lines it would send the new goal's gift
            // instead.
            if (isReached) sendGoal(player, panel);
            panel.set_signdays(panel.signdays() + 1);
            if (isReached) panel.set_hascontinuesignreward(true);
        }
        // Read after the days have gone up, so a first visit gets the new day's row. A return for
        // the VIP share finds that row again, since the days stay as they are.
        const TableRow& day =
            tableRow("sign_reward", {{"month", panel.month()}, {"value", panel.signdays()}});
        const int vipLevel = day.number("vipLevel");
        const bool isVip = player.amountOf(PB_RoleProperty::vip_level) >= vipLevel;
        // He is back for the VIP share but still below its level.
        if (!isNew && !isVip) {
            player.refuse("Only for people with good taste.");
            return;
        }
        if (isNew) player.grant(day.goods("reward"), reply);
        // Say the day wants VIP level 3. A player at 2 gets the gift once, above, and the state
        // keeps the VIP share open; back at level 3 he skips the line above and gets it here. One
        // who has level 3 at once gets both together. With a vipLevel of 0 the day has no second
        // share.
        if (vipLevel > 0 && isVip) player.grant(day.goods("reward"), reply);
        panel.set_signstate(isVip ? PB_SignRewardPanel::sign_reward_received
                                  : PB_SignRewardPanel::sign_reward_vip_not_received);
    }
    *reply.mutable_panel() = panel;
}

extern const HandlerTable kShopHandlers = {
    handledBy(onShop),   handledBy(onBuy),    handledBy(onRefresh),
    handledBy(onPrices), handledBy(onSignIn), handledBy(onSignInReward),
};
