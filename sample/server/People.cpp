#include "sample/server/People.h"

#include <algorithm>
#include <ctime>
#include <sstream>

#include "engine/Files.h"
#include "engine/Log.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

static int leadTemplate(PB_RoleTye lead) {
    return tableRow("role", {{"roleType", lead}, {"awakeLevel", 0}}).number("heroId");
}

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
        person.heroes = {leadTemplate(person.lead)};
        for (int i = 0; i < 4; i++)
            person.heroes.push_back(crew[(person.id + 2 * i) % crew.size()]);
        person.power = person.level * (150 + 40 * person.star);
        people.push_back(person);
    }
    if (people.empty()) engine::log("Nobody stands in people.txt");
    return people;
}

std::vector<Person> peopleOf(const Player& player) {
    static const std::vector<Person> people = readPeople(player.folder);
    return people;
}

const Person* findPerson(const std::vector<Person>& people, long long id) {
    for (const Person& person : people)
        if (person.id == id) return &person;
    return nullptr;
}

Person asPerson(const Player& player) {
    Person person;
    person.id = player.record.playerid();
    person.lead = player.record.roletype();
    person.level = int(player.amountOf(PB_RoleProperty::level));
    person.name = player.record.name();
    person.power = int(player.amountOf(PB_RoleProperty::fighting));
    for (const PB_HeroFormation& formation : player.record.formations()) {
        if (formation.formationtype() != PB_HeroFormationType::main) continue;
        for (const PB_HeroFormationCell& cell : formation.cells())
            for (const PB_Hero& hero : player.record.herobag())
                if (hero.heroid() == cell.heroid()) person.heroes.push_back(hero.herotemplateid());
    }
    for (const PB_Hero& hero : player.record.herobag())
        if (hero.heroid() == player.record.mainhero())
            person.star = int(valueOf(hero.heroproperties(), PB_HeroProperty::starLevel));
    return person;
}

PB_SimpleCachedRoleInfo viewOf(const Person& person) {
    const long long now = std::time(nullptr) * 1000LL;
    const bool isOnline = person.id % 3 != 0;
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
    view.set_viplevel(int(person.id % 5));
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
    std::vector<PB_ArenaFormationHeroView> views;
    for (int templateId : person.heroes) {
        views.emplace_back();
        views.back().set_herotemplateid(templateId);
        views.back().set_herolevel(person.level);
        views.back().set_herostarlevel(person.star);
        views.back().set_heroadvlevel(person.level / 8);
        views.back().set_heroawakelevel(0);
        views.back().set_mainhero(templateId == person.heroes.front());
        views.back().set_roletype(person.lead);
    }
    return views;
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

PB_ArenaHero fighterOf(int templateId, int level, int star, bool isLead) {
    PB_ArenaHero fighter;
    const PB_Hero hero = grownHero(templateId, level, star);
    fighter.set_herotemplateid(templateId);
    *fighter.mutable_heroproperties() = hero.heroproperties();
    *fighter.mutable_skills() = hero.skills();
    fighter.set_mainhero(isLead);
    return fighter;
}

std::vector<PB_ArenaHero> fightersOf(const Person& person) {
    std::vector<PB_ArenaHero> fighters;
    for (int templateId : person.heroes)
        fighters.push_back(
            fighterOf(templateId, person.level, person.star, templateId == person.heroes.front()));
    return fighters;
}
