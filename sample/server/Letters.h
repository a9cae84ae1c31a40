#pragma once

#include <string>
#include <vector>

#include "sample/server/Player.h"

// A letter on top of the player's others: the game lists them as they come.
void sendLetter(Player& player, const std::string& sender, const std::string& title, const std::string& text,
                const std::vector<PB_Reward>& rewards);
