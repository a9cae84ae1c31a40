#pragma once

#include <string>

#include "records/HeroLeague.pb.h"
#include "sample/server/People.h"

// The hero league: what its matches and the player's line-ups for it know of each other.

// His copies of his heroes, which he gets when he signs up.
PB_LeaguePlayer& leagueCopiesOf(Player& player);
// What has happened to his equipment and his spars in the story meanwhile.
void tidyLeagueCopies(Player& player);
bool isInLeague(Player& player);            // or refuses
bool canChangeLeagueTeams(Player& player);  // likewise: not while a match is on

constexpr PB_LeagueFormationType kLeagueTeams[] = {league_formation_main, league_formation_second,
                                                   league_formation_third};

bool hasBet(Player& player);
// Pays who has bet on the champion. The next cycle has bets of its own.
void endBets(Player& player, long long championId);

constexpr char kLeagueOffice[] = "The League Office";  // writes the letters

// "finals": puts the league there, whatever it was doing. False for a word that it doesn't know.
bool commandLeague(Player& player, const std::string& stage);
