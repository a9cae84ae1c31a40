/*
 * Runs a shared boss battle without any timer: each request works out from the clock what the
 * others have done since beginsAt. The player's own part is kept as damage from finished battles
 * and present from the current one. leftOf takes all of it from her life and, on first finding
 * nothing left, sets wentAt and sends the reward. Opening the board starts a round, entering,
 * damage and battle end carry it on, and hasWorldBoss clears it after the rest. A time of 0 means
 * that it hasn't been set.
 */
#include <algorithm>
#include <utility>

#include "engine/Clock.h"
#include "messages/WorldBoss.pb.h"
#include "records/Arena.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/Letters.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Brack's mother. She comes soon after the player has asked for her, and everybody else fights her as well:
// what they have done follows from the time. Without him they need five minutes. Then she rests, and comes
// again.

constexpr long long kComesAfter = 25, kLasts = 300, kRests = 120, kGetsUpAfter = 60;  // seconds
// Damage is added up as long long but sent as int. This stays below 2147483647, so the casts can't
// overflow.
constexpr int kMost = 2000000000;  // of damage, in messages

static long long now() {
    return engine::Clock::seconds();
}

// They fight for a minute and a half and need a minute to get up, each in a rhythm of his own.
static long long damageOf(const Person& person, long long seconds) {
    constexpr long long kFights = 90, kRound = kFights + kGetsUpAfter;
    constexpr double kDamagePerPower = 0.05;  // in a second
    // Each starts at his own place in the round of 150 seconds: id 3 at 111, which is within his
    // rest. Negative seconds, before she has come, count as none.
    const long long time = std::max(0LL, seconds) + person.id * 37 % kRound;
    const auto fought = [=](long long t) { return t / kRound * kFights + std::min(t % kRound, kFights); };
    // What lies before his starting place is taken off, so that damage begins at 0. Id 3 after 100
    // seconds: time is 211, fought(211) = 90 + 61 = 151, fought(111) = 90, which leaves 61
    // seconds. With a power of 1000 that is 3050.
    return (long long)(double(fought(time) - fought(person.id * 37 % kRound)) * person.power *
                       kDamagePerPower);
}

// Negative while she is still on her way, which damageOf takes as 0. Once she has gone it stands
// still, and with it the damage of the others and the ranking.
static long long secondsFought(const Player& player) {
    const Player::WorldBoss& state = player.worldBoss;
    return state.beginsAt ? (state.wentAt ? state.wentAt : now()) - state.beginsAt : 0;
}

static long long ownDamage(const Player& player) {
    return player.worldBoss.damage + player.worldBoss.present;
}

// Her life is what the others do in kLasts seconds by the same formula, so they bring it to 0 by
// then even if the player does nothing.
static long long lifeOf(const Player& player) {
    long long life = 0;
    for (const Person& person : peopleOf(player))
        life += damageOf(person, kLasts);
    return life;
}

static std::vector<PB_RankView> rankingOf(Player& player) {
    std::vector<PB_RankView> views;
    const auto add = [&views](const Person& person, long long damage) {
        views.emplace_back();
        views.back().set_id(person.id);
        views.back().set_name(person.name);
        views.back().set_value(int(std::min<long long>(damage, kMost)));
        views.back().set_roletype(person.lead);
        views.back().set_rolelevel(person.level);
    };
    for (const Person& person : peopleOf(player))
        add(person, damageOf(person, secondsFought(player)));
    if (ownDamage(player) > 0) add(asPerson(player), ownDamage(player));
    // Equals keep their order, and the player was added last: he stands behind anybody with the
    // same damage.
    std::stable_sort(views.begin(), views.end(),
                     [](const PB_RankView& a, const PB_RankView& b) { return a.value() > b.value(); });
    for (size_t i = 0; i < views.size(); i++)
        views[i].set_rank(int(i) + 1);
    return views;
}

static int rankOf(Player& player) {
    for (const PB_RankView& view : rankingOf(player))
        if (view.id() == player.record.playerid()) return view.rank();
    return -1;
}

static void pay(Player& player) {
    const int rank = rankOf(player);
    if (rank < 1) return;
    for (const TableRow& row : tableRows("world_boss_reward")) {
        // A row holds for all ranks up to its own, so the rows have to rise: with 1, 3 and 10,
        // rank 5 gets the row of 10. Beyond the last row there is no letter.
        if (row.number("rank") < rank) continue;
        sendLetter(
            player, "Purser Pell", "She has gone home",
            "Dear colleague,\nBrack's Mother has left the beach. Of everybody who has argued with her you "
            "were no. " +
                std::to_string(rank) + ". Please sign for the following.\nPell, Purser",
            row.goods("reward"));
        return;
    }
}

// What is left of her. Whoever asks first after her fall finds her fallen.
static long long leftOf(Player& player) {
    Player::WorldBoss& state = player.worldBoss;
    if (state.wentAt) return 0;
    long long left = lifeOf(player) - ownDamage(player);
    for (const Person& person : peopleOf(player))
        left -= damageOf(person, secondsFought(player));
    if (left > 0) return left;
    // Set before the reward is paid: it fixes the time the ranking is worked out for, and later
    // calls return above, so that the letter goes out once. Her rest counts from here as well.
    state.wentAt = now();
    state.reviveAt = 0;
    pay(player);
    return 0;
}

bool hasWorldBoss(Player& player) {
    Player::WorldBoss& state = player.worldBoss;
    // Called for what it does, not for its result: a fall that nobody has asked about yet is
    // entered here, and the rest can begin.
    if (state.beginsAt) leftOf(player);
    if (state.wentAt && now() >= state.wentAt + kRests) state = {};
    return !state.wentAt;
}

