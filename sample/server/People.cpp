/*
 * Builds Person values, either from the lines of people.txt or from a player's own record, and
 * turns them into what replies show and battles use. A person from the file has little more than
 * id, lead, level and star: his heroes, gear, power and time of logout are worked out from these,
 * so they come out the same at each reading. Gear flows from equipmentOf and sparsOf into
 * fightersOf, which readPeople needs for his power. The player's own Person instead brings ready
 * views of his heroes, and heroViewsOf prefers those.
 */
#include "sample/server/People.h"

#include <algorithm>
#include <sstream>

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "records/Arena.pb.h"
#include "records/Rankings.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// Whole steps of eight levels: 7 gives 0, 20 gives 2.
static int promotionOf(int level) {
    return level / 8;
}

// The row for awakeLevel 0 is taken, which agrees with the awake level 0 that the views below
// report.
static int leadTemplate(PB_RoleTye lead) {
    return tableRow("role", {{"roleType", lead}, {"awakeLevel", 0}}).number("heroId");
}

// As many friends stand beside somebody as his level has room for.
static int friendsOf(int level) {
    return level < 8 ? 2 : level < 12 ? 3 : 4;
}

// A line holds id, lead, level, star and then the name, which may contain spaces. Lines whose
// numbers can't be read, or whose lead is no valid role type, are skipped. A file that can't be
// read counts as empty.
static std::vector<Person> readPeople(const std::string& folder) {
    std::vector<Person> people;
    std::istringstream lines(engine::Files::get().read(folder + "people.txt").value_or(""));
    const std::vector<int> crew = {1080, 1010, 1030, 1070, 1020, 1050, 1060, 1040};
    for (std::string line; std::getline(lines, line);) {
        Person person;
        int lead = 0;
        std::istringstream fields(line);
        if (!(fields >> person.id >> lead >> person.level >> person.star) || !PB_RoleTye_IsValid(lead))
            continue;
        std::getline(fields >> std::ws, person.name);
        person.lead = PB_RoleTye(lead);
        person.vip = int(person.id % 5);
        person.heroes = {leadTemplate(person.lead)};
        // Steps of two through eight entries give up to four different friends; a fifth would be
        // the first again. Id 5 at level 12 takes places 5, 7, 1 and 3: 1050, 1040, 1010 and 1070.
        for (int i = 0; i < friendsOf(person.level); i++)
            person.heroes.push_back(crew[(person.id + 2 * i) % crew.size()]);
        // This has to come after level, star and heroes are set, because fightersOf grows the
        // fighters and their gear from them.
        for (const PB_ArenaHero& fighter : fightersOf(person))
            person.power += int(valueOf(fighter.heroproperties(), PB_HeroProperty::fighting));
        people.push_back(person);
    }
    if (people.empty()) engine::log("Nobody stands in people.txt");
    return people;
}

// The file is read at the first call, from that player's folder; later calls get the same people
// whatever their folder is. Each caller receives a copy that he may reorder or extend.
std::vector<Person> peopleOf(const Player& player) {
    static const std::vector<Person> people = readPeople(player.folder);
    return people;
}

// The pointer leads into the given vector, so that must outlive it and not grow meanwhile. The
// result of peopleOf has to be kept in a variable first.
const Person* findPerson(const std::vector<Person>& people, long long id) {
    for (const Person& person : people)
        if (person.id == id) return &person;
    return nullptr;
}

PB_ArenaFormationHeroView viewOf(const PB_Hero& hero, bool isLead, PB_RoleTye lead) {
    auto state = [&hero](HeroProperty type) { return int(valueOf(hero.heroproperties(), type)); };
    PB_ArenaFormationHeroView view;
    view.set_herotemplateid(hero.herotemplateid());
    view.set_herolevel(state(PB_HeroProperty::level));
    view.set_herostarlevel(state(PB_HeroProperty::starLevel));
    view.set_heroadvlevel(state(PB_HeroProperty::advLevel));
    view.set_heroawakelevel(state(PB_HeroProperty::awakeLevel));
    view.set_mainhero(isLead);
    view.set_roletype(lead);
    return view;
}

