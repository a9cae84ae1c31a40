/*
 * Requests that move heroes between line-ups or change their equipment, spars or skill groups work
 * on hero copies inside the SC24402 panel; a last one trades items for a reward. leagueCopiesOf
 * builds the copies at first use, and the rest reach them through it, many by way of allCopies.
 * Where a copy stands is told by its formationtype, which findCopy and sizeOf go by. After a
 * change of place or of things worn, refresh works out the values anew, and the reply carries
 * those that differ.
 */
#include <algorithm>

#include "messages/HeroLeague.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/League.h"
#include "sample/server/LineUps.h"
#include "sample/server/Tables.h"

// The player's three line-ups for the hero league, and its exchange. He gets copies of his heroes for them;
// the panel of 24402 keeps these. The lead has one in each line-up, everybody else stands in one of them or
// in none. What they wear is the player's own, and counts once in each line-up: his heroes in the story keep
// theirs.

using Team = PB_LeagueFormationType;

// The formation type decides whether the player's awakeformationproperties count, so it has to be
// set before this is called. With a null told the copy is still brought up to date, but nobody
// hears which values changed.
static void refreshCopy(Player& player, PB_LeagueHero& copy, HeroProperties* told) {
    refresh(player, *copy.mutable_hero(), copy.formationtype() != league_formation_none, told);
}

// As they stood in the last league, with what they wore.
static void lineUpAsBefore(Player& player, PB_LeaguePlayer& copies) {
    // Old heroes are matched by heroid, so one whom the player no longer has finds no copy and is
    // passed over. A copy without a match stays as it was built.
    for (auto [now, before] : {std::pair(copies.mutable_mainheroes(), &player.lastLeague.mainheroes()),
                               std::pair(copies.mutable_herobag(), &player.lastLeague.herobag())})
        for (PB_LeagueHero& copy : *now)
            for (const PB_LeagueHero& old : *before) {
                // The lead's id stands in each line-up, so for him the type must match as well;
                // otherwise the things of one line-up would end up in another.
                const bool isLead = now == copies.mutable_mainheroes();
                if (old.hero().heroid() != copy.hero().heroid() ||
                    (isLead && old.formationtype() != copy.formationtype()))
                    continue;
                // For the lead this changes nothing, as both types are equal by now. The others
                // are put back where they stood.
                copy.set_formationtype(old.formationtype());
                *copy.mutable_hero()->mutable_equipments() = old.hero().equipments();
                *copy.mutable_hero()->mutable_spars() = old.hero().spars();
                *copy.mutable_hero()->mutable_skillgroups() = old.hero().skillgroups();
            }
}

PB_LeaguePlayer& leagueCopiesOf(Player& player) {
    // Asked before mutable_leagueplayer, which creates the message and would make the answer true
    // each time. As it is there from then on, the calls that come back here from tidyLeagueCopies
    // return at once instead of filling it again.
    const bool isThere = player.panel<SC24402>().has_leagueplayer();
    PB_LeaguePlayer& copies = *player.panel<SC24402>().mutable_leagueplayer();
    if (isThere) return copies;
    for (const PB_Hero& hero : player.record.herobag()) {
        const bool isLead = hero.heroid() == player.record.mainhero();
        for (Team team : kLeagueTeams) {
            // The others get their single copy in the round for league_formation_main, while each
            // round adds one for the lead. With three teams and ten heroes that makes 3 copies in
            // mainheroes and 9 in herobag.
            if (!isLead && team != league_formation_main) continue;
            PB_LeagueHero& copy = isLead ? *copies.add_mainheroes() : *copies.add_herobag();
            copy.set_formationtype(isLead ? team : league_formation_none);
            *copy.mutable_hero() = hero;
            copy.mutable_hero()->clear_equipments();
            copy.mutable_hero()->clear_spars();
            // Worked out without things worn and without a line-up's bonus, so that heroes compare
            // by themselves: sendTheBest sorts by the number kept here. The refresh after it adds
            // what the place brings, which matters for the lead's copies.
            refresh(player, *copy.mutable_hero(), false, nullptr);
            copy.set_nakedfighting(int(valueOf(copy.hero().heroproperties(), PB_HeroProperty::fighting)));
            refreshCopy(player, copy, nullptr);
        }
    }
    // The old line-ups may name things that are gone by now. The tidying has to come second: it
    // takes those off and works out the values.
    lineUpAsBefore(player, copies);
    tidyLeagueCopies(player);
    return copies;
}

