#pragma once

#include <functional>
#include <string>

#include "sample/server/Heroes.h"

// The rules of line-ups, which are the same in the story and in the league.

// He has come as far as a function of the game wants, a row of function_open.
bool isOpenTo(const Player& player, int function);

// How many may stand in one: further places open one by one.
int placesOf(const Player& player);

// A hero's values, as refresh() in Heroes.h works them out, for a copy who isn't where the hero himself is.
void refresh(Player& player, PB_Hero& copy, bool isInLineUp, HeroProperties* told);

// What a hero puts on and takes off. Who else wears a piece keeps it.
using WearerOf = std::function<const PB_Hero*(long long id)>;

struct Change {
    bool isPossible = false;
    std::string obstacle = "That isn't possible.";  // what the player reads then
    std::vector<long long> takenOff;
    std::vector<long long> putOn;  // equipment
    PB_HeroSpar spar;              // the one that was put on
};
// `operation` is a PB_EquipmentOperation, `equipmentId` counts only for a single piece.
Change changeEquipment(Player& player, PB_Hero& hero, int operation, long long equipmentId,
                       const WearerOf& wearerOf);
// A PB_SparOperation.
Change changeSpars(Player& player, PB_Hero& hero, int operation, long long sparId, const WearerOf& wearerOf);
