#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "engine/Clock.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The hero league: players may still sign up, and see how the last edition went. With his name the player
// gets copies of his heroes for three line-ups; the panel of 24402 keeps them.

constexpr PB_LeagueFormationType kTeams[] = {league_formation_main, league_formation_second,
                                             league_formation_third};
constexpr int kPlaces = 5;

static PB_LeaguePlayer& copiesOf(Player& player) {
    const bool isThere = player.panel<SC24402>().has_leagueplayer();
    PB_LeaguePlayer& copies = *player.panel<SC24402>().mutable_leagueplayer();
    if (isThere) return copies;
    for (const PB_Hero& hero : player.record.herobag()) {
        const bool isLead = hero.heroid() == player.record.mainhero();
        for (PB_LeagueFormationType team : kTeams) {
            if (!isLead && team != league_formation_main) continue;
            PB_LeagueHero& copy = isLead ? *copies.add_mainheroes() : *copies.add_herobag();
            copy.set_formationtype(isLead ? team : league_formation_none);
            *copy.mutable_hero() = hero;
            copy.mutable_hero()->clear_equipments();
            copy.mutable_hero()->clear_spars();
            refresh(player, *copy.mutable_hero(), nullptr);
            copy.set_nakedfighting(int(valueOf(hero.heroproperties(), PB_HeroProperty::fighting)));
        }
    }
    *copies.mutable_sparbag() = player.record.sparbag();
    *copies.mutable_equipmentbag() = player.record.equipmentbag();
    return copies;
}

static PB_LeagueHero* findCopy(Player& player, long long heroId, PB_LeagueFormationType team) {
    PB_LeaguePlayer& copies = copiesOf(player);
    for (auto* heroes : {copies.mutable_mainheroes(), copies.mutable_herobag()})
        for (PB_LeagueHero& copy : *heroes)
            if (copy.hero().heroid() == heroId && copy.formationtype() == team) return &copy;
    return nullptr;
}

// The schedule

static PB_LeagueMatchGroupEntry entryOf(const Person& person, int number) {
    PB_LeagueMatchGroupEntry entry;
    *entry.mutable_headportrait() = portraitOf(person);
    entry.set_entrynumber(number);
    entry.set_score(30 - 2 * number);
    entry.set_damagevalue(person.power * 40);
    entry.set_fighting(person.power);
    entry.set_matchtimes(3);
    return entry;
}

static PB_LeagueRoleFormation teamOf(const Person& person, PB_LeagueFormationType type) {
    PB_LeagueRoleFormation team;
    team.set_formationtype(type);
    team.set_formationfighting(person.power);
    fill(team.mutable_leagueheros(), heroViewsOf(person));
    return team;
}

static PB_LeagueParticipatorInfo infoOf(const Person& person) {
    PB_LeagueParticipatorInfo info;
    info.set_entrynumber(int(person.id - 2000));
    info.set_roleid(person.id);
    info.set_rolename(person.name);
    for (PB_LeagueFormationType type : kTeams)
        *info.add_formations() = teamOf(person, type);
    return info;
}

static void onLobby(Player& player, const CS24401&, SC24402& reply) {
    SC24402& panel = player.panel<SC24402>();
    const std::vector<Person> people = peopleOf(player);
    PB_LeagueSignUpPanel& signUp = *panel.mutable_leaguesignuppanel();
    signUp.clear_lasttop3();
    for (int i = 0; i < 3; i++) {
        *signUp.add_lasttop3()->mutable_headportrait() = portraitOf(people[i]);
        signUp.mutable_lasttop3(i)->set_armygroupid(3001 + i);
        signUp.mutable_lasttop3(i)->set_armygroupname(i == 0   ? "The Dry Feet"
                                                      : i == 1 ? "Crab Row United"
                                                               : "Soup and Rope");
    }
    panel.clear_leagueauditionmatchpanel();
    for (int i = 4; i < 8; i++) {
        PB_LeagueMatchLog& log = *panel.mutable_leagueauditionmatchpanel()->add_matchlogs();
        log.set_attacker(people[i].name);
        log.set_defender(people[i + 6].name);
        log.set_victorytimes(i % 3);
        log.set_losttimes(1);
        log.set_score(3 * (i % 3));
        log.set_logtime((engine::Clock::seconds() - i * 3600) * 1000LL);
    }
    panel.clear_leaguetop16matchpanel();
    panel.clear_leaguefinalsmatchpanel();
    for (int group = 0; group < 4; group++) {
        PB_LeagueMatchGroup& entries = *panel.mutable_leaguetop16matchpanel()->add_top4groups();
        for (int i = 0; i < 4; i++)
            *entries.add_matchgroupentries() = entryOf(people[group + 4 * i], group + 4 * i + 1);
        *panel.mutable_leaguefinalsmatchpanel()->mutable_finalsgroup()->add_matchgroupentries() =
            entryOf(people[group], group + 1);
    }
    reply = panel;
}