// The lead's copies come first, then the bag's. These pointers lead into the panel itself, so
// changes through them stay, and they must not be kept once copies are removed.
static std::vector<PB_LeagueHero*> allCopies(Player& player) {
    std::vector<PB_LeagueHero*> all;
    PB_LeaguePlayer& copies = leagueCopiesOf(player);
    for (auto* heroes : {copies.mutable_mainheroes(), copies.mutable_herobag()})
        for (PB_LeagueHero& copy : *heroes)
            all.push_back(&copy);
    return all;
}

// The panel's bags are replaced whole by the player's, then each copy loses what he no longer
// owns. Values are refreshed even if nothing was taken off, because a piece that is still worn may
// have changed its own.
void tidyLeagueCopies(Player& player) {
    PB_LeaguePlayer& copies = leagueCopiesOf(player);
    *copies.mutable_sparbag() = player.record.sparbag();
    *copies.mutable_equipmentbag() = player.record.equipmentbag();
    for (PB_LeagueHero* copy : allCopies(player)) {
        PB_Hero& hero = *copy->mutable_hero();
        for (long long id : idsOf(hero.equipments()))
            if (!findEquipment(player, id)) removeId(hero.mutable_equipments(), id);
        // Backwards, because a deletion moves the later ones down. If place 1 of three goes, the
        // spar from place 2 moves there, and it has been looked at already.
        for (int i = hero.spars_size() - 1; i >= 0; i--)
            if (!findSpar(player, hero.spars(i).sparid())) hero.mutable_spars()->DeleteSubrange(i, 1);
        refreshCopy(player, *copy, nullptr);
    }
}

static PB_LeagueHero* findCopy(Player& player, long long heroId, Team team) {
    for (PB_LeagueHero* copy : allCopies(player))
        if (copy->hero().heroid() == heroId && copy->formationtype() == team) return copy;
    return nullptr;
}

// Who stands where

static int sizeOf(Player& player, Team team) {
    // The lead's copy counts too, so the number is compared with the full placesOf, unlike in
    // sendTheBest.
    const auto all = allCopies(player);
    return int(std::count_if(all.begin(), all.end(),
                             [team](const PB_LeagueHero* copy) { return copy->formationtype() == team; }));
}

static void tellValues(Player& player, PB_LeagueHero& copy, PB_LeagueFormationOperateResult& result) {
    // changesOf adds an entry for a hero who has none, so it is called only when a value really
    // differs.
    HeroProperties told;
    refreshCopy(player, copy, &told);
    if (!told.empty()) changesOf(result.mutable_heropropertynotifies(), copy.hero())->MergeFrom(told);
}

// He leaves there what he wore. His values are told when he has got where he goes.
static void callBack(PB_LeagueHero& copy, PB_LeagueFormationOperateResult& result) {
    // The line-up and the things are written to the result before they are cleared from the copy.
    // They are appended, so that one result can take several heroes in turn.
    PB_Hero& hero = *copy.mutable_hero();
    result.set_formationtype(copy.formationtype());
    result.add_recalledheroid(hero.heroid());
    result.mutable_tookoffequipments()->MergeFrom(hero.equipments());
    for (const PB_HeroSpar& worn : hero.spars())
        result.add_tookoffspars(worn.sparid());
    hero.clear_equipments();
    hero.clear_spars();
    copy.set_formationtype(league_formation_none);
}

static void sendIn(Player& player, PB_LeagueHero& copy, Team team, PB_LeagueFormationOperateResult& result) {
    // The type comes first, as the values told below depend on it.
    copy.set_formationtype(team);
    result.add_dispatchedheroid(copy.hero().heroid());
    tellValues(player, copy, result);
}

