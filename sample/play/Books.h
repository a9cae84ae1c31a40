#pragma once

#include <string>

class PB_Player;

// What the player sees of his possessions and what the server has written down of them: coins, items,
// equipment, spars and heroes. Names each difference in a line of its own; empty when both agree.
std::string compareBooks(const PB_Player& record);
