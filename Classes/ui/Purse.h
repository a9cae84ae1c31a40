#pragma once

#include <cstdint>
#include <string>

// Asked before a request that costs something. False: the player has less, which he has been told, and
// nothing may be sent.
bool canPayGold(int64_t cost);      // else a tip floats by
bool canPayDiamonds(int64_t cost);  // else a box leads him to the recharge

// Asks the server for what can be bought: its reply opens the window.
void askForRecharge();  // diamonds for money
void askForGold();      // gold for diamonds
// Opens the box that sells energy over this window, unless he has all that he can have.
void askForEnergy(const std::string& windowName);
