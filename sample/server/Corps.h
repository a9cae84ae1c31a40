#pragma once

#include "sample/server/Player.h"

class PB_ArmyGroupBoard;
class PB_ArmyGroupTip;

// What the handlers of the corps share. All corps stand in 22802.txt; from joining on, the player's own board
// stands in panel 1 of the same reply.

// His board, or null and a refusal: he may have been sent away since he asked the last time.
PB_ArmyGroupBoard* corpsOf(Player& player);
// A line of the log: a row of army_group_log_event and its texts.
void noteInLog(Player& player, int event, const std::vector<std::string>& texts);
// What waits for him there: the red dots of the corps.
PB_ArmyGroupTip corpsTips(Player& player);
