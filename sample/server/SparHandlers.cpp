/*
 * Handles the spars that heroes wear: putting them on, raising them, breaking them up, searching
 * for new ones and joining several into a better one. Spar energy links the handlers: breaking up
 * gives it, raising uses it. What a spar costs to raise and what it gives back stand in the table
 * row for its kind and level. A worn spar can't be broken up or joined, so wearerOfSpar is asked
 * before one is picked for that. When a worn spar changes, refresh is called for its hero, so that
 * the reply carries his properties too.
 */
#include <set>

#include "messages/Spars.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/LineUps.h"
#include "sample/server/Tables.h"

static int qualityOf(const PB_Spar& spar) {
    return tableRow("spar", spar.spartemplateid()).number("quality");
}

// Gives the empty row if there is none for this kind and level. The table's name has to be spelt
// like its file, as readTable builds the path from it.
static const TableRow& levelOf(const PB_Spar& spar) {
    return tableRow("spar_levle_up", {{"sparId", spar.spartemplateid()}, {"level", spar.level()}});
}

static void onWear(Player& player, const CS22601& request, SC22602& reply) {
    PB_Hero* hero = findHero(player, request.heroid());
    Change change;
    // Without a hero the change stays as it was made, so isPossible has to start out false for the
    // check below to stop here. After that check the hero is used without asking.
    if (hero)
        change = changeSpars(player, *hero, request.operation(), request.sparid(),
                             [&player](long long id) { return wearerOfSpar(player, id); });
    if (!change.isPossible) {
        player.refuse(change.obstacle);
        return;
    }
    reply.set_operation(request.operation());
    reply.set_heroid(hero->heroid());
    reply.mutable_tookoffspar()->Assign(change.takenOff.begin(), change.takenOff.end());
    // A change that puts nothing on leaves this field of the reply unset.
    if (change.spar.has_sparid()) *reply.mutable_addedspar() = change.spar;
    refresh(player, *hero, reply.mutable_heroproperties(), reply.mutable_roleproperties());
}

static void onRaise(Player& player, const CS22603& request, SC22604& reply) {
    PB_Spar* spar = findSpar(player, request.sparid());
    // The cost stands in the row of the present level: that of level 3 is for the step to 4. A
    // spar he doesn't have gets 0 and so the same refusal as one that is fully grown; past the
    // check the pointer is good.
    const int cost = spar ? levelOf(*spar).number("cost") : 0;
    if (cost <= 0) {
        player.refuse("It can't grow any further.");
        return;
    }
    if (!player.pay(PB_RoleProperty::spar_energy, cost, reply.mutable_roleproperties())) return;
    spar->set_level(spar->level() + 1);
    // Called between the new level and the copy into the reply, so that the copy has both.
    updateSpar(*spar);
    *reply.mutable_spar() = *spar;
    PB_Hero* hero = wearerOfSpar(player, spar->sparid());
    // A spar that nobody wears is done here; for a worn one the hero's properties go out as well.
    if (!hero) return;
    reply.mutable_heropropertynotify()->set_heroid(hero->heroid());
    refresh(player, *hero, reply.mutable_heropropertynotify()->mutable_herochangedproperties(),
            reply.mutable_roleproperties());
}

// Spars fall apart into energy

static void decompose(Player& player, const std::vector<long long>& ids, PB_SparDecomposeResult& result) {
    int energy = 0;
    // The ids have to be those of spars in the bag, each named once: the result of findSpar is
    // used without asking, and a spar is gone after its turn.
    for (long long id : ids) {
        // Read before the spar is removed, since its kind and level decide what it gives.
        energy += levelOf(*findSpar(player, id)).number("energy");
        removeFrom(player.record.mutable_sparbag(), &PB_Spar::sparid, id);
        result.add_removedspars(id);
    }
    result.set_addedsparenergy(energy);
    player.change(PB_RoleProperty::spar_energy, energy, result.mutable_roleproperties());
}

static void onDecompose(Player& player, const CS22605& request, SC22606& reply) {
    // A spar he doesn't have and one that is worn get the same refusal.
    if (findSpar(player, request.sparid()) && !wearerOfSpar(player, request.sparid()))
        decompose(player, {request.sparid()}, *reply.mutable_decomposeresult());
    else
        player.refuse("Somebody needs that spar.");
}

static void onDecomposeMany(Player& player, const CS22607& request, SC22608& reply) {
    // Collected first and removed afterwards, since taking spars out of the bag would upset the
    // loop that runs over it. Worn ones are left alone. If none fits, the reply simply reports 0
    // energy.
    std::vector<long long> ids;
    for (const PB_Spar& spar : player.record.sparbag())
        for (int quality : request.sparqualities())
            if (quality == qualityOf(spar) && !wearerOfSpar(player, spar.sparid()))
                ids.push_back(spar.sparid());
    decompose(player, ids, *reply.mutable_decomposeresult());
}

