#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/League.h"
#include "sample/server/Tables.h"

// The player's three line-ups for the hero league, and its exchange. He gets copies of his heroes for them;
// the panel of 24402 keeps these.

constexpr int kPlaces = 5;

PB_LeaguePlayer& leagueCopiesOf(Player& player) {
    const bool isThere = player.panel<SC24402>().has_leagueplayer();
    PB_LeaguePlayer& copies = *player.panel<SC24402>().mutable_leagueplayer();
    if (isThere) return copies;
    for (const PB_Hero& hero : player.record.herobag()) {
        const bool isLead = hero.heroid() == player.record.mainhero();
        for (PB_LeagueFormationType team : kLeagueTeams) {
            if (!isLead && team != league_formation_main) continue;
            PB_LeagueHero& copy = isLead ? *copies.add_mainheroes() : *copies.add_herobag();
            copy.set_formationtype(isLead ? team : league_formation_none);
            *copy.mutable_hero() = hero;
            copy.mutable_hero()->clear_equipments();
            copy.mutable_hero()->clear_spars();
            refresh(player, *copy.mutable_hero(), nullptr);
            copy.set_nakedfighting(int(valueOf(copy.hero().heroproperties(), PB_HeroProperty::fighting)));
        }
    }
    *copies.mutable_sparbag() = player.record.sparbag();
    *copies.mutable_equipmentbag() = player.record.equipmentbag();
    return copies;
}

static PB_LeagueHero* findCopy(Player& player, long long heroId, PB_LeagueFormationType team) {
    PB_LeaguePlayer& copies = leagueCopiesOf(player);
    for (auto* heroes : {copies.mutable_mainheroes(), copies.mutable_herobag()})
        for (PB_LeagueHero& copy : *heroes)
            if (copy.hero().heroid() == heroId && copy.formationtype() == team) return &copy;
    return nullptr;
}

// Line-ups

static int sizeOf(Player& player, PB_LeagueFormationType team) {
    int size = 1;  // the lead is in each
    for (const PB_LeagueHero& copy : leagueCopiesOf(player).herobag())
        size += copy.formationtype() == team;
    return size;
}

// Who leaves a line-up leaves there what he wore.
static void undress(Player& player, PB_Hero& hero, PB_LeagueFormationOperateResult& result) {
    if (hero.equipments().empty() && hero.spars().empty()) return;
    PB_HeroPropertyNotify& change = *result.add_heropropertynotifies();
    change.set_heroid(hero.heroid());
    *result.mutable_tookoffequipments() = hero.equipments();
    for (const PB_HeroSpar& worn : hero.spars())
        result.add_tookoffspars(worn.sparid());
    hero.clear_equipments();
    hero.clear_spars();
    refresh(player, hero, change.mutable_herochangedproperties());
}

static void onLineUp(Player& player, const CS24419& request, SC24420& reply) {
    const PB_LeagueFormationType team = request.formationtype();
    if (!isInLeague(player)) return;
    PB_LeagueFormationOperateResult& result = *reply.mutable_opresult();
    reply.set_optype(request.optype());
    result.set_formationtype(team);
    if (team == league_formation_none) {
        player.refuse("That isn't possible.");
    } else if (request.optype() == PB_FormationOperation::one_key_dispatch) {
        for (PB_LeagueHero& copy : *leagueCopiesOf(player).mutable_herobag()) {
            if (copy.formationtype() != league_formation_none || sizeOf(player, team) >= kPlaces) continue;
            copy.set_formationtype(team);
            result.add_dispatchedheroid(copy.hero().heroid());
        }
    } else if (request.optype() == PB_FormationOperation::recall) {
        PB_LeagueHero* copy = findCopy(player, request.heroid(), team);
        if (!copy || request.heroid() == player.record.mainhero()) {
            player.refuse("That isn't possible.");
            return;
        }
        copy->set_formationtype(league_formation_none);
        result.add_recalledheroid(request.heroid());
        undress(player, *copy->mutable_hero(), result);
    } else {
        PB_LeagueHero* copy = nullptr;
        for (PB_LeagueHero& other : *leagueCopiesOf(player).mutable_herobag())
            if (other.hero().heroid() == request.heroid()) copy = &other;
        if (!copy || copy->formationtype() == team || sizeOf(player, team) >= kPlaces) {
            player.refuse("That isn't possible.");
            return;
        }
        if (copy->formationtype() != league_formation_none) {
            reply.mutable_effectotherresult()->set_formationtype(copy->formationtype());
            reply.mutable_effectotherresult()->add_recalledheroid(request.heroid());
            undress(player, *copy->mutable_hero(), *reply.mutable_effectotherresult());
        }
        copy->set_formationtype(team);
        result.add_dispatchedheroid(request.heroid());
    }
}

