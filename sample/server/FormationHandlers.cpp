#include <algorithm>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The first place is always there, the others are functions that open one by one.
static int placesOf(const Player& player) {
    int nextStage = 0;  // -1 behind the last one
    for (const auto& progress : player.record.journeyhistory().progress())
        if (progress.journeytype() == PB_JourneyType::common) nextStage = progress.data().nextjourneyid();
    int places = 1;
    for (int function = 2; function <= 5; function++) {
        const TableRow& row = tableRow("function_open", function);
        const bool isPassed = nextStage == -1 || row.number("journeyId") < nextStage;
        if (isPassed && player.amountOf(PB_RoleProperty::level) >= row.number("level")) places++;
    }
    return places;
}

static double powerOf(const PB_Hero& hero) {
    return valueOf(hero.heroproperties(), PB_HeroProperty::fighting);
}

static void enter(Player& player, PB_HeroFormation& team, const PB_Hero& hero,
                  PB_FormationOperateResult& result) {
    team.add_cells()->set_heroid(hero.heroid());
    result.add_dispatchedheroid(hero.heroid());
    Player::Properties changed;
    if (team.formationtype() != PB_HeroFormationType::main) return;
    player.change(PB_RoleProperty::fighting, (long long)powerOf(hero), &changed);
    *result.mutable_changedproperties() = changed[0];
}

static void leave(Player& player, PB_HeroFormation& team, const PB_Hero& hero,
                  PB_FormationOperateResult& result) {
    removeFrom(team.mutable_cells(), &PB_HeroFormationCell::heroid, hero.heroid());
    result.add_recalledheroid(hero.heroid());
    Player::Properties changed;
    if (team.formationtype() != PB_HeroFormationType::main) return;
    player.change(PB_RoleProperty::fighting, -(long long)powerOf(hero), &changed);
    *result.mutable_changedproperties() = changed[0];
}

// The strongest take the places. Who stands there already stays.
static void fillPlaces(Player& player, PB_HeroFormation& team, PB_FormationOperateResult& result) {
    std::vector<const PB_Hero*> heroes;
    for (const PB_Hero& hero : player.record.herobag())
        heroes.push_back(&hero);
    const long long lead = player.record.mainhero();
    std::stable_sort(heroes.begin(), heroes.end(), [lead](const PB_Hero* a, const PB_Hero* b) {
        if ((a->heroid() == lead) != (b->heroid() == lead)) return a->heroid() == lead;
        return powerOf(*a) > powerOf(*b);
    });
    heroes.resize(std::min(heroes.size(), size_t(placesOf(player))));
    auto isChosen = [&](long long id) {
        return std::any_of(heroes.begin(), heroes.end(),
                           [id](const PB_Hero* hero) { return hero->heroid() == id; });
    };
    for (int i = team.cells_size() - 1; i >= 0; i--)
        if (!isChosen(team.cells(i).heroid()))
            leave(player, team, *findHero(player, team.cells(i).heroid()), result);
    for (const PB_Hero* hero : heroes)
        if (!findIn(team.mutable_cells(), &PB_HeroFormationCell::heroid, hero->heroid()))
            enter(player, team, *hero, result);
}

static void onChange(Player& player, const CS21301& request, SC21302& reply) {
    PB_HeroFormation& team = formationOf(player, request.formationtype());
    PB_Hero* hero = findHero(player, request.heroid());
    PB_FormationOperateResult& result = *reply.mutable_result();
    const bool isIn =
        findIn(team.mutable_cells(), &PB_HeroFormationCell::heroid, request.heroid()) != nullptr;
    result.set_formationtype(request.formationtype());
    reply.set_optype(SC21302::PB_FormationOperateType(request.optype()));
    if (request.optype() == CS21301::one_key_dispatch)
        fillPlaces(player, team, result);
    else if (hero && request.optype() == CS21301::dispatch && !isIn && team.cells_size() < placesOf(player))
        enter(player, team, *hero, result);
    else if (hero && request.optype() == CS21301::recall && isIn && team.cells_size() > 1)
        leave(player, team, *hero, result);
    else
        player.refuse("That isn't possible.");
}

// Looking at somebody: his heroes with all that they have

static PB_CachedHero seen(const PB_ArenaHero& fighter, long long id) {
    PB_CachedHero hero;
    hero.set_heroid(id);
    hero.set_herotemplateid(fighter.herotemplateid());
    *hero.mutable_heroproperties() = fighter.heroproperties();
    for (const PB_HeroSkill& known : fighter.skills()) {
        PB_CachedSkill* skill = hero.add_skills();
        skill->set_skilltemplateid(known.skilltemplateid());
        skill->set_level(known.level());
    }
    return hero;
}

static void onLookOver(Player& player, const CS21417& request, SC21418& reply) {
    const std::vector<Person> people = peopleOf(player);
    const Person self = asPerson(player);
    const Person* person = request.roleid() == self.id ? &self : findPerson(people, request.roleid());
    if (!person) {
        player.refuse("Nobody knows him.");
        return;
    }
    PB_CachedRole& role = *reply.mutable_cachedrole();
    *role.mutable_simpleroleinfo() = viewOf(*person);
    PB_CachedHeroFormation& team = *role.mutable_detailroleinfo()->add_formation();
    team.set_formationtype(request.formationtype());
    team.set_fighting(person->power);
    long long id = person->id * 100;
    for (const PB_ArenaHero& fighter : fightersOf(*person)) {
        PB_CachedHero& hero = *team.add_cells()->mutable_hero();
        hero = seen(fighter, ++id);
        // A weapon and a coat as good as he is.
        for (int piece : {1, 2}) {
            PB_Equipment made;
            made.set_equiptemplateid(1000 + 100 * std::clamp(person->star, 1, 5) + piece);
            made.set_level(person->level);
            made.set_forgelevel(std::clamp((person->level - 11) / 10, 0, 5));  // what that level takes
            updateEquipment(made);
            PB_CachedEquipment& equipment = *hero.add_equipments();
            equipment.set_equipid(10 * id + piece);
            equipment.set_equiptemplateid(made.equiptemplateid());
            equipment.set_level(made.level());
            equipment.set_forgelevel(made.forgelevel());
            *equipment.mutable_equipproperties() = made.equipproperties();
        }
        // And a keel and a mast of the same kind.
        for (int kind : {1, 2}) {
            PB_Spar made;
            made.set_spartemplateid(100 * kind + std::clamp(person->star, 2, 5));
            made.set_level(std::clamp(person->level / 5, 1, 10));
            updateSpar(made);
            PB_CachedSpar& spar = *hero.add_spars();
            spar.set_sparid(10 * id + kind);
            spar.set_spartemplateid(made.spartemplateid());
            spar.set_level(made.level());
            spar.set_herosparposition(kind);
            *spar.mutable_sparproperties() = made.sparproperties();
        }
    }
}

extern const HandlerTable kFormationHandlers = {handledBy(onChange), handledBy(onLookOver)};