// Searching: the dearer way finds better ones

static int findSomeSpar(Player& player, int least, int most) {
    // Both ends count: 3 and 5 let in the qualities 3, 4 and 5. The table needs at least one row
    // in the range, or there is nothing to pick from.
    std::vector<int> found;
    for (const TableRow& row : tableRows("spar"))
        if (row.number("quality") >= least && row.number("quality") <= most)
            found.push_back(row.number("id"));
    return found[player.random(int(found.size()))];
}

static void onSearch(Player& player, const CS22611& request, SC22612& reply) {
    SC22610& prices = player.panel<SC22610>();
    const PB_SparChargeMode mode = request.chargemode();
    const bool isMany = mode == auto_normal_spar_charge || mode == auto_advanced_spar_charge;
    const bool isGood = mode == advanced_spar_charge || mode == auto_advanced_spar_charge;
    // Free turns are for single searches: ten at once are paid for even when some are left.
    const int free = isMany ? 0 : isGood ? prices.freeadvchargetimes() : prices.remainfreechargetimes();
    // auto_advanced_spar_charge, for one, is both many and good: no free turn,
    // advanced10chargecost to pay in gold ingots, and ten spars of quality 3 to 5.
    const int price = free > 0 ? 0
                      : isGood ? (isMany ? prices.advanced10chargecost() : prices.advancedchargecost())
                               : (isMany ? prices.normal10chargecost() : prices.chargecost());
    if (!player.pay(isGood ? PB_RoleProperty::gold_ingot : PB_RoleProperty::gold, price,
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    count(player, Deed::Spars, isMany ? 10 : 1);
    // Counted after the payment has gone through, so that a search that fails there uses up no
    // free turn.
    if (free > 0 && isGood) prices.set_freeadvchargetimes(free - 1);
    if (free > 0 && !isGood) prices.set_remainfreechargetimes(free - 1);
    for (int i = isMany ? 10 : 1; i > 0; i--)
        player.grant({makeReward(PB_Reward::spar, 1,
                                 isGood ? findSomeSpar(player, 3, 5) : findSomeSpar(player, 2, 3))},
                     reply);
    reply.set_chargemode(mode);
    reply.set_remainfreechargetimes(prices.remainfreechargetimes());
    reply.set_freeadvchargetimes(prices.freeadvchargetimes());
}

static void onCompound(Player& player, const CS22613& request, SC22614& reply) {
    // A set, so that a spar named twice counts once and can't fill two of the six places.
    std::set<long long> ids(request.sparids().begin(), request.sparids().end());
    // The worst of them decides what comes out: qualities 3, 3, 3, 4, 4 and 5 make this 3, and the
    // new spar has quality 4.
    int worst = 5;
    bool fits = ids.size() >= 6;
    for (long long id : ids) {
        const PB_Spar* spar = findSpar(player, id);
        // Once one is missing or worn, fits stays false, and the line below no longer looks into
        // the pointer.
        fits = fits && spar && !wearerOfSpar(player, id);
        if (fits) worst = std::min(worst, qualityOf(*spar));
    }
    const TableRow& recipe = tableRow("spar_compose", worst);
    const int glue = recipe.number("itemCount");
    // The glue is counted here, before the gold is paid, so that a lack of it costs nothing. A
    // quality without a recipe ends here too.
    if (!fits || !recipe || (glue > 0 && player.ownedOf(recipe.number("itemId")) < glue)) {
        player.refuse("These don't stick together.");
        return;
    }
    PB_RewardsResult& result = *reply.mutable_rewardsresult();
    if (!player.pay(PB_RoleProperty::gold, recipe.number("gold"), result.mutable_roleproperties())) return;
    if (glue > 0) *result.add_addeditems() = player.changeItem(recipe.number("itemId"), -glue);
    int energy = 0;  // that has raised them
    // All the spars named are used up, also those beyond the six that are needed.
    for (long long id : ids) {
        const PB_Spar spar = *findSpar(player, id);
        // Only what raising has added comes back: if the row of its level says 120 and that of
        // level 1 says 20, he gets 100. A spar still at level 1 adds nothing.
        energy +=
            levelOf(spar).number("energy") -
            tableRow("spar_levle_up", {{"sparId", spar.spartemplateid()}, {"level", 1}}).number("energy");
        removeFrom(player.record.mutable_sparbag(), &PB_Spar::sparid, id);
        reply.add_removedspars(id);
    }
    if (energy > 0) player.change(PB_RoleProperty::spar_energy, energy, result.mutable_roleproperties());
    player.grant({makeReward(PB_Reward::spar, 1, findSomeSpar(player, worst + 1, worst + 1))}, reply);
}

extern const HandlerTable kSparHandlers = {
    handledBy(onWear),          handledBy(onRaise),  handledBy(onDecompose),
    handledBy(onDecomposeMany), handledBy(onSearch), handledBy(onCompound),
};
