/*
 * Answers the requests about the arena: ladder, rankings, bought times, fights and history. What
 * lasts between requests lies in the player: his rank, the rung he is fighting for, and the panels
 * of replies with times left, offer and past battles. A fight takes two requests, as onChallenge()
 * uses up a time and notes the rung, and onResult() settles the rank and clears the note. Other
 * people aren't stored with a rank; onRung() works out their places around the player's.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/Arena.pb.h"
#include "messages/Rankings.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/Letters.h"
#include "sample/server/LineUps.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"
#include "state/FunctionOpen.h"

// The dry dock. The ladder is everybody in people.txt, with the player somewhere between them; his panel
// keeps what he has left, the last result his rank.

static int& rankOf(Player& player) {
    // Zero means that he has no place yet. With three stronger people he starts at 4; after that
    // his power no longer matters, only onResult() moves him. The result is a reference so that it
    // can be assigned to.
    if (player.arenaRank == 0) {  // at first behind all who are stronger than he is
        const long long power = player.amountOf(PB_RoleProperty::fighting);
        player.arenaRank = 1;
        for (const Person& person : peopleOf(player))
            player.arenaRank += person.power > power;
    }
    return player.arenaRank;
}

// Who stands on a rung, the player included.
static Person onRung(Player& player, int rank) {
    if (rank == rankOf(player)) return asPerson(player);
    const std::vector<Person> people = peopleOf(player);
    // Ranks start at 1 and the list at 0, and everyone behind the player is one rung further down.
    // With him on 4, rung 3 is people[2] and rung 5 is people[3]. Ranks beyond the end give the
    // last person; the list must not be empty, or the clamp has no valid range.
    const int index = rank - 1 - (rank > rankOf(player));
    return people[std::clamp(index, 0, int(people.size()) - 1)];
}

static void onLadder(Player& player, const CS22401&, SC22402& reply) {
    const int mine = rankOf(player);
    // From rank 5 this shows 2, 3, 4 and himself; at rank 1 he stands alone. His own row can't be
    // challenged.
    for (int rank : {mine - 6, mine - 3, mine - 2, mine - 1, mine}) {
        if (rank < 1) continue;
        PB_ArenaPlayerShowListElement& row = *reply.add_listelement();
        *row.mutable_arenalistelement() = arenaEntryOf(onRung(player, rank), rank);
        row.set_challenge(rank != mine);
    }
    *reply.mutable_arenaformations() = player.record.formations();
}

// The leaderboard names them as they stand on the ladder.
static void onRanking(Player& player, const CS23307&, SC23308& reply) {
    // One more than the people, since the player has a rung too.
    const int all = int(peopleOf(player).size()) + 1;
    for (int rank = 1; rank <= all; rank++) {
        const Person person = onRung(player, rank);
        *reply.add_rankviews() = rankViewOf(person, person.power, rank);
    }
    reply.set_myrank(rankOf(player));
    reply.set_arenagroup(group_silver);
    // Reads the rank back from the reply, so set_myrank() has to come first.
    reply.set_rankchange(riseOf(player, SC23308::PB_PackType, reply.myrank()));
}

// Friends of the house may buy more.
static SC22404& offerTo(Player& player) {
    SC22404& offer = player.panel<SC22404>();
    // Level 0 may buy 2 times, level 5 may buy 4, as the half is rounded down. It is worked out at
    // each call, so a new level counts at once, while the times already bought stay in the panel.
    offer.set_maxbuytimes(2 + int(player.amountOf(PB_RoleProperty::vip_level)) / 2);
    return offer;
}

static void onPrice(Player& player, const CS22403&, SC22404& reply) {
    reply = offerTo(player);
}

static void onBuyTimes(Player& player, const CS22405&, SC22406& reply) {
    SC22404& offer = offerTo(player);
    SC22402& ladder = player.panel<SC22402>();
    if (offer.buytimes() >= offer.maxbuytimes()) {
        player.refuse("That was all for today.");
        return;
    }
    // Payment comes after the limit and before the counters: who is refused or can't pay keeps his
    // money and his counts.
    if (!player.pay(PB_RoleProperty::gold_ingot, offer.cost(), reply.mutable_changedproperties())) return;
    offer.set_buytimes(offer.buytimes() + 1);
    ladder.set_remainchallengetimes(ladder.remainchallengetimes() + 1);
    reply.set_remainchallengetimes(ladder.remainchallengetimes());
}

static void onEndWait(Player& player, const CS22409&, SC22410& reply) {
    if (!player.pay(PB_RoleProperty::gold_ingot, player.panel<SC22408>().cost(),
                    reply.mutable_changedproperties()))
        return;
    // The wait is cleared in the ladder's panel as well as in the reply, so that it doesn't come
    // back with the panel.
    player.panel<SC22402>().set_challengecd(0);
    reply.set_challengecd(0);
}

static void onPromotionRival(Player& player, const CS22413&, SC22414& reply) {
    reply.set_responsestatus(success_response);
    // On the first rung nobody is ahead, so he is shown himself.
    const int rank = std::max(1, rankOf(player) - 1);
    *reply.mutable_opponentinfo() = arenaEntryOf(onRung(player, rank), rank);
}

static bool takeTime(Player& player) {
    SC22402& ladder = player.panel<SC22402>();
    // Checks and uses up a time in one step, for fights and sweeps alike. On false nothing has
    // changed and the player has been told why.
    if (ladder.remainchallengetimes() <= 0) return player.refuse("That was all for today.");
    ladder.set_remainchallengetimes(ladder.remainchallengetimes() - 1);
    count(player, Deed::Arena);
    return true;
}

static void onChallenge(Player& player, const CS22415& request, SC22416& reply) {
    const std::vector<Person> people = peopleOf(player);
    const Person* rival = findPerson(people, request.defid());
    // The client may be looking at an old ladder. The rival must exist, the player's rank must be
    // the one he believes in, and the rival must still stand on that rung. This is checked before
    // takeTime(), so an outdated list costs him nothing.
    if (!rival || request.attrank() != rankOf(player) || onRung(player, request.defrank()).id != rival->id) {
        reply.set_responsestatus(arena_rank_changed);
        return;
    }
    if (!takeTime(player)) return;
    // The rung is kept, not the person; 0 means that no fight is open.
    player.arenaRival = request.defrank();
    reply.set_responsestatus(success_response);
    reply.set_remainchallengetimes(player.panel<SC22402>().remainchallengetimes());
    fill(reply.mutable_arenaheros(), fightersOf(*rival));
}

// The winner takes the better rank of the two.
static void onResult(Player& player, const CS22417& request, SC22418& reply) {
    if (player.arenaRival == 0) {
        player.refuse("Nobody was there.");
        return;
    }
    const int before = rankOf(player), rivalRank = player.arenaRival;
    // From rank 5, a win against 3 gives 3 and a win against 9 leaves him on 5. A defeat never
    // costs a rung.
    const int after = request.issucceed() ? std::min(before, rivalRank) : before;
    PB_ArenaBattleHistory battle;
    battle.set_win(request.issucceed());
    battle.set_rankchange(before - after);
    battle.set_groupchange(arena_no_change);
    battle.set_battletime(engine::Clock::seconds() * 1000LL);
    *battle.mutable_opponentinfo() = arenaEntryOf(onRung(player, rivalRank), rivalRank);
    SC22412& history = player.panel<SC22412>();
    *history.add_battlehis() = battle;
    // With the note cleared, a second result for the same challenge is refused and can't pay
    // again.
    player.arenaRival = 0;
    // The new rank is stored only after the opponent has been looked up. Earlier, onRung() would
    // find the player himself on the rung he has just won.
    rankOf(player) = after;
    reply.set_issucceed(request.issucceed());
    reply.set_currentgroup(group_silver);
    reply.set_historygroup(group_silver);
    reply.set_currentrank(after);
    reply.set_historyrank(before);
    // Ten for each rung climbed: from 8 to 5 makes 30, and a defeat or a win against a lower rung
    // makes 0.
    reply.set_goldingotreward(10 * (before - after));
    player.change(PB_RoleProperty::gold_ingot, reply.goldingotreward(), reply.mutable_changedproperties());
    player.change(PB_RoleProperty::arena_score, request.issucceed() ? 20 : 5,
                  reply.mutable_changedproperties());
}

static void onSweep(Player& player, const CS22419&, SC22420& reply) {
    // Costs a time and brings as many points as a won fight, but touches neither rank nor history.
    if (!takeTime(player)) return;
    reply.set_remainchallengetimes(player.panel<SC22402>().remainchallengetimes());
    player.change(PB_RoleProperty::arena_score, 20, reply.mutable_changedproperties());
}

// The texts say whom he fought; how strong they are follows from who they are.
static void onHistory(Player& player, const CS22411&, SC22412& reply) {
    // The reply already holds the battles when this begins. Each opponent is filled in anew from
    // the people, at the rank noted in the battle; one who isn't among them stays as he was
    // stored.
    const std::vector<Person> people = peopleOf(player);
    for (PB_ArenaBattleHistory& battle : *reply.mutable_battlehis())
        if (const Person* rival = findPerson(people, battle.opponentinfo().identification()))
            *battle.mutable_opponentinfo() = arenaEntryOf(*rival, battle.opponentinfo().rank());
}

// In the evening, what the entrance to the dry dock shows, and the points of his group.
void payArenaRank(Player& player) {
    if (!isOpenTo(player, FunctionId::Arena)) return;
    // The points are those the ladder's panel shows, not worked out from the rank.
    const int points = player.panel<SC22402>().arenascorereward();
    Player::Properties told;  // with the next heartbeat
    player.change(PB_RoleProperty::arena_score, points, &told);
    sendLetter(player, "The Arena Office", "Your rank pays",
               "Tonight's rank in the dry dock: " + std::to_string(rankOf(player)) + ". That makes " +
                   std::to_string(points) + " points. The prize lies at the bottom of this letter.",
               tableRow("athletics_reward_preview", 1).goods("reward"));
}

// A const at this level would be visible in this file only; extern lets other files use the table.
// The handlers are static and reached through it, so a new one has to be entered here.
extern const HandlerTable kArenaHandlers = {
    handledBy(onLadder),    handledBy(onBuyTimes), handledBy(onEndWait), handledBy(onPromotionRival),
    handledBy(onChallenge), handledBy(onResult),   handledBy(onSweep),   handledBy(onHistory),
    handledBy(onRanking),   handledBy(onPrice),
};
