#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The ruins: floor after floor, each guarded by somebody stronger than the last. The section in 23402's panel
// says where the player is.

constexpr int kFloors = 15;

static PB_ExpeditionSectionInfo& sectionOf(Player& player) {
    PB_ExpeditionSectionInfo& section = *player.panel<SC23402>().mutable_sectioninfo();
    section.set_rolelevel(int(player.amountOf(PB_RoleProperty::level)));
    return section;
}

static Person guardOf(const Player& player, int floor) {
    const std::vector<Person> people = peopleOf(player);
    return people[std::max(0, int(people.size()) - floor)];
}

// Gold by level and floor, and at every fifth what the table says.
static std::vector<PB_Reward> chestOf(Player& player, int floor) {
    const long long level = player.amountOf(PB_RoleProperty::level);
    // As the window works it out, to the last coin.
    const float gold = float(tableRow("expedition_reward_gold", int(level)).value("gold")) *
                       float(tableRow("expedition_gold_coefficient", floor).value("coefficient"));
    const int fixed = tableRow("expedition_reward", (level >= 30 ? 100 : 0) + floor).number("reward");
    return {makeReward(PB_Reward::gold, int(gold)),
            makeReward(PB_Reward::expedition_coin, fixed > 0 ? fixed : 5)};
}

// A new floor: its guard, its chest, nothing fought for yet.
static void goTo(Player& player, int floor) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    const Person guard = guardOf(player, floor);
    section.set_section(floor);
    section.set_maxsection(std::max(section.maxsection(), floor));
    section.set_stagestatus(new_stage);
    section.set_sectiontype(common_section);
    section.set_remainfreeopenchesttimes(1);
    section.set_remainadvopenchesttimes(2);
    section.set_advopenchestcost(20);
    section.clear_fixedrewards();
    *section.add_fixedrewards() = chestOf(player, floor)[1];
    PB_ExpeditionOpponent& opponent = *section.mutable_opponent();
    opponent.Clear();
    opponent.set_identification(guard.id);
    opponent.set_name(guard.name);
    opponent.set_fighting(guard.power);
    fill(opponent.mutable_heros(), heroViewsOf(guard));
}

static void onPanel(Player& player, const CS23401& request, SC23402& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    if (!section.has_opponent()) goTo(player, section.section());
    if (request.openexpeditionpanelmode() == open_panel_reset_stage) {
        if (section.remainexpeditiontimes() <= 0) {
            player.refuse("That was all for today.");
            return;
        }
        section.set_remainexpeditiontimes(section.remainexpeditiontimes() - 1);
        section.clear_changedherostatuses();
        goTo(player, 1);
    }
    if (request.openexpeditionpanelmode() == open_panel_new_stage) {
        if (section.stagestatus() != rev_stage_reward || section.section() >= kFloors) {
            player.refuse("The stairs are still guarded.");
            return;
        }
        goTo(player, section.section() + 1);
    }
    reply = player.panel<SC23402>();
    reply.set_openexpeditionpanelmode(request.openexpeditionpanelmode());
    PB_HeroFormation& team = formationOf(player, space_ruins);
    if (team.cells().empty()) *team.mutable_cells() = formationOf(player, PB_HeroFormationType::main).cells();
    *reply.mutable_expeditionformation() = team;
}

// Near the top the guards are half asleep.
static void onBattle(Player& player, const CS23403&, SC23404& reply) {
    const int floor = sectionOf(player).section();
    fill(reply.mutable_arenaheros(), fightersOf(guardOf(player, floor)));
    weaken(reply.mutable_arenaheros(), std::min(1.0, 0.45 + 0.05 * floor));
}

static void onBattleEnd(Player& player, const CS23405& request, SC23406& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    reply.set_validateresulttype(section.stagestatus() == new_stage ? SC23406::success : SC23406::failed);
    reply.set_battleresulttype(request.battleresulttype());
    reply.set_stagestatus(section.stagestatus());
    if (reply.validateresulttype() != SC23406::success || request.battleresulttype() != win) return;
    section.set_stagestatus(through_stage);
    count(player, Deed::Ruins);
    reply.set_stagestatus(through_stage);
    for (const PB_ExpeditionHeroStatus& status : request.formationherostatuses()) {
        if (!findHero(player, status.heroid())) continue;
        PB_ExpeditionHeroStatus* known =
            findIn(section.mutable_changedherostatuses(), &PB_ExpeditionHeroStatus::heroid, status.heroid());
        if (!known) known = section.add_changedherostatuses();
        *known = status;
        *reply.add_changedherostatuses() = status;
    }
}

static void onChest(Player& player, const CS23407&, SC23408& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    const bool isFree = section.remainfreeopenchesttimes() > 0;
    if (section.stagestatus() == new_stage || (!isFree && section.remainadvopenchesttimes() <= 0)) {
        player.refuse("This box is shut.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, isFree ? 0 : section.advopenchestcost(),
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    if (isFree)
        section.set_remainfreeopenchesttimes(section.remainfreeopenchesttimes() - 1);
    else
        section.set_remainadvopenchesttimes(section.remainadvopenchesttimes() - 1);
    section.set_stagestatus(rev_stage_reward);
    player.grant(chestOf(player, section.section()), reply);
    reply.set_stagestatus(section.stagestatus());
    reply.set_remainfreeopenchesttimes(section.remainfreeopenchesttimes());
    reply.set_remainadvopenchesttimes(section.remainadvopenchesttimes());
    reply.set_advopenchestcost(section.advopenchestcost());
}

// With charts he walks down to where he has been.
template <class Reply>
static void sweep(Player& player, int target, Reply& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    target = std::min(target, section.maxsection());
    for (int floor = section.section(); floor <= target; floor++) {
        const TableRow& row = tableRow("expedition_sweep", floor);
        if (!row || player.ownedOf(row.number("itemId")) < row.number("itemCount")) break;
        *reply.mutable_rewardsresult()->add_addeditems() =
            player.changeItem(row.number("itemId"), -row.number("itemCount"));
        PB_ExpeditionSweepReward& found = *reply.add_sweeprewards();
        for (const PB_Reward& reward : chestOf(player, floor)) {
            *found.add_rewards() = reward;
            player.give(reward, reply.mutable_rewardsresult());
        }
        if (floor < kFloors) goTo(player, floor + 1);
    }
    section.set_sweeprecord(target);
    if (reply.sweeprewards().empty()) player.refuse("You need a chart for that.");
    *reply.mutable_sectioninfo() = section;
}

static void onSweep(Player& player, const CS23417& request, SC23418& reply) {
    sweep(player, request.sweeprecord(), reply);
}

static void onSweepOn(Player& player, const CS23413&, SC23414& reply) {
    sweep(player, sectionOf(player).sweeprecord(), reply);
}

static void onSweepEnd(Player& player, const CS23419&, SC23420& reply) {
    sectionOf(player).set_sweeprecord(0);
    *reply.mutable_sectioninfo() = sectionOf(player);
}

extern const HandlerTable kSpaceRuinsHandlers = {
    handledBy(onPanel), handledBy(onBattle),  handledBy(onBattleEnd), handledBy(onChest),
    handledBy(onSweep), handledBy(onSweepOn), handledBy(onSweepEnd),
};