static bool isIn(Player& player) {
    return player.panel<SC24402>().has_leagueplayer() || player.refuse("You haven't signed up.");
}

// His own group: three others, of whom one is next.
static PB_LeagueParticipatorPanel scheduleOf(Player& player) {
    const std::vector<Person> people = peopleOf(player);
    const SC24404& kept = player.panel<SC24404>();
    PB_LeagueParticipatorPanel panel = kept.participatorpanel();
    panel.set_entrynumber(24);
    panel.set_startmatchtime((engine::Clock::seconds() + 600) * 1000LL);
    panel.set_startmatchcountdown(600000);
    panel.set_embattleable(true);
    panel.set_leaguerank(12);
    *panel.mutable_matchgroup()->add_matchgroupentries() = entryOf(asPerson(player), 24);
    for (int i : {12, 14, 16})
        *panel.mutable_matchgroup()->add_matchgroupentries() = entryOf(people[i], i);
    *panel.mutable_opponent()->mutable_participatorinfo() = infoOf(people[14]);
    panel.mutable_opponent()->set_battletimes(kept.participatorpanel().matchscores_size());
    return panel;
}

static void onSchedule(Player& player, const CS24403&, SC24404& reply) {
    if (isIn(player)) *reply.mutable_participatorpanel() = scheduleOf(player);
}

static void onSignUp(Player& player, const CS24405&, SC24406& reply) {
    *reply.mutable_leagueplayer() = copiesOf(player);
    player.panel<SC24402>().mutable_leaguesignuppanel()->set_acceptable(false);
    *reply.mutable_participatorpanel() = scheduleOf(player);
}

static void onLastChampions(Player& player, const CS24411&, SC24412& reply) {
    const std::vector<Person> people = peopleOf(player);
    for (int i = 0; i < 4; i++)
        *reply.add_lasttop4() = portraitOf(people[i]);
    reply.set_lastleaguecircle(player.panel<SC24402>().leaguecircle() - 1);
}

static void onInfo(Player& player, const CS24417& request, SC24418& reply) {
    const std::vector<Person> people = peopleOf(player);
    if (const Person* person = findPerson(people, request.roleid()))
        *reply.mutable_participatorinfo() = infoOf(*person);
    else
        player.refuse("Nobody goes by that name.");
}

static void onDetail(Player& player, const CS24431& request, SC24432& reply) {
    const std::vector<Person> people = peopleOf(player);
    const Person* person = findPerson(people, request.roleid());
    if (!person) {
        player.refuse("Nobody goes by that name.");
        return;
    }
    PB_LeagueMatchDetail& detail = *reply.mutable_matchdetail();
    detail.set_armygroupid(3001);
    detail.set_armygroupname("The Dry Feet");
    detail.set_score(person->star * 5);
    detail.set_damagevalue(person->power * 40);
    for (int i = 0; i < 4; i++) {
        if (people[i].id == person->id) continue;
        PB_LeagueMatchScore& score = *detail.add_matchscores();
        score.set_opponentroleid(people[i].id);
        score.set_opponentname(people[i].name);
        score.set_victorytimes(people[i].level < person->level ? 2 : 1);
        score.set_losttimes(people[i].level < person->level ? 0 : 2);
    }
}