static int typeOf(Player& player, long long equipmentId) {
    const PB_Equipment* piece = findEquipment(player, equipmentId);
    return piece ? tableRow("equipment", piece->equiptemplateid()).number("type") : 0;
}

static void onEquipment(Player& player, const CS24421& request, SC24422& reply) {
    PB_LeagueHero* copy =
        isInLeague(player) ? findCopy(player, request.heroid(), request.formationtype()) : nullptr;
    const PB_Equipment* piece = findEquipment(player, request.equipmentid());
    if (!copy || !piece) {
        player.refuse("That doesn't fit.");
        return;
    }
    PB_Hero& hero = *copy->mutable_hero();
    const bool isOn = request.optype() == PB_EquipmentOperation::wear;
    for (long long id : idsOf(hero.equipments())) {
        if (isOn ? typeOf(player, id) != typeOf(player, request.equipmentid()) : id != request.equipmentid())
            continue;
        removeId(hero.mutable_equipments(), id);
        reply.add_tookoffequipments(id);
    }
    if (isOn) {
        hero.add_equipments(request.equipmentid());
        reply.add_addedequipments(request.equipmentid());
    }
    refresh(player, hero, reply.mutable_heroproperties());
    reply.set_optype(request.optype());
    reply.set_formationtype(request.formationtype());
    reply.set_heroid(request.heroid());
}

static void onSpar(Player& player, const CS24423& request, SC24424& reply) {
    PB_LeagueHero* copy =
        isInLeague(player) ? findCopy(player, request.heroid(), request.formationtype()) : nullptr;
    const PB_Spar* spar = findSpar(player, request.sparid());
    const bool isOn = request.optype() == PB_SparOperation::wear_spar;
    const bool isAll = request.optype() == PB_SparOperation::onekey_take_off_spar;
    if (!copy || (!spar && !isAll)) {
        player.refuse("That doesn't fit.");
        return;
    }
    PB_Hero& hero = *copy->mutable_hero();
    for (int i = hero.spars_size() - 1; i >= 0 && !isOn; i--) {
        const long long id = hero.spars(i).sparid();
        if (!isAll && id != request.sparid()) continue;
        hero.mutable_spars()->DeleteSubrange(i, 1);
        reply.add_tookoffspars(id);
    }
    if (isOn) {
        int position = 1;
        while (findIn(hero.mutable_spars(), &PB_HeroSpar::herosparposition, position))
            position++;
        if (position > 6 || findIn(hero.mutable_spars(), &PB_HeroSpar::sparid, request.sparid())) {
            player.refuse("There is no place for it yet.");
            return;
        }
        PB_HeroSpar& added = *hero.add_spars();
        added.set_herosparposition(position);
        added.set_sparid(request.sparid());
        *reply.mutable_addedspar() = added;
    }
    refresh(player, hero, reply.mutable_heroproperties());
    reply.set_optype(request.optype());
    reply.set_formationtype(request.formationtype());
    reply.set_heroid(request.heroid());
}

static void onSkills(Player& player, const CS24425& request, SC24426& reply) {
    PB_LeagueHero* lead =
        isInLeague(player) ? findCopy(player, player.record.mainhero(), request.formationtype()) : nullptr;
    if (!lead) {
        player.refuse("That isn't possible.");
        return;
    }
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
