#pragma once

#include "messages/HeroLeague.pb.h"
#include "sample/server/League.h"

// Who plays whom in the hero league, and how it ends: groups of four, in which everybody meets everybody.

constexpr int kFights = 3, kMatches = 3, kPointsForMatch = 3;
constexpr int kGroups = 4;

struct Group {
    std::vector<Person> members;
    int rounds = kMatches;  // that have been played
};

// The panels in which the server keeps the league's stage, and the player's own matches.
SC24402& lobbyOf(Player& player);
PB_LeagueParticipatorPanel& matchesOf(Player& player);

// The strongest sixteen in four groups. A player who has come so far takes the last place.
Group groupOfSixteen(Player& player, int which, bool hasPlayer);
// Who has won his group of the sixteen; in the finals that of the player is his.
Group finalsOf(Player& player, int cycle, bool hasPlayer);

const Person& rivalIn(const Group& group, size_t place, int round);
// How one of them has fought against the other. The player's own matches are known.
PB_LeagueMatchScore scoreAgainst(Player& player, const Person& person, const Person& rival, int cycle);
std::vector<PB_LeagueMatchScore> scoresOf(Player& player, const Group& group, size_t place, int cycle);
PB_LeagueMatchGroupEntry entryOf(Player& player, const Group& group, size_t place, int cycle);
PB_LeagueMatchGroup tableOf(Player& player, const Group& group, int cycle);
std::vector<Person> standingsOf(Player& player, const Group& group, int cycle);  // the best first
