/*
 * Takes members' gifts for hall, shop and mine, and runs the daily digging for gold. A gift is
 * checked, paid for, credited to the member and then put through grow, whose result goes both into
 * the stored state and into the reply. The mine's heap lives in the stored SC22830: mineOf brings
 * it up to date, onDig multiplies it and onCollect pays it out once. renewCorps starts the
 * counters anew and posts a heap that was begun but not collected; corpsTips reads the same state
 * for the red dots.
 */
#include "messages/Corps.pb.h"
#include "records/TowerDefence.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Corps.h"
#include "sample/server/Letters.h"
#include "sample/server/Tables.h"

// What members give to the buildings, and the gold mine. The hall stands in the board of the corps, shop and
// mine in the panel of the workshop.

namespace {

// In the log. The shop's and the mine's event follow.
constexpr int kGaveToHall = 8;
constexpr int kGaveToWorkshop = 9;
constexpr int kHallHasGrown = 10;

// Exp counts from the start of the current level, not from the beginning; needed is what the next
// level costs.
struct Growth {
    int level;
    int exp;
    int needed;
};

// Gains one level at most and carries the rest over, while the next level costs double. A building
// at 90 of 100 that gets 30 goes up one level and stands at 20 of 200.
Growth grow(Growth building, int gift, const char* levels) {
    building.exp += gift;
    if (building.exp < building.needed) return building;
    // Without a row for the next level the building is finished: its bar stays full, and further
    // gifts leave it as it is.
    if (!tableRow(levels, building.level + 1)) return {building.level, building.needed, building.needed};
    return {building.level + 1, building.exp - building.needed, building.needed * 2};
}

void growHall(PB_ArmyGroup& hall, int gift, SC22828& reply) {
    const Growth now =
        grow({hall.halllevel(), hall.hallexp(), hall.maxhallexp()}, gift, "army_group_hall_upgrade");
    hall.set_halllevel(now.level);
    hall.set_hallexp(now.exp);
    hall.set_maxhallexp(now.needed);
    // Read from the row of the level just reached, so the corps may take in more members as soon
    // as the hall grows.
    hall.set_maxmembernum(tableRow("army_group_hall_upgrade", now.level).number("value"));
    reply.set_level(now.level);
    reply.set_exp(now.exp);
    reply.set_maxexp(now.needed);
}

void growWorkshop(SC22836& workshop, bool isShop, int gift, SC22828& reply) {
    const Growth before = isShop ? Growth{workshop.shoplevel(), workshop.shopexp(), workshop.maxshopexp()}
                                 : Growth{workshop.minelevel(), workshop.mineexp(), workshop.maxmineexp()};
    const Growth now = grow(before, gift, isShop ? "army_group_shop_upgrade" : "army_group_mine_upgrade");
    if (isShop) {
        workshop.set_shoplevel(now.level);
        workshop.set_shopexp(now.exp);
        workshop.set_maxshopexp(now.needed);
    } else {
        workshop.set_minelevel(now.level);
        workshop.set_mineexp(now.exp);
        workshop.set_maxmineexp(now.needed);
    }
    reply.set_level(now.level);
    reply.set_exp(now.exp);
    reply.set_maxexp(now.needed);
}

// His contribution stands in two places, in self and in his line among the members. Self is raised
// and the line copied from it, so both must be kept together.
void contribute(Player& player, PB_ArmyGroupBoard& board, int gift) {
    board.mutable_self()->set_contribution(board.self().contribution() + gift);
    for (PB_ArmyGroupMember& member : *board.mutable_members())
        if (member.view().roleid() == player.record.playerid())
            member.set_contribution(board.self().contribution());
}

void onDonate(Player& player, const CS22827& request, SC22828& reply) {
    PB_ArmyGroupBoard* board = corpsOf(player);
    if (!board) return;
    const TableRow& gift = tableRow("army_group_donate", request.donatetype());
    SC22836& workshop = player.panel<SC22836>();
    const int route = request.donateroute();
    const bool isHall = route == army_group_hall_donate;
    // The hall has a count of its own. Shop and mine share one, so a gift to the shop uses up one
    // for the mine.
    const int given = isHall ? board->armygroupdonatetimes() : workshop.institutedonatetimes();
    // The missing row is tested first, so its VIP level is not asked for. All of this comes before
    // paying.
    if (!gift || given >= (isHall ? board->maxdonatetimes() : workshop.maxdonatetimes()) ||
        player.amountOf(PB_RoleProperty::vip_level) < gift.number("vipLevel")) {
        player.refuse("That was all for today.");
        return;
    }
    const auto coin = gift.number("value1") == 1 ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
    // The last step that can fail. Nothing has been changed before it, so there is nothing to take
    // back.
    if (!player.pay(coin, gift.number("cost"), reply.mutable_changedroleprop())) return;
    player.change(PB_RoleProperty::army_group_coin, gift.number("gain2"), reply.mutable_changedroleprop());
    // The same gain1 goes to his contribution and, below, to the building's exp; gain2 is the coin
    // he gets himself.
    contribute(player, *board, gift.number("gain1"));

    // Has to be read before the building grows, or the comparison below would never find a new
    // level.
    const int before = isHall                            ? board->armygroup().halllevel()
                       : route == army_group_shop_donate ? workshop.shoplevel()
                                                         : workshop.minelevel();
    if (isHall) {
        growHall(*board->mutable_armygroup(), gift.number("gain1"), reply);
        board->set_armygroupdonatetimes(given + 1);
        player.corpsGifts = given + 1;
    } else {
        growWorkshop(workshop, route == army_group_shop_donate, gift.number("gain1"), reply);
        workshop.set_institutedonatetimes(given + 1);
    }
    noteInLog(player, isHall ? kGaveToHall : kGaveToWorkshop, {player.record.name()});
    // The distance from the hall's route picks the event: 10 for the hall, 11 for a route one
    // higher, 12 for the next. The numbers of the routes and of the log events must keep the same
    // order.
    if (reply.level() > before)
        noteInLog(player, kHallHasGrown + route - army_group_hall_donate, {std::to_string(reply.level())});
    reply.set_donateroute(request.donateroute());
    reply.set_donatetype(request.donatetype());
    reply.set_donatetimes(given + 1);
}

void onWorkshop(Player& player, const CS22835&, SC22836& reply) {
    if (corpsOf(player)) reply = player.panel<SC22836>();
}

// The mine

// The heap is larger in a better mine, until he begins to dig.
PB_ArmyGroupMineBoard& mineOf(Player& player) {
    // What a mine with rate 0 holds; a rate of 0.5 makes it 7500.
    constexpr double kHeap = 5000;
    PB_ArmyGroupMineBoard& mine = *player.panel<SC22830>().mutable_mineboard();
    mine.set_minelevel(player.panel<SC22836>().minelevel());
    // Somebody may collect without a single dig, which leaves both counters at zero. The second
    // test then keeps the amount he was paid from being worked out again.
    if (mine.freeexptimes() + mine.advexptimes() == 0 && !mine.finishexp())
        mine.set_totalexpamount(
            int(kHeap * (1 + tableRow("army_group_mine", mine.minelevel()).value("rate"))));
    return mine;
}

// The base number stands in the id column of the config row, and the mine's level adds to it: 3
// and 2 make five free digs.
int freeDigs(const PB_ArmyGroupMineBoard& mine) {
    return tableRows("army_group_mine_config")[0].number("id") +
           tableRow("army_group_mine", mine.minelevel()).number("freeTimes");
}

void onMine(Player& player, const CS22829&, SC22830& reply) {
    if (corpsOf(player)) *reply.mutable_mineboard() = mineOf(player);
}

// Every fifth dig strikes lucky.
void onDig(Player& player, const CS22831&, SC22832& reply) {
    if (!corpsOf(player)) return;
    PB_ArmyGroupMineBoard& mine = mineOf(player);
    const TableRow& rules = tableRows("army_group_mine_config")[0];
    // The price of the paid dig that would come next. Without such a row there are no more to buy.
    const TableRow& dig = tableRow("army_group_mine_exploit", mine.advexptimes() + 1);
    const bool isFree = mine.freeexptimes() < freeDigs(mine);
    // Free digs are used up first, and the limits on paid ones count only after that. A heap that
    // has been collected ends both.
    if (mine.finishexp() || (!isFree && (!dig || mine.advexptimes() >= rules.number("advancedTimes")))) {
        player.refuse("That was all for today.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, isFree ? 0 : dig.number("price"),
                    reply.mutable_changedroleprop()))
        return;
    if (isFree)
        mine.set_freeexptimes(mine.freeexptimes() + 1);
    else
        mine.set_advexptimes(mine.advexptimes() + 1);
    // Counts this dig too, free and paid together: after three free ones the second paid one is
    // lucky. It must stay below the counting above.
    const bool isLucky = (mine.freeexptimes() + mine.advexptimes()) % 5 == 0;
    // Keeps the amount from before the dig, so it has to come ahead of the new total.
    mine.set_preexpamount(mine.totalexpamount());
    mine.set_totalexpamount(
        int(mine.totalexpamount() * rules.value(isLucky ? "luckyMultiplier" : "multiplier")));
    reply.set_isluckyexp(isLucky);
    *reply.mutable_mineboard() = mine;
}

void onCollect(Player& player, const CS22833&, SC22834& reply) {
    if (!corpsOf(player)) return;
    PB_ArmyGroupMineBoard& mine = mineOf(player);
    if (mine.finishexp()) {
        player.refuse("That was all for today.");
        return;
    }
    // Ends the digging as well: onDig refuses from here on until renewCorps clears this.
    mine.set_finishexp(true);
    player.change(PB_RoleProperty::gold, mine.totalexpamount(), reply.mutable_changedroleprop());
    reply.set_totalexpamount(mine.totalexpamount());
    reply.set_finishexp(true);
}

}  // namespace

