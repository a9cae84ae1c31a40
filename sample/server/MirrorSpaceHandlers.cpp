/*
 * Answers the mirror pool's requests from the SC23502 panel kept with the player, which holds the
 * wins, the opened boxes and the help left. A battle sends copies of his own heroes, its end
 * raises the count of wins, and that count decides which boxes open. progressOf() hands out the
 * stored progress itself, so a handler that changes it changes the player's state. Invitations and
 * past help are made up on the spot from peopleOf() and aren't stored.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/MirrorSpace.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"

// The mirror pool: three reflections guard three boxes. Friends may be helped, and help.

constexpr int kGuards = 3;

// Returns a reference into the panel, not a copy. The help left is kept twice, in the panel and in
// the progress; this copies the panel's number over, so call it after changing the panel, as
// onHelp() does.
static PB_ImageSpaceProgress& progressOf(Player& player) {
    PB_ImageSpaceProgress& progress = *player.panel<SC23502>().mutable_progress();
    progress.set_roleid(player.record.playerid());
    progress.set_remainassisttimes(player.panel<SC23502>().remainassisttimes());
    return progress;
}

static std::vector<PB_Reward> thanks() {
    return {makeReward(PB_Reward::hero_coin, 20), makeReward(PB_Reward::gold, 3000)};
}

static void onPanel(Player& player, const CS23501&, SC23502& reply) {
    if (player.record.armygroupname().empty()) {
        player.refuse("The pool lies behind a corps hall. Find a corps first.");
        return;
    }
    // Called for its effect alone: the role id and the help left must be in the progress before
    // the panel is copied into the reply.
    progressOf(player);
    reply = player.panel<SC23502>();
}

static void onInvite(Player& player, const CS23503&, SC23504&) {
    player.panel<SC23502>().set_invited(1);
}

// His own heroes look back at him. They are a little weaker, less so from mirror to mirror.
static void onBattle(Player& player, const CS23505&, SC23506& reply) {
    const int beaten = int(progressOf(player).finishnum());
    if (beaten >= kGuards) {
        player.refuse("Only water.");
        return;
    }
    for (const PB_HeroFormationCell& cell : formationOf(player, PB_HeroFormationType::main).cells())
        if (const PB_Hero* hero = findHero(player, cell.heroid()))
            *reply.add_arenaheros() = asFighter(*hero, hero->heroid() == player.record.mainhero());
    // The factor is 0.5 at the first mirror, 0.55 at the second and 0.6 at the third.
    weaken(reply.mutable_arenaheros(), 0.5 + 0.05 * beaten);
}

static void onBattleEnd(Player& player, const CS23507& request, SC23508& reply) {
    PB_ImageSpaceProgress& progress = progressOf(player);
    // Another result leaves the count alone. The cap keeps it at 3, so a further win adds nothing;
    // long long is named because min() needs both arguments in one type.
    if (request.battleresulttype() == win)
        progress.set_finishnum(std::min<long long>(progress.finishnum() + 1, kGuards));
    reply.set_validateresulttype(SC23508::success);
    reply.set_battleresulttype(request.battleresulttype());
    *reply.mutable_progress() = progress;
    reply.set_remainassisttimes(player.panel<SC23502>().remainassisttimes());
}

static void onInvitations(Player& player, const CS23509&, SC23510& reply) {
    const std::vector<Person> people = peopleOf(player);
    // peopleOf() has to give at least 19 people here, since 18 is used as an index. The number
    // also sets the age: 600 * 12 seconds is two hours, 600 * 18 three.
    for (int i : {12, 15, 18}) {
        PB_InvitationRecord& record = *reply.add_invitationrecords();
        *record.mutable_view() = viewOf(people[i]);
        record.set_invitetime((engine::Clock::seconds() - 600 * i) * 1000LL);
        record.mutable_progress()->set_roleid(people[i].id);
        record.mutable_progress()->set_finishnum(i % kGuards);
        record.mutable_progress()->set_remainassisttimes(1);
    }
    reply.set_remainassisttimes(player.panel<SC23502>().remainassisttimes());
}

static void onHelpGiven(Player& player, const CS23511&, SC23512& reply) {
    const std::vector<Person> people = peopleOf(player);
    for (int i : {10, 14}) {
        PB_AssistHistoryRecord& record = *reply.add_invitationrecords();
        *record.mutable_assistroleview() = viewOf(people[i]);
        record.set_assisttotaltimes(i % 4 + 1);
        record.set_assisttime((engine::Clock::seconds() - 86400) * 1000LL);
    }
}

// Boxes count from 0.
static void onBox(Player& player, const CS23513& request, SC23514& reply) {
    PB_ImageSpaceProgress& progress = progressOf(player);
    const auto& taken = progress.receivedrewardpositions();
    // Positions run from 0 to finishnum - 1: with two wins boxes 0 and 1 open, and box 2 stays
    // shut. An opened box is refused while its position is in the list.
    if (request.position() < 0 || request.position() >= progress.finishnum() ||
        std::find(taken.begin(), taken.end(), request.position()) != taken.end()) {
        player.refuse("This box is shut.");
        return;
    }
    progress.add_receivedrewardpositions(request.position());
    // 20, 30 and 40 ingots for boxes 0, 1 and 2.
    player.grant({makeReward(PB_Reward::gold_ingot, 20 + 10 * request.position()),
                  makeReward(PB_Reward::item, 1, 2521)},
                 reply);
    *reply.mutable_receivedrewardpositions() = progress.receivedrewardpositions();
}

static void onHelp(Player& player, const CS23515& request, SC23516& reply) {
    SC23502& panel = player.panel<SC23502>();
    if (!findPerson(peopleOf(player), request.targetid())) {
        player.refuse("That was all for today.");
        return;
    }
    // At 0 the count isn't lowered further, and the reply goes out without rewards.
    if (panel.remainassisttimes() > 0) {  // after that he helps for nothing, as he has been told
        panel.set_remainassisttimes(panel.remainassisttimes() - 1);
        for (const PB_Reward& reward : thanks()) {
            *reply.add_assistrewards() = reward;
            player.give(reward, reply.mutable_rewardsresult());
        }
    }
    *reply.mutable_progress() = progressOf(player);
    reply.set_remainassisttimes(panel.remainassisttimes());
}

extern const HandlerTable kMirrorSpaceHandlers = {
    handledBy(onPanel),       handledBy(onInvite),    handledBy(onBattle), handledBy(onBattleEnd),
    handledBy(onInvitations), handledBy(onHelpGiven), handledBy(onBox),    handledBy(onHelp),
};
