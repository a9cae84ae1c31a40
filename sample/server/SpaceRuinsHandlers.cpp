/*
 * Leads a player down through the ruins, section by section. goTo sets a section up, a win
 * reported to onBattleEnd unlocks its chest, onChest empties it, and then onPanel lets him go on.
 * All this is steered by stagestatus in the one panel that sectionOf returns: new_stage, then
 * through_stage, then rev_stage_reward. Treasure rooms start at the second of these. sweep is the
 * short way, which takes items instead of fights and remembers its target for onSweepOn.
 */
#include <algorithm>

#include "messages/SpaceRuins.pb.h"
#include "records/Shops.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The ruins: floor after floor, each guarded by somebody stronger than the last. Behind some of them lies a
// treasure room, which nobody guards. Sections count both; the one in 23402's panel says where the player is.

constexpr int kFloors = 15;

struct Section {
    int floor = 0;  // a treasure room belongs to the floor above it
    bool isTreasure = false;
};

// Floors and treasure rooms in the order in which they are walked through, built once from the
// table at the first call. If only floor 5 of the first six has a row, section 6 is its treasure
// room and floor 6 becomes section 7, so a section's number isn't its floor.
static const std::vector<Section>& allSections() {
    static const std::vector<Section> all = [] {
        std::vector<Section> sections;
        for (int floor = 1; floor <= kFloors; floor++) {
            sections.push_back({floor, false});
            if (tableRow("expedition_reward_section", floor)) sections.push_back({floor, true});
        }
        return sections;
    }();
    return all;
}

static const Section& sectionAt(int number) {  // from 1
    // Numbers outside the list end at its first or last section, so 0 gives the first. The list
    // holds at least the 15 floors, which keeps the bounds of clamp in order.
    return allSections()[size_t(std::clamp(number, 1, int(allSections().size())) - 1)];
}

// The player's place and progress, as a reference into the panel: what the handlers set in it is
// kept. The level is brought up to date on the way.
static PB_ExpeditionSectionInfo& sectionOf(Player& player) {
    PB_ExpeditionSectionInfo& section = *player.panel<SC23402>().mutable_sectioninfo();
    section.set_rolelevel(int(player.amountOf(PB_RoleProperty::level)));
    return section;
}

// Counts from the end of the list: with 40 people floor 1 has the one at index 39 and floor 15 the
// one at index 25. With fewer people than floors the deepest ones share the first person. It needs
// a list with at least one person, and that the guards grow stronger rests on the order peopleOf
// gives.
static Person guardOf(const Player& player, int floor) {
    const std::vector<Person> people = peopleOf(player);
    return people[std::max(0, int(people.size()) - floor)];
}

// What lies in a chest: on a floor gold by its depth, and at every fifth more coins.
static std::vector<PB_Reward> chestOf(const Player& player, const Section& section) {
    constexpr int kStarSteel = 3304;
    // For the treasure room of floor 10 that is 100 coins and 2 pieces of the item.
    if (section.isTreasure)
        return {makeReward(PB_Reward::expedition_coin, 10 * section.floor),
                makeReward(PB_Reward::item, section.floor / 5, kStarSteel)};
    const long long level = player.amountOf(PB_RoleProperty::level);
    const float gold = float(tableRow("expedition_reward_gold", int(level)).value("gold"));
    const float times = float(tableRow("expedition_gold_coefficient", section.floor).value("coefficient"));
    // From level 30 on the rows start 100 higher: floor 7 reads row 7 below that level and row 107
    // from it on. Without a positive number there, 5 coins are given.
    const int fixed = tableRow("expedition_reward", (level >= 30 ? 100 : 0) + section.floor).number("reward");
    // The coins have to stay last: goTo takes them with back() to announce the fixed reward.
    return {makeReward(PB_Reward::gold, int(gold * times)),
            makeReward(PB_Reward::expedition_coin, fixed > 0 ? fixed : 5)};
}