void renewCorps(Player& player) {
    player.corpsGifts = 0;
    // Asked first, because mutable_ would create an empty board for somebody who has none.
    if (player.panel<SC22802>(1).has_armygroupboard())
        player.panel<SC22802>(1).mutable_armygroupboard()->set_armygroupdonatetimes(0);
    player.panel<SC22836>().set_institutedonatetimes(0);
    PB_ArmyGroupMineBoard& mine = *player.panel<SC22830>().mutable_mineboard();
    // Must come before the counters are cleared, since they tell whether he began. An untouched
    // heap is not sent.
    if (mine.freeexptimes() > 0 && !mine.finishexp())
        sendLetter(
            player, "Purser Pell", "Left in the gold mine",
            "Dear colleague,\nsomebody went to bed and left his heap lying there. I have counted it. Once.\n"
            "Pell, Purser",
            {makeReward(PB_Reward::gold, mine.totalexpamount())});
    // With the counters at zero and finishexp cleared, mineOf lays out a fresh heap the next time
    // it is called.
    mine.set_freeexptimes(0);
    mine.set_advexptimes(0);
    mine.set_preexpamount(0);
    mine.set_finishexp(false);
    // The fights in the corps dungeon are counted by the day as well, and begin anew with the
    // rest.
    player.dungeonFights = 0;
}

PB_ArmyGroupTip corpsTips(Player& player) {
    PB_ArmyGroupTip tips;
    if (player.record.armygroupname().empty()) return tips;
    const PB_ArmyGroupBoard& board = player.panel<SC22802>(1).armygroupboard();
    const SC22836& workshop = player.panel<SC22836>();
    // Goes through mineOf because the number of free digs depends on the mine's level, which is
    // copied there.
    const PB_ArmyGroupMineBoard& mine = mineOf(player);
    tips.set_minetip(!mine.finishexp() && mine.freeexptimes() < freeDigs(mine));
    tips.set_halldonatetip(board.armygroupdonatetimes() < board.maxdonatetimes());
    tips.set_insdonatetip(workshop.institutedonatetimes() < workshop.maxdonatetimes());
    tips.set_battlerewardtip(player.panel<SC22838>().revablerewardstages_size() > 0);
    return tips;
}

extern const HandlerTable kCorpsBuildingHandlers = {
    handledBy(onDonate), handledBy(onWorkshop), handledBy(onMine), handledBy(onDig), handledBy(onCollect),
};
