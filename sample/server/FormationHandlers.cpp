/*
 * Changes a player's line-ups and shows him the line-up of whoever he looks at. A change edits the
 * stored formation in place and notes each hero who comes or goes in the reply; the heroes and
 * then the power are refreshed after it. Looking copies heroes, skills and gear into the reply,
 * from the player's own record or, for somebody else, from what is put together for that person.
 * Game reaches both handlers through the table at the end.
 */
#include <algorithm>

#include "messages/Formations.pb.h"
#include "messages/Journey.pb.h"
#include "records/Arena.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/LineUps.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

static double powerOf(const PB_Hero& hero) {
    return valueOf(hero.heroproperties(), PB_HeroProperty::fighting);
}

static void enter(PB_HeroFormation& team, long long heroId, PB_FormationOperateResult& result) {
    team.add_cells()->set_heroid(heroId);
    result.add_dispatchedheroid(heroId);
}

static void leave(PB_HeroFormation& team, long long heroId, PB_FormationOperateResult& result) {
    // The id comes by value, since fillPlaces reads it from the very cell that goes away here.
    removeFrom(team.mutable_cells(), &PB_HeroFormationCell::heroid, heroId);
    result.add_recalledheroid(heroId);
}

// The strongest take the places. Who stands there already stays.
static void fillPlaces(Player& player, PB_HeroFormation& team, PB_FormationOperateResult& result) {
    std::vector<const PB_Hero*> heroes;
    for (const PB_Hero& hero : player.record.herobag())
        heroes.push_back(&hero);
    const long long lead = player.record.mainhero();
    // The lead comes first however weak he is; the others follow by falling power, and equals keep
    // the order of the bag. With three places, a lead of 50 and others of 70, 90 and 60, those
    // chosen are 50, 90 and 70.
    std::stable_sort(heroes.begin(), heroes.end(), [lead](const PB_Hero* a, const PB_Hero* b) {
        if ((a->heroid() == lead) != (b->heroid() == lead)) return a->heroid() == lead;
        return powerOf(*a) > powerOf(*b);
    });
    // The smaller number, because growing the list would fill it with null pointers: two heroes
    // for five places stay two.
    heroes.resize(std::min(heroes.size(), size_t(placesOf(player))));
    auto isChosen = [&](long long id) {
        return std::any_of(heroes.begin(), heroes.end(),
                           [id](const PB_Hero* hero) { return hero->heroid() == id; });
    };
    // From the back, so that a cell taken out doesn't shift those still to be looked at. Leaving
    // comes before entering, which keeps the team from growing past its places on the way.
    for (int i = team.cells_size() - 1; i >= 0; i--)
        if (!isChosen(team.cells(i).heroid())) leave(team, team.cells(i).heroid(), result);
    for (const PB_Hero* hero : heroes)
        if (!findIn(team.mutable_cells(), &PB_HeroFormationCell::heroid, hero->heroid()))
            enter(team, hero->heroid(), result);
}

static void onChange(Player& player, const CS21301& request, SC21302& reply) {
    PB_HeroFormation& team = formationOf(player, request.formationtype());
    PB_Hero* hero = findHero(player, request.heroid());
    PB_FormationOperateResult& result = *reply.mutable_result();
    const bool isIn =
        findIn(team.mutable_cells(), &PB_HeroFormationCell::heroid, request.heroid()) != nullptr;
    result.set_formationtype(request.formationtype());
    reply.set_optype(SC21302::PB_FormationOperateType(request.optype()));
    // Filling all places needs no hero in the request. Sending one needs a free place, and the
    // last one standing can't be recalled, so a recall never empties a line-up.
    if (request.optype() == CS21301::one_key_dispatch)
        fillPlaces(player, team, result);
    else if (hero && request.optype() == CS21301::dispatch && !isIn && team.cells_size() < placesOf(player))
        enter(team, hero->heroid(), result);
    else if (hero && request.optype() == CS21301::recall && isIn && team.cells_size() > 1)
        leave(team, hero->heroid(), result);
    else
        player.refuse("That isn't possible.");

    // A line-up lends its heroes what the lead has awakened.
    for (PB_Hero& moved : *player.record.mutable_herobag()) {
        // Every hero is refreshed, not only the one who moved, but just those with changes get an
        // entry. This runs after a refusal too; Game::makeReply then sends the error in place of
        // this reply.
        HeroProperties told;
        refresh(player, moved, &told);
        if (!told.empty()) changesOf(result.mutable_heropropertynotify(), moved)->MergeFrom(told);
    }
    Player::Properties changed;
    refreshPower(player, &changed);
    if (!changed.empty()) *result.mutable_changedproperties() = changed[0];
}