// The strongest of those who stand here or nowhere.
static void sendTheBest(Player& player, Team team, PB_LeagueFormationOperateResult& result) {
    std::vector<PB_LeagueHero*> best;
    for (PB_LeagueHero& copy : *leagueCopiesOf(player).mutable_herobag())
        if (copy.formationtype() == team || copy.formationtype() == league_formation_none)
            best.push_back(&copy);
    // Stable, so heroes of equal strength keep the order of the bag.
    std::stable_sort(best.begin(), best.end(), [](const PB_LeagueHero* a, const PB_LeagueHero* b) {
        return a->nakedfighting() > b->nakedfighting();
    });
    const size_t places = size_t(placesOf(player)) - 1;  // the lead has the first one
    // If placesOf is 5, places is 4: whoever ranks fifth or lower and stands here is called back.
    // This happens before anybody is sent in, so the line-up isn't overfilled in between.
    for (size_t i = places; i < best.size(); i++)
        if (best[i]->formationtype() == team) {
            callBack(*best[i], result);
            tellValues(player, *best[i], result);
        }
    // Whoever ranks high enough and stands here already is left alone and keeps what he wears.
    for (size_t i = 0; i < std::min(places, best.size()); i++)
        if (best[i]->formationtype() != team) sendIn(player, *best[i], team, result);
}

static void onLineUp(Player& player, const CS24419& request, SC24420& reply) {
    const Team team = request.formationtype();
    if (!canChangeLeagueTeams(player)) return;
    PB_LeagueFormationOperateResult& result = *reply.mutable_opresult();
    reply.set_optype(request.optype());
    result.set_formationtype(team);
    PB_LeagueHero* copy = nullptr;
    // Only the bag is searched, so the lead isn't found and can be neither sent nor recalled by
    // his id.
    for (PB_LeagueHero& other : *leagueCopiesOf(player).mutable_herobag())
        if (other.hero().heroid() == request.heroid()) copy = &other;
    if (team == league_formation_none) {
        player.refuse("That isn't possible.");
    } else if (request.optype() == PB_FormationOperation::one_key_dispatch) {
        sendTheBest(player, team, result);
    } else if (!copy ||
               (copy->formationtype() == team) != (request.optype() == PB_FormationOperation::recall)) {
        // A recall needs him in this line-up, a dispatch needs him outside it. Recalling one who
        // stands elsewhere gives false != true, and sending one who is here gives true != false:
        // both are refused.
        player.refuse("That isn't possible.");
    } else if (request.optype() == PB_FormationOperation::recall) {
        callBack(*copy, result);
        tellValues(player, *copy, result);
    } else if (sizeOf(player, team) >= placesOf(player)) {
        player.refuse("The line-up is full.");
    } else {
        // The line-up he leaves is told apart from the one he joins. His values aren't told at
        // this point, because sendIn works them out for the new place.
        if (copy->formationtype() != league_formation_none)
            callBack(*copy, *reply.mutable_effectotherresult());
        sendIn(player, *copy, team, result);
    }
}

// What they wear

// Null for a hero who isn't in that line-up.
static PB_Hero* findWearer(Player& player, long long heroId, Team team) {
    PB_LeagueHero* copy = team != league_formation_none ? findCopy(player, heroId, team) : nullptr;
    return copy ? copy->mutable_hero() : nullptr;
}

// Needs a hero who stands in a line-up, since the bonus is counted in without asking; findWearer
// sees to that.
template <class Request, class Reply>
static void tell(Player& player, PB_Hero& hero, const Request& request, Reply& reply) {
    refresh(player, hero, true, reply.mutable_heroproperties());
    reply.set_optype(request.optype());
    reply.set_formationtype(request.formationtype());
    reply.set_heroid(request.heroid());
}