// Power comes from the role's own property, while allPower adds up the whole bag. Star is that of
// the main hero, and stays 1 if the bag doesn't hold him.
Person asPerson(const Player& player) {
    Person person;
    person.id = player.record.playerid();
    person.lead = player.record.roletype();
    person.level = int(player.amountOf(PB_RoleProperty::level));
    person.name = player.record.name();
    person.vip = int(player.amountOf(PB_RoleProperty::vip_level));
    person.power = int(player.amountOf(PB_RoleProperty::fighting));
    for (const PB_HeroFormation& formation : player.record.formations()) {
        if (formation.formationtype() != PB_HeroFormationType::main) continue;
        // Heroes and views are added in pairs, in the order of the cells. A cell whose id matches
        // no hero in the bag adds nothing.
        for (const PB_HeroFormationCell& cell : formation.cells())
            for (const PB_Hero& hero : player.record.herobag()) {
                if (hero.heroid() != cell.heroid()) continue;
                person.heroes.push_back(hero.herotemplateid());
                person.views.push_back(viewOf(hero, hero.heroid() == player.record.mainhero(), person.lead));
            }
    }
    for (const PB_Hero& hero : player.record.herobag())
        person.allPower += int(valueOf(hero.heroproperties(), PB_HeroProperty::fighting));
    for (const PB_Hero& hero : player.record.herobag())
        if (hero.heroid() == player.record.mainhero())
            person.star = int(valueOf(hero.heroproperties(), PB_HeroProperty::starLevel));
    return person;
}

PB_SimpleCachedRoleInfo viewOf(const Person& person) {
    const long long now = engine::Clock::seconds() * 1000LL;
    // Ids divisible by four are offline, since as many hours as the id's remainder by 50. Id 8
    // left eight hours ago, 28800000 milliseconds; the others get the present moment for both
    // times.
    const bool isOnline = person.id % 4 != 0;
    PB_SimpleCachedRoleInfo view;
    view.set_roletype(person.lead);
    view.set_roleid(person.id);
    view.set_rolename(person.name);
    view.set_rolelevel(person.level);
    view.set_online(isOnline);
    view.set_onlinetime(now - (isOnline ? 0 : person.id % 50 * 3600000LL));
    view.set_offlinetime(view.onlinetime());
    view.set_fighting(person.power);
    view.set_starlevel(person.star);
    view.set_awakelevel(0);
    view.set_viplevel(person.vip);
    return view;
}

PB_RoleHeadPortrait portraitOf(const Person& person) {
    PB_RoleHeadPortrait portrait;
    portrait.set_roleid(person.id);
    portrait.set_rolename(person.name);
    portrait.set_roletype(person.lead);
    portrait.set_awakelevel(0);
    return portrait;
}

std::vector<PB_ArenaFormationHeroView> heroViewsOf(const Person& person) {
    // The player's heroes each have a level and star of their own, which growing them from the
    // person's level and star would lose.
    if (!person.views.empty()) return person.views;
    std::vector<PB_ArenaFormationHeroView> views;
    for (int templateId : person.heroes)
        views.push_back(viewOf(grownHero(templateId, person.level, person.star, promotionOf(person.level)),
                               templateId == person.heroes.front(), person.lead));
    return views;
}

PB_RankView rankViewOf(const Person& person, int value, int rank) {
    PB_RankView view;
    view.set_id(person.id);
    view.set_name(person.name);
    view.set_value(value);
    view.set_roletype(person.lead);
    view.set_awakelevel(0);
    view.set_rolelevel(person.level);
    view.set_rank(rank);
    return view;
}

// The new rank is stored at once, so asking again with the same rank gives 0. From 7 to 4 is a
// rise of 3, from 4 to 7 it is -3; a board that he hasn't looked at yet has 0 stored and gives 0.
int riseOf(Player& player, int board, int rank) {
    const int before = std::exchange(player.ranks[board], rank);
    return before > 0 ? before - rank : 0;
}

