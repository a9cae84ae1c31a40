/*
 * Answers the recharge windows: products, the first reward, VIP parcels, and rewards for owning
 * certain heroes together. What a player has taken is kept in his own panels, which the handlers
 * check before and mark when they grant something. The hero suites are worked out again from his
 * heroes by suitesOf() whenever they are needed, and they are open only until their closing
 * moment.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/HeroSuites.pb.h"
#include "messages/Recharge.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// What real money buys. Nobody pays here: the products are only shown.

static void onProducts(Player&, const CS23901& request, SC23902& reply) {
    reply.set_looprefresh(request.looprefresh());
}

static void onFirstReward(Player& player, const CS23905&, SC23906& reply) {
    SC23904& panel = player.panel<SC23904>();
    // Status 1 means ready to be taken and 2 taken. It moves on before the goods are granted, so a
    // second request is refused.
    if (panel.firstrechargerewardstatus() != 1) {
        player.refuse("You have that already.");
        return;
    }
    panel.set_firstrechargerewardstatus(2);
    player.grant(tableRow("first_recharge_reward", 1).goods("reward"), reply);
}

static void onVipGifts(Player&, const CS23907& request, SC23908& reply) {
    reply.set_reqparam(request.reqparam());
}

static void onBuyVipGift(Player& player, const CS23909& request, SC23910& reply) {
    SC23908& bought = player.panel<SC23908>();
    const TableRow& gift = tableRow("vip_gift", request.viplevel());
    const auto& levels = bought.viplevels();
    // Three things rule a parcel out: no row for that level, a VIP level too low, or the level
    // already being among those bought.
    if (!gift || player.amountOf(PB_RoleProperty::vip_level) < request.viplevel() ||
        std::find(levels.begin(), levels.end(), request.viplevel()) != levels.end()) {
        player.refuse("This parcel isn't for you.");
        return;
    }
    // Nothing is recorded or granted unless the payment went through.
    if (!player.pay(PB_RoleProperty::gold_ingot, gift.number("price"),
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    bought.add_viplevels(request.viplevel());
    reply.set_viplevel(request.viplevel());
    player.grant(gift.goods("reward"), reply);
}

// Heroes who belong together

const Suites& suitesOf(Player& player) {
    // Brings the player's panel up to date with the table and his heroes: missing suites are
    // added, known ones keep their entry.
    Suites& suites = *player.panel<SC24002>().mutable_herosuitentries();
    for (const TableRow& row : tableRows("special_activity_hero_suit")) {
        PB_SpeActHeroSuit* suite = findIn(&suites, &PB_SpeActHeroSuit::id, row.number("id"));
        if (!suite) suite = suites.Add();
        suite->set_id(row.number("id"));
        bool isWhole = true;
        for (int hero : row.numbers("heroId"))
            isWhole = isWhole && findHeroOfTemplate(player, hero);
        // A taken reward stays at 2. Otherwise the status is 1 with all heroes there and 0 if one
        // is missing, so it can fall back when a hero leaves.
        if (suite->rewardstatus() != 2) suite->set_rewardstatus(isWhole);
    }
    return suites;
}

bool hasCrews(Player& player) {
    // The field holds the closing moment in milliseconds, hence the factor.
    return player.panel<SC24002>().closecountdown() > engine::Clock::seconds() * 1000LL;
}

static bool canSeeCrews(Player& player) {
    return hasCrews(player) || player.refuse("Too late: this is over.");
}

static void onSuites(Player& player, const CS24001&, SC24002& reply) {
    if (!canSeeCrews(player)) return;
    // The panel must be refreshed before it is copied, or heroes won since then wouldn't count.
    suitesOf(player);
    reply = player.panel<SC24002>();
}

static void onSuiteReward(Player& player, const CS24003& request, SC24004& reply) {
    if (!canSeeCrews(player)) return;
    suitesOf(player);
    PB_SpeActHeroSuit* suite =
        findIn(player.panel<SC24002>().mutable_herosuitentries(), &PB_SpeActHeroSuit::id, request.entryid());
    // Refuses an unknown suite, an incomplete one and one whose reward has been taken.
    if (!suite || suite->rewardstatus() != 1) {
        player.refuse("Somebody is missing.");
        return;
    }
    suite->set_rewardstatus(2);
    reply.set_entryid(request.entryid());
    player.grant(tableRow("special_activity_hero_suit", request.entryid()).goods("reward"), reply);
}

extern const HandlerTable kRechargeHandlers = {
    handledBy(onProducts),   handledBy(onFirstReward), handledBy(onVipGifts),
    handledBy(onBuyVipGift), handledBy(onSuites),      handledBy(onSuiteReward),
};
