#pragma once

#include <cstdint>

// The draws for heroes, by their numbers, as the lottery and its result ask for them.
enum DrawType { kGoldDraw = 1, kDiamondDraw = 2, kActivityDraw = 3 };

// A single one; those of an activity never are.
bool isDrawFree(int type);
// `isFive`: five series of an activity, one after the other. 0 for a draw that isn't on offer.
int64_t priceOfDraw(int type, bool isSeries, bool isFive = false);
// False when the player has less, which he has been told.
bool canPayDraw(int type, int64_t price);
void askForDraw(int type, bool isSeries);