// Nothing has been fought for there yet.
static void goTo(Player& player, int number) {
    const Section& place = sectionAt(number);
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    section.set_section(number);
    section.set_maxsection(int(allSections().size()));
    // A treasure room counts as won from the start, so onChest opens it without a fight.
    section.set_stagestatus(place.isTreasure ? through_stage : new_stage);
    section.set_sectiontype(place.isTreasure ? reward_section : common_section);
    section.set_remainfreeopenchesttimes(1);
    // Together with the free one, a treasure room can be opened three times, the chest of a floor
    // once.
    section.set_remainadvopenchesttimes(place.isTreasure ? 2 : 0);
    section.set_advopenchestcost(20);
    section.clear_fixedrewards();
    // Cleared before the return below, or the last guard would still stand in the treasure room's
    // panel.
    section.clear_opponent();
    if (place.isTreasure) return;
    *section.add_fixedrewards() = chestOf(player, place).back();
    const Person guard = guardOf(player, place.floor);
    PB_ExpeditionOpponent& opponent = *section.mutable_opponent();
    opponent.set_identification(guard.id);
    opponent.set_name(guard.name);
    opponent.set_fighting(guard.power);
    fill(opponent.mutable_heros(), heroViewsOf(guard));
}

static void onPanel(Player& player, const CS23401& request, SC23402& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    // goTo sets the section type, so a panel without one hasn't been set up yet. It is done here
    // for the section it already names.
    if (!section.has_sectiontype()) goTo(player, section.section());
    if (request.openexpeditionpanelmode() == open_panel_reset_stage) {
        if (section.remainexpeditiontimes() <= 0) {
            player.refuse("That was all for today.");
            return;
        }
        section.set_remainexpeditiontimes(section.remainexpeditiontimes() - 1);
        // A new descent forgets the state in which the heroes were left and the target of the last
        // sweep.
        section.clear_changedherostatuses();
        section.clear_sweeprecord();
        goTo(player, 1);
    }
    if (request.openexpeditionpanelmode() == open_panel_new_stage) {
        // rev_stage_reward comes only when the chest is done with, so a beaten guard alone isn't
        // enough to go on.
        if (section.stagestatus() != rev_stage_reward || section.section() >= section.maxsection()) {
            player.refuse("The stairs are still guarded.");
            return;
        }
        goTo(player, section.section() + 1);
    }
    // Copied after the moves above, so that it shows the section he has come to. The mode and the
    // team are put into the reply alone.
    reply = player.panel<SC23402>();
    reply.set_openexpeditionpanelmode(request.openexpeditionpanelmode());
    PB_HeroFormation& team = formationOf(player, space_ruins);
    // Without a team for the ruins he starts with the cells of his main one.
    if (team.cells().empty()) *team.mutable_cells() = formationOf(player, PB_HeroFormationType::main).cells();
    *reply.mutable_expeditionformation() = team;
}

// Near the top the guards are half asleep.
static void onBattle(Player& player, const CS23403&, SC23404& reply) {
    const auto [floor, isTreasure] = sectionAt(sectionOf(player).section());
    if (isTreasure) {
        player.refuse("Nobody is there but you.");
        return;
    }
    fill(reply.mutable_arenaheros(), fightersOf(guardOf(player, floor)));
    // The factor is 0.5 on floor 1, 0.8 on floor 7 and 1.0 on floor 11, where min holds it for the
    // floors below.
    weaken(reply.mutable_arenaheros(), std::min(1.0, 0.45 + 0.05 * floor));
}

static void onBattleEnd(Player& player, const CS23405& request, SC23406& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    // Only a guard who still stands can be beaten: once a win is noted, a second report for the
    // same floor fails here and isn't counted.
    reply.set_validateresulttype(section.stagestatus() == new_stage ? SC23406::success : SC23406::failed);
    reply.set_battleresulttype(request.battleresulttype());
    reply.set_stagestatus(section.stagestatus());
    // After a defeat the section stays new, so the fight can be tried again, and what the request
    // says of the heroes isn't kept.
    if (reply.validateresulttype() != SC23406::success || request.battleresulttype() != win) return;
    section.set_stagestatus(through_stage);
    count(player, Deed::Ruins);
    // Set a second time, as the reply still holds the status from before the win.
    reply.set_stagestatus(through_stage);
    for (const PB_ExpeditionHeroStatus& status : request.formationherostatuses()) {
        if (!findHero(player, status.heroid())) continue;
        PB_ExpeditionHeroStatus* known =
            findIn(section.mutable_changedherostatuses(), &PB_ExpeditionHeroStatus::heroid, status.heroid());
        // One entry for a hero: that of an earlier floor is overwritten, so the list doesn't grow
        // with the fights.
        if (!known) known = section.add_changedherostatuses();
        *known = status;
        *reply.add_changedherostatuses() = status;
    }
}

