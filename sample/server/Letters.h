#pragma once

#include "PBGameModel_1.pb.h"
#include "sample/server/Player.h"

// An empty letter on top of the player's others: the game lists them as they come.
PB_Mail& newLetter(Player& player);
