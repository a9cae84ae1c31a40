/*
 * Serves the targets of a player's first week, the lucky cat and the returns on recharges. Targets
 * lie in one SC23704 panel for each day; targetsOf() fills and refreshes them, and the counts, the
 * board and the rewards are worked out from that. A single target can be taken once its day has
 * begun, the reward for all of them only after the week. The cat's state is in SC23710, where
 * updateCat() must run before the VIP limit is read or sent.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/NewServer.pb.h"
#include "messages/RechargeReturn.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The first week: each day has its own achievements.

constexpr int kDays = 7;

static long long weekLeft(const Player& player) {  // in milliseconds
    constexpr long long kDay = 86400;
    // On day 7 the end is nextTime(0) itself, on day 1 six days after it. Once the end lies in the
    // past, max() makes the rest 0 instead of a negative time.
    const long long end = nextTime(0) + (kDays - dayOfWeek(player)) * kDay;
    return std::max(0LL, end - engine::Clock::seconds()) * 1000;
}

static SC23704& targetsOf(Player& player, int day) {
    SC23704& panel = player.panel<SC23704>(day);
    // The panel is filled on first use, in the order of the day's types; later calls only refresh
    // the states, which keeps what was taken.
    if (panel.dayachievesdetail().empty())
        for (int type : tableRow("open_service_days", day).numbers("type"))
            for (const TableRow& row : tableRows("open_service_achieve"))
                if (row.number("typeId") == type)
                    panel.add_dayachievesdetail()->set_achieveid(row.number("id"));
    panel.set_openservicedays(day);
    updateFeats(player, "open_service_achieve", panel.mutable_dayachievesdetail());
    return panel;
}

static int countOf(Player& player, int day, PB_AchieveDetail::RewardState state) {
    int count = 0;
    for (const PB_AchieveDetail& target : targetsOf(player, day).dayachievesdetail())
        count += target.rewardstate() == state;
    return count;
}

// Those that he has taken stay reached.
static int reachedTargets(Player& player) {
    // A target has one state, so none is counted twice. Days not yet begun are gone through too,
    // as their targets may already be met.
    int reached = 0;
    for (int day = 1; day <= kDays; day++)
        reached += countOf(player, day, PB_AchieveDetail::achieve_reward_enable) +
                   countOf(player, day, PB_AchieveDetail::achieve_reward_received);
    return reached;
}

// What he gets for all that he has reached, once the week is over. Nothing when he has had it.
static const TableRow* weekRewardOf(Player& player) {
    if (weekLeft(player) > 0 || player.panel<SC23702>().istargetrewardrev()) return nullptr;
    const TableRow* reached = nullptr;
    // The id is also the number of targets needed. The last fitting row wins, so the table has to
    // run upwards: with ids 10, 20 and 30 and 25 targets reached, it is 20.
    for (const TableRow& row : tableRows("open_service_target_reward"))
        if (row.number("id") <= reachedTargets(player)) reached = &row;
    return reached;
}

int stateOfTargets(Player& player) {
    enum State { kNothing, kReward, kOver };
    // Rewards are looked for before the end of the week, so a player with something left to take
    // gets kReward even when the week is over.
    for (int day = 1; day <= std::min(dayOfWeek(player), kDays); day++)
        if (countOf(player, day, PB_AchieveDetail::achieve_reward_enable) > 0) return kReward;
    if (weekRewardOf(player)) return kReward;
    return weekLeft(player) > 0 ? kNothing : kOver;
}

static void onBoard(Player& player, const CS23701& request, SC23702& reply) {
    reply.set_openservicedays(std::min(dayOfWeek(player), kDays));
    reply.set_activityendcountdown(weekLeft(player));
    reply.set_finishedtargetamount(reachedTargets(player));
    for (int day = 1; day <= kDays; day++) {
        reply.set_totaltargetamount(reply.totaltargetamount() +
                                    targetsOf(player, day).dayachievesdetail_size());
        // A target can be met before its day begins; such a day isn't marked, as onTarget()
        // wouldn't give its reward yet.
        if (day <= dayOfWeek(player) && countOf(player, day, PB_AchieveDetail::achieve_reward_enable) > 0)
            reply.add_hasrewarddays(day);
    }
    *reply.mutable_dayachievesdetail() =
        targetsOf(player, std::clamp(request.day(), 1, kDays)).dayachievesdetail();
}

static void onDay(Player& player, const CS23703& request, SC23704& reply) {
    reply = targetsOf(player, std::clamp(request.openservicedays(), 1, kDays));
}

static void onTarget(Player& player, const CS23705& request, SC23706& reply) {
    for (int day = 1; day <= std::min(dayOfWeek(player), kDays); day++) {
        PB_AchieveDetail* target = findIn(targetsOf(player, day).mutable_dayachievesdetail(),
                                          &PB_AchieveDetail::achieveid, request.achieveid());
        if (!target || target->rewardstate() != PB_AchieveDetail::achieve_reward_enable) continue;
        target->set_rewardstate(PB_AchieveDetail::achieve_reward_received);
        reply.set_achieveid(request.achieveid());
        player.grant(tableRow("open_service_achieve", request.achieveid()).goods("reward"), reply);
        return;
    }
    player.refuse("There is nothing to take yet.");
}

static void onAllTargets(Player& player, const CS23707&, SC23708& reply) {
    if (weekLeft(player) > 0) {
        player.refuse("When the week is over.");
        return;
    }
    const TableRow* reached = weekRewardOf(player);
    if (!reached) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    // From here on weekRewardOf() gives null, so a second request is refused.
    player.panel<SC23702>().set_istargetrewardrev(true);
    player.grant(reached->goods("reward"), reply);
}

// The cat waves: some diamonds go in, some come out. After five times it only waves for VIPs.

static void updateCat(Player& player, PB_CatPanel& cat) {
    constexpr int kVipForMore[] = {5, 7, 10};
    // Play counts 0 to 4 give a negative number and no limit; 5, 6 and 7 ask for VIP 5, 7 and 10.
    // From 8 on the limit is 0, which also keeps the index inside the array.
    const int beyond = cat.playcount() - 5;
    cat.set_viplimit(beyond < 0 || beyond > 2 ? 0 : kVipForMore[beyond]);
    cat.set_isluck(player.amountOf(PB_RoleProperty::vip_level) >= cat.viplimit());
}

bool hasLuckyCat(Player& player) {
    // closecountdown is compared with the clock in milliseconds, so it holds the moment of
    // closing, not the time left.
    return player.panel<SC23710>().catpanel().closecountdown() > engine::Clock::seconds() * 1000LL;
}

static bool canFeedCat(Player& player) {
    // When it's over the result is what refuse() returns, and the handlers need that to be false
    // to stop.
    return hasLuckyCat(player) || player.refuse("Too late: this is over.");
}

static void onCat(Player& player, const CS23709&, SC23710& reply) {
    if (!canFeedCat(player)) return;
    updateCat(player, *player.panel<SC23710>().mutable_catpanel());
    reply = player.panel<SC23710>();
}

static void onRoll(Player& player, const CS23711&, SC23712& reply) {
    if (!canFeedCat(player)) return;
    PB_CatPanel& cat = *player.panel<SC23710>().mutable_catpanel();
    updateCat(player, cat);
    if (cat.playcount() >= cat.viplimitcount() || !cat.isluck()) {
        player.refuse("The cat is asleep.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, cat.pay(), reply.mutable_changedproperties())) return;
    // The stake must still be the old one here, as it is doubled further down. With pay 100 and
    // maxreturn 150 the call is random(51), added to the 100.
    const int gain = cat.pay() + player.random(cat.maxreturn() - cat.pay() + 1);
    player.change(PB_RoleProperty::gold_ingot, gain, reply.mutable_changedproperties());
    *reply.mutable_rewards() = makeReward(PB_Reward::gold_ingot, gain);
    cat.set_playcount(cat.playcount() + 1);
    // After the last play both amounts go to 0; before that they double, so a stake of 100 is
    // followed by 200 and 400.
    const bool isLast = cat.playcount() == cat.viplimitcount();
    cat.set_pay(isLast ? 0 : 2 * cat.pay());
    cat.set_maxreturn(isLast ? 0 : 2 * cat.maxreturn());
    // Needed again because playcount has grown: after the fifth play the reply already asks for
    // VIP 5.
    updateCat(player, cat);
    PB_CatHistory& line = *cat.add_cathistory();
    line.set_rolename(player.record.name());
    line.set_return_ingot(gain);
    // Swapping neighbours from the end brings the new line to the front and keeps the rest in
    // order: A, B, new becomes new, A, B.
    for (int i = cat.cathistory_size() - 1; i > 0; i--)  // the latest first
        cat.mutable_cathistory()->SwapElements(i, i - 1);
    *reply.mutable_catpanel() = cat;
    reply.mutable_luckcatrechargereturniconstatus()->set_hasicon(true);
    tellReturns(player, *reply.mutable_luckcatrechargereturniconstatus());
}

void tellReturns(Player& player, PB_LuckCatRechargeReturnIconStatus& status) {
    SC24602& returns = player.panel<SC24602>();
    // 1 is the status that onRechargeReturn() accepts, so the tip shows while at least one entry
    // can be taken.
    const auto* ready = findIn(returns.mutable_entries(), &PB_LuckCatRecahrgeReturnEntry::rewardstatus, 1);
    status.set_hasrewardtip(ready != nullptr);
    status.set_actcountdown(returns.actcountdown());
}

static void onRechargeReturn(Player& player, const CS24603& request, SC24604& reply) {
    PB_LuckCatRecahrgeReturnEntry* entry =
        findIn(player.panel<SC24602>().mutable_entries(), &PB_LuckCatRecahrgeReturnEntry::rewardid,
               request.rewardid());
    if (!entry || entry->rewardstatus() != 1) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    // With 2 the entry fails the test above, so it is given once.
    entry->set_rewardstatus(2);
    reply.set_rewardid(entry->rewardid());
    player.grant(rewardsOf(entry->rewards()), reply);
}

extern const HandlerTable kNewServerHandlers = {
    handledBy(onBoard), handledBy(onDay),  handledBy(onTarget),         handledBy(onAllTargets),
    handledBy(onCat),   handledBy(onRoll), handledBy(onRechargeReturn),
};