static void tell(Player& player, PB_WorldBossInfo& info) {
    const long long left = leftOf(player);
    info.set_bosshp(left);
    info.set_bossdamage(lifeOf(player) - left);
}

static long long millisecondsUntil(long long time) {
    return std::max(0LL, time - now()) * 1000;
}

static int freeRevives(const Player& player) {
    const TableRow& vip = tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level)));
    return std::max(0, vip.number("worldBossRevives") - player.usedRevives);
}

static void onBoard(Player& player, const CS23601&, SC23602& reply) {
    // This has to come first, because it clears a round whose rest is over. Otherwise beginsAt
    // would still be set below and no new round would start.
    if (!hasWorldBoss(player)) player.worldBoss.reviveAt = 0;
    Player::WorldBoss& state = player.worldBoss;
    if (!state.beginsAt) {
        state.beginsAt = now() + kComesAfter;
        player.resetPanel<SC23602>();  // nobody is inspired yet
        // Replaces the whole reply, so it has to come before the fields set below.
        reply = player.panel<SC23602>();
    }
    reply.set_activitystartcountdown(millisecondsUntil(state.beginsAt));
    reply.set_bosstotalhp(lifeOf(player));
    reply.set_herorevivecountdown(millisecondsUntil(state.reviveAt));
    reply.set_herofreerevivecount(freeRevives(player));
    constexpr int kShown = 4;  // more would hide each other's names
    for (const Person& person : peopleOf(player)) {
        if (reply.bogusplayers_size() == kShown) break;
        PB_WorldBossBogusPlayer& other = *reply.add_bogusplayers();
        other.set_name(person.name);
        other.set_roletype(person.lead);
        other.set_awakelevel(person.level / 25);
    }
}

static void onState(Player& player, const CS23611&, SC23612& reply) {
    tell(player, *reply.mutable_bossinfo());
    reply.set_mybossdamagerank(rankOf(player));
    reply.set_mybossdamagevalue(int(std::min<long long>(ownDamage(player), kMost)));
    reply.set_activitystartcountdown(millisecondsUntil(player.worldBoss.beginsAt));
}

static void tellBattle(Player& player, SC23604& reply) {
    tell(player, *reply.mutable_bossinfo());
    reply.set_activityendcountdown(kLasts * 1000);
}

static void onEnter(Player& player, const CS23615&, SC23604& reply) {
    Player::WorldBoss& state = player.worldBoss;
    if (millisecondsUntil(state.reviveAt) > 0) {
        player.refuse("You are still catching your breath.");
        return;
    }
    // The sum stays the same, but the next battle counts from 0 again. Without this its first
    // reports would be lost in strike, which doesn't go below present.
    state.damage += std::exchange(state.present, 0);  // of a battle that was left without a word
    tellBattle(player, reply);
}

// Reports tell what has been done since the battle began.
static void strike(Player& player, long long damage) {
    long long& present = player.worldBoss.present;
    // A late, smaller report takes nothing back, and none counts for more than she has left. With
    // present at 500 and 200 left, a report of 900 gives 700 and one of 400 leaves 500.
    present = std::clamp(damage, present, present + std::max(0LL, leftOf(player)));
}

static void onDamage(Player& player, const CS23603& request, SC23604& reply) {
    strike(player, request.tobossdamage());
    tellBattle(player, reply);
}

static void onBattleEnd(Player& player, const CS23605& request, SC23604& reply) {
    strike(player, request.tobossdamage());
    Player::WorldBoss& state = player.worldBoss;
    // This may find that the last blow felled her and set wentAt, so it comes before the test
    // below: after her fall nobody has to wait to get up.
    tellBattle(player, reply);
    state.damage += std::exchange(state.present, 0);
    if (!state.wentAt) state.reviveAt = now() + kGetsUpAfter;
    count(player, Deed::WorldBoss);
}

static void onRevive(Player& player, const CS23607&, SC23608& reply) {
    // Free revives go first; the price applies when none is left.
    if (freeRevives(player) > 0)
        player.usedRevives++;
    else if (!player.pay(PB_RoleProperty::gold_ingot, player.panel<SC23602>().herorevivecost(),
                         reply.mutable_changedproperties()))
        return;
    player.worldBoss.reviveAt = 0;
    reply.set_herorevivecountdown(0);
}

// A drum does it as well as diamonds.
static void onInspire(Player& player, const CS23609&, SC23610& reply) {
    SC23602& board = player.panel<SC23602>();
    if (board.remaininspiretimes() <= 0) {
        player.refuse("You are as brave as you can be.");
        return;
    }
    if (player.ownedOf(board.inspireitemid()) > 0)
        *reply.mutable_changeditem() = player.changeItem(board.inspireitemid(), -1);
    else if (!player.pay(PB_RoleProperty::gold_ingot, board.inspirecost(), reply.mutable_changedproperties()))
        return;
    // Reached only after an item or the price has been given. The count and the bonus live in the
    // panel, which onBoard resets for a new round.
    board.set_remaininspiretimes(board.remaininspiretimes() - 1);
    board.set_inspireaddition(board.inspireaddition() + 0.1f);
    reply.set_inspireaddition(board.inspireaddition());
    reply.set_remaininspiretimes(board.remaininspiretimes());
}

static void onRanking(Player& player, const CS23613&, SC23614& reply) {
    fill(reply.mutable_rankviews(), rankingOf(player));
}

extern const HandlerTable kWorldBossHandlers = {
    handledBy(onBoard),     handledBy(onState),  handledBy(onEnter),   handledBy(onDamage),
    handledBy(onBattleEnd), handledBy(onRevive), handledBy(onInspire), handledBy(onRanking),
};
