/*
 * Works out from the tables and the player's state which gifts are open to him, and hands each out
 * once. The panel, its badges and the taking of a gift all ask openGifts. What is taken goes into
 * the received list of that kind's panel, which openGifts reads again. Buying a fund sets the fund
 * id, which opens the growth gifts and adds a buyer to the count behind the gifts for all people.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/Gifts.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Player.h"
#include "sample/server/Tables.h"

// Gifts for turning up, staying, growing and buying. What has been taken stands in the player's own panel of
// each kind; what can be taken follows from the tables.

using GiftIds = std::vector<int>;

static bool contains(const google::protobuf::RepeatedField<int32_t>& ids, int id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

// at() throws for a kind that isn't listed, so a new kind needs its entry here. The last two share
// a table and differ in the column they pay from.
static const char* tableOf(PB_GiftBagType kind) {
    static const std::map<int, const char*> tables = {
        {online_gift, "gift_online"},
        {level_gift, "gift_level"},
        {open_server_gift, "gift_open_server"},
        {growth_fund_gift, "gift_growth_fund"},
        {people_normal_gift, "gift_all_people"},
        {people_luxury_gift, "gift_all_people"},
    };
    return tables.at(kind);
}

static SC22902& panelOf(Player& player, PB_GiftBagType kind) {
    return player.panel<SC22902>(kind);
}

// A broken minute is dropped before the earlier ones are added: logged in 150 seconds ago with 10
// minutes before gives 2 + 10 = 12.
int minutesPlayed(const Player& player) {
    return int(engine::Clock::seconds() - player.loginTime) / 60 + player.minutesBefore;
}

// The gifts for the first days end with the last of them.
static bool isOffered(Player& player, PB_GiftBagType kind) {
    return kind != open_server_gift ||
           panelOf(player, kind).hasreceivedgits_size() < int(tableRows("gift_open_server").size());
}

// The bands of gift_online: the last one whose level he has reached.
static int onlineBand(const Player& player) {
    // Stays 0 below the first level. Rows may stand in any order: with levels 1, 30 and 60, a
    // player of level 45 is in band 30.
    int band = 0;
    for (const TableRow& row : tableRows("gift_online"))
        if (row.number("level") <= player.amountOf(PB_RoleProperty::level))
            band = std::max(band, row.number("level"));
    return band;
}

// How many of the server's people have bought a fund.
static int fundBuyers(Player& player) {
    // The player adds himself to a fixed 64, so a gift that asks for 65 buyers opens with his own
    // purchase.
    return 64 + (panelOf(player, growth_fund_gift).fundid() > 0);
}

// What can be taken now.
static GiftIds openGifts(Player& player, PB_GiftBagType kind) {
    const SC22902& panel = panelOf(player, kind);
    const long long level = player.amountOf(PB_RoleProperty::level);
    const long long vip = player.amountOf(PB_RoleProperty::vip_level);
    GiftIds ids;
    if (kind == growth_fund_gift) {
        // The level doubles as the gift's id, so the received list of this kind holds levels: gift
        // 30 is open from level 30 until 30 is in the list.
        for (int gift : tableRow("gift_growth_fund", panel.fundid()).numbers("level"))  // each is a gift
            if (gift <= level && !contains(panel.hasreceivedgits(), gift)) ids.push_back(gift);
        return ids;
    }
    for (const TableRow& row : tableRows(tableOf(kind))) {
        bool isOpen = false;
        // The band has to match exactly: when he rises into the next one, what he left in the old
        // one closes.
        if (kind == online_gift)
            isOpen =
                row.number("level") == onlineBand(player) && row.number("minutes") <= minutesPlayed(player);
        if (kind == level_gift) isOpen = row.number("level") <= level;
        if (kind == open_server_gift) isOpen = row.number("day") <= dayOfWeek(player);
        if (kind == people_normal_gift) isOpen = row.number("buyers") <= fundBuyers(player);
        if (kind == people_luxury_gift)
            isOpen = row.number("buyers") <= fundBuyers(player) && row.number("vipLevel") <= vip;
        if (isOpen && !contains(panel.hasreceivedgits(), row.number("id"))) ids.push_back(row.number("id"));
    }
    return ids;
}

bool hasGifts(Player& player, PB_GiftBagType kind) {
    return !openGifts(player, kind).empty();
}

static void onPanel(Player& player, const CS22901& request, SC22902& reply) {
    const PB_GiftBagType kind = request.giftbagtype();
    // A copy: what is worked out below goes into the reply and not into the stored panel, where it
    // would pile up with every look.
    reply = panelOf(player, kind);
    reply.set_giftbagtype(kind);
    reply.set_playerloginlevel(onlineBand(player));
    reply.set_allpeoplecount(fundBuyers(player));
    for (int id : openGifts(player, kind))
        reply.add_canreceivegits(id);
    for (int other = online_gift; other <= people_luxury_gift; other++) {
        PB_GiftBagState& state = *reply.add_giftbagstates();
        state.set_giftbagtype(PB_GiftBagType(other));
        state.set_labelenable(isOffered(player, PB_GiftBagType(other)));
        state.set_hasgifts(hasGifts(player, PB_GiftBagType(other)));
    }
    if (kind != online_gift) return;
    for (const TableRow& row : tableRows("gift_online")) {
        const int id = row.number("id");
        // The first row of his band that is neither taken nor open counts as the next gift, so the
        // rows of a band have to stand in the order of their minutes.
        if (row.number("level") != onlineBand(player) || contains(reply.hasreceivedgits(), id) ||
            contains(reply.canreceivegits(), id))
            continue;
        reply.mutable_nextgiftreceivetime()->set_giftbagtype(kind);
        reply.mutable_nextgiftreceivetime()->set_giftid(id);
        // Whole minutes first, then the seconds already gone of the current one come off. For a
        // gift at 10 minutes, 450 seconds after login and with none before: 60 * (10 - 7) = 180,
        // less 450 % 60 = 30, leaves 150 seconds.
        const int left = 60 * (row.number("minutes") - minutesPlayed(player));
        reply.mutable_nextgiftreceivetime()->set_revgiftcountdown(
            1000LL * (left - (engine::Clock::seconds() - player.loginTime) % 60));
        return;
    }
}

static void onTakeGift(Player& player, const CS22903& request, SC22904& reply) {
    const PB_GiftBagType kind = request.giftbagtype();
    const GiftIds open = openGifts(player, kind);
    if (std::find(open.begin(), open.end(), request.giftid()) == open.end()) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    SC22902& panel = panelOf(player, kind);
    std::vector<PB_Reward> rewards;
    if (kind == growth_fund_gift) {
        const TableRow& fund = tableRow("gift_growth_fund", panel.fundid());
        const std::vector<int> levels = fund.numbers("level");
        // Levels and gains are parallel lists: with levels 20, 30 and 40, gift 30 has place 1 and
        // pays the second gain. The search finds it, because the open gifts come from the same
        // list.
        const auto place = std::find(levels.begin(), levels.end(), request.giftid()) - levels.begin();
        rewards = {fund.goods("gain").at(size_t(place))};
    } else {
        rewards = tableRow(tableOf(kind), request.giftid())
                      .goods(kind == people_luxury_gift ? "vipReward" : "reward");
    }
    // From here on openGifts leaves this gift out, so a second request is refused and the states
    // below no longer count it.
    panel.add_hasreceivedgits(request.giftid());
    player.grant(rewards, reply);
    reply.set_giftbagtype(kind);
    reply.mutable_giftbagstate()->set_giftbagtype(kind);
    reply.mutable_giftbagstate()->set_labelenable(isOffered(player, kind));
    reply.mutable_giftbagstate()->set_hasgifts(hasGifts(player, kind));
}

static void onBuyFund(Player& player, const CS22905& request, SC22906& reply) {
    SC22902& panel = panelOf(player, growth_fund_gift);
    const TableRow& fund = tableRow("gift_growth_fund", request.fundid());
    // The row is tested before its VIP level is read. A player can have one fund, whichever it is.
    if (!fund || panel.fundid() > 0 ||
        player.amountOf(PB_RoleProperty::vip_level) < fund.number("vipLevel")) {
        player.refuse("This fund isn't for you.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, fund.number("price"), reply.mutable_changedproperties()))
        return;
    panel.set_fundid(request.fundid());
    reply.set_fundid(request.fundid());
}

static void onFirstDays(Player& player, const CS22907&, SC22908& reply) {
    *reply.mutable_hasreceivedgits() = panelOf(player, open_server_gift).hasreceivedgits();
    for (int id : openGifts(player, open_server_gift))
        reply.add_canreceivegits(id);
}

extern const HandlerTable kWelfareHandlers = {
    handledBy(onPanel),
    handledBy(onTakeGift),
    handledBy(onBuyFund),
    handledBy(onFirstDays),
};