static void onChest(Player& player, const CS23407&, SC23408& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    // The free opening goes first; the paid ones are touched once it is used up.
    const bool isFree = section.remainfreeopenchesttimes() > 0;
    if (section.stagestatus() == new_stage || (!isFree && section.remainadvopenchesttimes() <= 0)) {
        player.refuse("This box is shut.");
        return;
    }
    // Comes before the counters go down, so that an opening he can't pay for isn't used up. The
    // free one takes the same way with a price of 0.
    if (!player.pay(PB_RoleProperty::gold_ingot, isFree ? 0 : section.advopenchestcost(),
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    // On a floor the counts go from 1 and 0 to nothing, and the section is done. In a treasure
    // room they go from 1 and 2 to 0 and 2, and it stays open until two more are bought or he
    // leaves.
    if (isFree)
        section.set_remainfreeopenchesttimes(section.remainfreeopenchesttimes() - 1);
    else
        section.set_remainadvopenchesttimes(section.remainadvopenchesttimes() - 1);
    // A treasure room can be searched again, for diamonds.
    if (section.remainfreeopenchesttimes() + section.remainadvopenchesttimes() == 0)
        section.set_stagestatus(rev_stage_reward);
    player.grant(chestOf(player, sectionAt(section.section())), reply);
    reply.set_stagestatus(section.stagestatus());
    reply.set_remainfreeopenchesttimes(section.remainfreeopenchesttimes());
    reply.set_remainadvopenchesttimes(section.remainadvopenchesttimes());
    reply.set_advopenchestcost(section.advopenchestcost());
}

// With charts he walks past the guards, down to the next treasure room at most: there he looks around
// himself.
template <class Reply>
static void sweep(Player& player, int target, Reply& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    // true counts as 1: from a treasure room he starts at the section after it.
    const int first = section.section() + sectionAt(section.section()).isTreasure;
    target = std::min(target, section.maxsection());
    // Say sections 1 to 5 are floors, 6 is a treasure room and the target is 9. From 1 he passes
    // five floors and stops in 6; onSweepOn, with the remembered 9, goes on at 7.
    for (int number = first; number <= target && !sectionAt(number).isTreasure; number++) {
        const TableRow& row = tableRow("expedition_sweep", number);
        // Charts are counted and taken floor by floor, so he gets as far as they last and keeps
        // what he has found until then.
        if (!row || player.ownedOf(row.number("itemId")) < row.number("itemCount")) break;
        *reply.mutable_rewardsresult()->add_addeditems() =
            player.changeItem(row.number("itemId"), -row.number("itemCount"));
        PB_ExpeditionSweepReward& found = *reply.add_sweeprewards();
        for (const PB_Reward& reward : chestOf(player, sectionAt(number))) {
            *found.add_rewards() = reward;
            player.give(reward, reply.mutable_rewardsresult());
        }
        goTo(player, number + 1);  // the last one is a treasure room
    }
    // Not one floor was passed, be it for lack of charts or because the target lies behind him.
    if (reply.sweeprewards().empty()) {
        player.refuse("You need a chart for that.");
        return;
    }
    // The target and not the place he has reached, so that onSweepOn can carry on towards it.
    section.set_sweeprecord(target);
    *reply.mutable_sectioninfo() = section;
}

static void onSweep(Player& player, const CS23417& request, SC23418& reply) {
    sweep(player, request.sweeprecord(), reply);
}

static void onSweepOn(Player& player, const CS23413&, SC23414& reply) {
    sweep(player, sectionOf(player).sweeprecord(), reply);
}

// He has seen enough of a treasure room.
static void onLeave(Player& player, const CS23419&, SC23420& reply) {
    PB_ExpeditionSectionInfo& section = sectionOf(player);
    // With a target of 0 onSweepOn has no floor to pass and is refused.
    section.set_sweeprecord(0);
    if (sectionAt(section.section()).isTreasure) {
        // Gives up the openings that are left and ends in the same status as the last opening in
        // onChest, so that onPanel lets him go down.
        section.set_remainfreeopenchesttimes(0);
        section.set_remainadvopenchesttimes(0);
        section.set_stagestatus(rev_stage_reward);
    }
    *reply.mutable_sectioninfo() = section;
}

extern const HandlerTable kSpaceRuinsHandlers = {
    handledBy(onPanel), handledBy(onBattle),  handledBy(onBattleEnd), handledBy(onChest),
    handledBy(onSweep), handledBy(onSweepOn), handledBy(onLeave),
};