// Looking at somebody: his heroes with all that they have

template <class Hero>
static PB_CachedHero seen(const Hero& original, long long id) {
    PB_CachedHero hero;
    hero.set_heroid(id);
    hero.set_herotemplateid(original.herotemplateid());
    *hero.mutable_heroproperties() = original.heroproperties();
    for (const PB_HeroSkill& known : original.skills()) {
        PB_CachedSkill* skill = hero.add_skills();
        skill->set_skilltemplateid(known.skilltemplateid());
        skill->set_level(known.level());
    }
    return hero;
}

static void show(PB_CachedHero& hero, const PB_Equipment& worn, long long id) {
    PB_CachedEquipment& piece = *hero.add_equipments();
    piece.set_equipid(id);
    piece.set_equiptemplateid(worn.equiptemplateid());
    piece.set_level(worn.level());
    piece.set_forgelevel(worn.forgelevel());
    piece.set_refinelevel(worn.refinelevel());
    *piece.mutable_equipproperties() = worn.equipproperties();
}

static void show(PB_CachedHero& hero, const PB_Spar& worn, long long id, int position) {
    PB_CachedSpar& spar = *hero.add_spars();
    spar.set_sparid(id);
    spar.set_spartemplateid(worn.spartemplateid());
    spar.set_level(worn.level());
    spar.set_herosparposition(position);
    *spar.mutable_sparproperties() = worn.sparproperties();
}

// A lead's row names skills with which he doesn't begin; somebody else's has practised these as well.
static void showAllSkills(PB_CachedHero& hero, int level) {
    for (const char* title : {"skillId2", "skillId3", "skillId4"}) {
        const int skillId = tableRow("hero", hero.herotemplateid()).number(title);
        // A skill that he has practised keeps its own level; `level` is for those added here.
        if (findIn(hero.mutable_skills(), &PB_CachedSkill::skilltemplateid, skillId)) continue;
        PB_CachedSkill* skill = hero.add_skills();
        skill->set_skilltemplateid(skillId);
        skill->set_level(level);
    }
}

static void showOwnTeam(Player& player, PB_CachedHeroFormation& team) {
    for (const PB_HeroFormationCell& cell : formationOf(player, PB_HeroFormationType::main).cells()) {
        const PB_Hero* original = findHero(player, cell.heroid());
        if (!original) continue;
        PB_CachedHero& hero = *team.add_cells()->mutable_hero();
        // This replaces the whole hero in the cell, so gear can only be added afterwards.
        hero = seen(*original, original->heroid());
        for (long long id : original->equipments())
            if (const PB_Equipment* piece = findEquipment(player, id)) show(hero, *piece, id);
        for (const PB_HeroSpar& place : original->spars())
            if (const PB_Spar* spar = findSpar(player, place.sparid()))
                show(hero, *spar, place.sparid(), place.herosparposition());
    }
}

static void onLookOver(Player& player, const CS21417& request, SC21418& reply) {
    const std::vector<Person> people = peopleOf(player);
    const Person self = asPerson(player);
    // `person` points into `people` or at `self`, so both must live until the reply is done. The
    // address also tells below whether the player looks at himself.
    const Person* person = request.roleid() == self.id ? &self : findPerson(people, request.roleid());
    if (!person) {
        player.refuse("Nobody goes by that name.");
        return;
    }
    PB_CachedRole& role = *reply.mutable_cachedrole();
    *role.mutable_simpleroleinfo() = viewOf(*person);
    PB_CachedHeroFormation& team = *role.mutable_detailroleinfo()->add_formation();
    team.set_formationtype(request.formationtype());
    team.set_fighting(person->power);
    if (person == &self) {
        showOwnTeam(player, team);
        return;
    }
    // Made-up ids that don't meet: person 7 has heroes 701, 702 and so on, and hero 701 has pieces
    // 7010, 7011 and so on. That holds for up to 99 heroes with ten pieces each.
    long long id = person->id * 100;
    for (const PB_ArenaHero& fighter : fightersOf(*person)) {
        PB_CachedHero& hero = *team.add_cells()->mutable_hero();
        hero = seen(fighter, ++id);
        showAllSkills(hero, person->level);
        for (const PB_Equipment& piece : equipmentOf(*person))
            show(hero, piece, 10 * id + hero.equipments_size());
        for (const PB_Spar& spar : sparsOf(*person))
            show(hero, spar, 10 * id + hero.spars_size(), hero.spars_size() + 1);
    }
}

// Without `extern` a constant would be visible in this source alone, and findHandler couldn't link
// to it.
extern const HandlerTable kFormationHandlers = {handledBy(onChange), handledBy(onLookOver)};