static void onEquipment(Player& player, const CS24421& request, SC24422& reply) {
    if (!canChangeLeagueTeams(player)) return;
    PB_Hero* hero = findWearer(player, request.heroid(), request.formationtype());
    // Looks only among the copies of the requested line-up. That lets the same piece be worn once
    // in each of them, and it hides the function of the same name, which searches the story's
    // heroes.
    auto wearerOf = [&](long long id) -> const PB_Hero* {
        for (const PB_LeagueHero* copy : allCopies(player))
            if (copy->formationtype() == request.formationtype())
                for (long long worn : copy->hero().equipments())
                    if (worn == id) return &copy->hero();
        return nullptr;
    };
    // Without a hero this stays as it was made, so a fresh Change has to say that it isn't
    // possible: further down the hero is used without another check.
    Change change;
    if (hero) change = changeEquipment(player, *hero, request.optype(), request.equipmentid(), wearerOf);
    if (!change.isPossible) {
        player.refuse(change.obstacle);
        return;
    }
    reply.mutable_tookoffequipments()->Assign(change.takenOff.begin(), change.takenOff.end());
    reply.mutable_addedequipments()->Assign(change.putOn.begin(), change.putOn.end());
    tell(player, *hero, request, reply);
}

static void onSpar(Player& player, const CS24423& request, SC24424& reply) {
    if (!canChangeLeagueTeams(player)) return;
    PB_Hero* hero = findWearer(player, request.heroid(), request.formationtype());
    auto wearerOf = [&](long long id) -> const PB_Hero* {
        for (PB_LeagueHero* copy : allCopies(player))
            if (copy->formationtype() == request.formationtype() &&
                findIn(copy->mutable_hero()->mutable_spars(), &PB_HeroSpar::sparid, id))
                return &copy->hero();
        return nullptr;
    };
    Change change;
    if (hero) change = changeSpars(player, *hero, request.optype(), request.sparid(), wearerOf);
    if (!change.isPossible) {
        player.refuse(change.obstacle);
        return;
    }
    reply.mutable_tookoffspars()->Assign(change.takenOff.begin(), change.takenOff.end());
    if (change.spar.has_sparid()) *reply.mutable_addedspar() = change.spar;
    tell(player, *hero, request, reply);
}

static void onSkills(Player& player, const CS24425& request, SC24426& reply) {
    if (!canChangeLeagueTeams(player)) return;
    PB_LeagueHero* lead = findCopy(player, player.record.mainhero(), request.formationtype());
    if (!lead) {
        player.refuse("That isn't possible.");
        return;
    }
    // Each of the lead's copies has its own groups. One with the same groupid is replaced whole, a
    // new one is added. No refresh follows, since a hero's values depend on his skills' levels and
    // not on the groups.
    auto* groups = lead->mutable_hero()->mutable_skillgroups();
    PB_SkillGroup* group = findIn(groups, &PB_SkillGroup::groupid, request.skillgroup().groupid());
    if (!group) group = groups->Add();
    *group = request.skillgroup();
    reply.set_formationtype(request.formationtype());
    *reply.mutable_skillgroup() = request.skillgroup();
}

static void onExchange(Player& player, const CS24429& request, SC24430& reply) {
    const PB_LeagueExchange* offer =
        findIn(player.panel<SC24428>().mutable_exchangelist(), &PB_LeagueExchange::id, request.id());
    if (!offer) {
        player.refuse("Nobody wants that any more.");
        return;
    }
    // All items are checked before the first is taken, so a refusal leaves the player with
    // everything he had.
    for (const PB_Item& item : offer->consumeitems())
        if (player.ownedOf(item.templateid()) < item.amount())
            player.refuse("Something is missing for that.");
    if (!player.refusal.empty()) return;
    for (const PB_Item& item : offer->consumeitems())
        *reply.add_deleteditem() = player.changeItem(item.templateid(), -item.amount());
    *reply.mutable_rewards() = offer->exchangedreward();
    player.give(offer->exchangedreward(), reply.mutable_rewardsresult());
}

extern const HandlerTable kHeroLeagueHandlers = {
    handledBy(onLineUp), handledBy(onEquipment), handledBy(onSpar),
    handledBy(onSkills), handledBy(onExchange),
};