PB_ArenaListElement arenaEntryOf(const Person& person, int rank) {
    PB_ArenaListElement entry;
    entry.set_arenagroup(group_silver);
    entry.set_identification(person.id);
    entry.set_rank(rank);
    entry.set_name(person.name);
    entry.set_fighting(person.power);
    fill(entry.mutable_heros(), heroViewsOf(person));
    return entry;
}

std::vector<PB_Equipment> equipmentOf(const Person& person) {
    std::vector<PB_Equipment> pieces;
    for (int piece : {1, 2}) {
        PB_Equipment& made = pieces.emplace_back();
        // Star 3 makes 1301 and 1302. Stars outside 1 to 5 take the nearest end.
        made.set_equiptemplateid(1000 + 100 * std::clamp(person.star, 1, 5) + piece);
        made.set_level(person.level);
        // Levels up to 20 give 0, 35 gives 24 / 10 = 2, and from 61 on it stays at 5.
        made.set_forgelevel(std::clamp((person.level - 11) / 10, 0, 5));  // what that level takes
        updateEquipment(made);
    }
    return pieces;
}

std::vector<PB_Spar> sparsOf(const Person& person) {
    std::vector<PB_Spar> spars;
    for (int kind : {1, 2}) {
        PB_Spar& made = spars.emplace_back();
        // Star 1 counts as 2 here, so the lowest templates are 102 and 202. The level is a fifth
        // of his own, within 1 to 10: 23 gives 4.
        made.set_spartemplateid(100 * kind + std::clamp(person.star, 2, 5));
        made.set_level(std::clamp(person.level / 5, 1, 10));
        updateSpar(made);
    }
    return spars;
}

PB_ArenaHero asFighter(const PB_Hero& hero, bool isLead) {
    PB_ArenaHero fighter;
    fighter.set_herotemplateid(hero.herotemplateid());
    *fighter.mutable_heroproperties() = hero.heroproperties();
    // Battles take them by their places: the active one, the second to the fourth. The normal attack they
    // know themselves, but for its level.
    const int normalAttack = tableRow("hero", hero.herotemplateid()).number("skillId1");
    // Two passes over the skills: the first takes all but the normal attack and keeps their order,
    // the second puts that one last. Skills A, B, C with A as the normal attack become B, C, A.
    for (bool isNormal : {false, true})
        for (const PB_HeroSkill& skill : hero.skills())
            if ((skill.skilltemplateid() == normalAttack) == isNormal) *fighter.add_skills() = skill;
    fighter.set_mainhero(isLead);
    return fighter;
}

// No gear is passed on here, unlike in fightersOf.
PB_ArenaHero fighterOf(int templateId, int level, int star, bool isLead) {
    return asFighter(grownHero(templateId, level, star, promotionOf(level)), isLead);
}

// The share applies to the present values, so calls add up: 0.5 twice leaves a quarter. Other
// properties stay as they are.
void weaken(google::protobuf::RepeatedPtrField<PB_ArenaHero>* fighters, double share) {
    for (PB_ArenaHero& fighter : *fighters)
        for (auto property : {PB_HeroProperty::maxHp, PB_HeroProperty::attack, PB_HeroProperty::magicAttack})
            setValue(fighter.mutable_heroproperties(), property,
                     share * valueOf(fighter.heroproperties(), property));
}

std::vector<PB_ArenaHero> fightersOf(const Person& person) {
    // The gear depends on the person and not on the hero, so it is gathered once and handed to
    // each of them.
    std::vector<HeroProperties> worn;
    for (const PB_Equipment& piece : equipmentOf(person))
        worn.push_back(piece.equipproperties());
    for (const PB_Spar& spar : sparsOf(person))
        worn.push_back(spar.sparproperties());
    std::vector<PB_ArenaHero> fighters;
    for (int templateId : person.heroes)
        fighters.push_back(
            asFighter(grownHero(templateId, person.level, person.star, promotionOf(person.level), worn),
                      templateId == person.heroes.front()));
    return fighters;
}
