#pragma once

#include <cstdint>

class FighterObject;

// The lead whom the player steers: his own main hero, or the one of the scripted battle before the first
// login.
bool isLeadId(int64_t heroId);
bool isDemoLeadId(int64_t heroId);
FighterObject* getLeadFighter();  // null when he doesn't take part
bool isDemoFight();               // the scripted battle is running