// Bets

static SC24408& betsOf(Player& player) {
    SC24408& bets = player.panel<SC24408>();
    PB_LeagueGuessingPanel& panel = *bets.mutable_guessingpanel();
    if (panel.top16guessingodds().empty())
        for (const Person& person : peopleOf(player)) {
            if (panel.top16guessingodds_size() == 16) break;
            PB_LeagueGuessingOdds& odds = *panel.add_top16guessingodds();
            odds.set_guessingroleid(person.id);
            odds.set_guessingrolename(person.name);
            odds.set_odds(1.2f + 0.3f * panel.top16guessingodds_size());
        }
    return bets;
}

static void onBets(Player& player, const CS24407&, SC24408& reply) {
    reply = betsOf(player);
}

static void onBet(Player& player, const CS24409& request, SC24410& reply) {
    PB_LeagueGuessingPanel& panel = *betsOf(player).mutable_guessingpanel();
    if (!panel.guessable() || !findPerson(peopleOf(player), request.guessingroleid())) {
        player.refuse("The bets are closed.");
        return;
    }
    const int price =
        request.guessingmodel() == league_adv_guessing ? panel.advguessinggold() : panel.commonguessinggold();
    if (!player.pay(PB_RoleProperty::gold, price, reply.mutable_changedproperties())) return;
    panel.set_guessable(false);
    panel.set_guessingroleid(request.guessingroleid());
    panel.set_guessingmodel(request.guessingmodel());
    *reply.mutable_guessingpanel() = panel;
}

// A match

static void onMatch(Player& player, const CS24413&, SC24414& reply) {
    if (isIn(player)) fill(reply.mutable_opponentarenaheroes(), fightersOf(peopleOf(player)[14]));
}

static void onMatchEnd(Player& player, const CS24415& request, SC24416& reply) {
    if (!isIn(player)) return;
    const Person rival = peopleOf(player)[14];
    PB_LeagueParticipatorPanel& kept = *player.panel<SC24404>().mutable_participatorpanel();
    PB_LeagueMatchScore* score =
        kept.matchscores().empty() ? kept.add_matchscores() : kept.mutable_matchscores(0);
    score->set_opponentroleid(rival.id);
    score->set_opponentname(rival.name);
    score->set_victorytimes(score->victorytimes() + request.isvictory());
    score->set_losttimes(score->losttimes() + !request.isvictory());
    reply.set_isvictory(request.isvictory());
    player.grant({makeReward(PB_Reward::hero_coin, request.isvictory() ? 50 : 20)}, reply);
    *reply.mutable_participatorpanel() = scheduleOf(player);
}

// Line-ups

static int sizeOf(Player& player, PB_LeagueFormationType team) {
    int size = 1;  // the lead is in each
    for (const PB_LeagueHero& copy : copiesOf(player).herobag())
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
    if (!isIn(player)) return;
    PB_LeagueFormationOperateResult& result = *reply.mutable_opresult();
    reply.set_optype(request.optype());
    result.set_formationtype(team);
    if (team == league_formation_none) {
        player.refuse("That isn't possible.");
    } else if (request.optype() == PB_FormationOperation::one_key_dispatch) {
        for (PB_LeagueHero& copy : *copiesOf(player).mutable_herobag()) {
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
        for (PB_LeagueHero& other : *copiesOf(player).mutable_herobag())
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
        isIn(player) ? findCopy(player, request.heroid(), request.formationtype()) : nullptr;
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
        isIn(player) ? findCopy(player, request.heroid(), request.formationtype()) : nullptr;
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
        isIn(player) ? findCopy(player, player.record.mainhero(), request.formationtype()) : nullptr;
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
    handledBy(onLobby),  handledBy(onSchedule), handledBy(onSignUp),    handledBy(onBets),
    handledBy(onBet),    handledBy(onMatch),    handledBy(onMatchEnd),  handledBy(onLastChampions),
    handledBy(onInfo),   handledBy(onLineUp),   handledBy(onEquipment), handledBy(onSpar),
    handledBy(onSkills), handledBy(onExchange), handledBy(onDetail),
};
