#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Brack's mother is always there. The panel of 23612 keeps what is left of her and what the player has done.

static SC23612& stateOf(Player& player) {
    SC23612& state = player.panel<SC23612>();
    if (!state.has_bossinfo()) {
        const int boss = player.panel<SC23602>().bossid();
        state.mutable_bossinfo()->set_bosshp((long long)(tableRow("monster", boss).value("hp") * 0.7));
        state.mutable_bossinfo()->set_bossdamage(0);
    }
    return state;
}

static std::vector<PB_RankView> rankingOf(Player& player) {
    std::vector<PB_RankView> views;
    std::vector<Person> people = peopleOf(player);
    people.push_back(asPerson(player));
    for (const Person& person : people) {
        const bool isMine = person.id == player.record.playerid();
        views.emplace_back();
        views.back().set_id(person.id);
        views.back().set_name(person.name);
        views.back().set_value(isMine ? stateOf(player).mybossdamagevalue() : person.power * 20);
        views.back().set_roletype(person.lead);
        views.back().set_rolelevel(person.level);
    }
    std::stable_sort(views.begin(), views.end(),
                     [](const PB_RankView& a, const PB_RankView& b) { return a.value() > b.value(); });
    for (size_t i = 0; i < views.size(); i++)
        views[i].set_rank(int(i) + 1);
    return views;
}

static void onBoard(Player& player, const CS23601&, SC23602& reply) {
    reply.set_bosstotalhp((long long)tableRow("monster", reply.bossid()).value("hp"));
    for (const Person& person : peopleOf(player)) {
        PB_WorldBossBogusPlayer& other = *reply.add_bogusplayers();
        other.set_name(person.name);
        other.set_roletype(person.lead);
        other.set_awakelevel(0);
    }
}

static void onState(Player& player, const CS23611&, SC23612& reply) {
    SC23612& state = stateOf(player);
    state.set_mybossdamagerank(0);
    for (const PB_RankView& view : rankingOf(player))
        if (view.id() == player.record.playerid() && view.value() > 0)
            state.set_mybossdamagerank(view.rank());
    reply = state;
}

// Reports from a battle repeat what has been done since it began; only its end counts.
static void tell(Player& player, long long damage, SC23604& reply) {
    const long long left = stateOf(player).bossinfo().bosshp();
    reply.mutable_bossinfo()->set_bosshp(std::max(0LL, left - std::max(0LL, damage)));
    reply.mutable_bossinfo()->set_bossdamage(damage);
    reply.set_activityendcountdown(3600000);
}

static void onEnter(Player& player, const CS23615&, SC23604& reply) {
    tell(player, 0, reply);
}

static void onDamage(Player& player, const CS23603& request, SC23604& reply) {
    tell(player, request.tobossdamage(), reply);
}

static void onBattleEnd(Player& player, const CS23605& request, SC23604& reply) {
    tell(player, request.tobossdamage(), reply);
    count(player, Deed::WorldBoss);
    SC23612& state = stateOf(player);
    state.mutable_bossinfo()->set_bosshp(reply.bossinfo().bosshp());
    constexpr int kMost = 1000000000;
    state.set_mybossdamagevalue(
        std::min(kMost, state.mybossdamagevalue() + std::clamp(request.tobossdamage(), 0, kMost)));
}

static void onRevive(Player& player, const CS23607&, SC23608& reply) {
    SC23602& board = player.panel<SC23602>();
    const bool isFree = board.herofreerevivecount() > 0;
    if (!player.pay(PB_RoleProperty::gold_ingot, isFree ? 0 : board.herorevivecost(),
                    reply.mutable_changedproperties()))
        return;
    if (isFree) board.set_herofreerevivecount(board.herofreerevivecount() - 1);
    reply.set_herorevivecountdown(0);
}

static void onInspire(Player& player, const CS23609&, SC23610& reply) {
    SC23602& board = player.panel<SC23602>();
    if (board.remaininspiretimes() <= 0) {
        player.refuse("You are as brave as you can be.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, board.inspirecost(), reply.mutable_changedproperties()))
        return;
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
