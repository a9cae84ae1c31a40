#pragma once

#include <cstdint>

#include "ui/Form.h"

struct H_PlayerData;

// What the windows of the hero league show and ask for in the same way.

// A place in a table of players: the face, and in or beside it "Label_player_name". Null leaves it empty.
void showLeaguePlayer(const Form& form, engine::Widget* place, const H_PlayerData* player);

// Asks for the three line-ups of a participant; the reply shows them.
void askForLeagueTeams(int64_t playerId);
