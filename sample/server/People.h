#pragma once

#include "records/Arena.pb.h"
#include "records/Rankings.pb.h"
#include "sample/server/Heroes.h"

// The other players of the server, from people.txt, and the player as they see him.
struct Person {
    long long id = 0;
    PB_RoleTye lead = type1;
    int level = 1;
    int star = 1;
    int vip = 0;
    std::string name;
    int power = 0;                                 // of his heroes together, as they fight
    int allPower = 0;                              // the player's, with those who don't
    std::vector<int> heroes;                       // templates, his lead first
    std::vector<PB_ArenaFormationHeroView> views;  // of the player's own heroes, who differ from each other
};

std::vector<Person> peopleOf(const Player& player);  // from the top of the ladder, without the player
const Person* findPerson(const std::vector<Person>& people, long long id);  // null for a stranger
Person asPerson(const Player& player);

PB_SimpleCachedRoleInfo viewOf(const Person& person);
PB_ArenaFormationHeroView viewOf(const PB_Hero& hero, bool isLead, PB_RoleTye lead);
PB_RoleHeadPortrait portraitOf(const Person& person);
PB_RankView rankViewOf(const Person& person, int value, int rank);  // a row of a leaderboard
int riseOf(Player& player, int board, int rank);  // since he last looked at it; downwards it is negative
PB_ArenaListElement arenaEntryOf(const Person& person, int rank);
std::vector<PB_ArenaFormationHeroView> heroViewsOf(const Person& person);
// What each of his heroes wears: a weapon and a coat as good as he is, and two spars.
std::vector<PB_Equipment> equipmentOf(const Person& person);
std::vector<PB_Spar> sparsOf(const Person& person);
// His heroes as they fight.
PB_ArenaHero fighterOf(int templateId, int level, int star, bool isLead);
std::vector<PB_ArenaHero> fightersOf(const Person& person);
PB_ArenaHero asFighter(const PB_Hero& hero, bool isLead);
void weaken(google::protobuf::RepeatedPtrField<PB_ArenaHero>* fighters, double share);

template <class List, class Entry>
void fill(List* list, const std::vector<Entry>& entries) {
    list->Clear();
    for (const Entry& entry : entries)
        *list->Add() = entry;
}
