#pragma once

#include <array>
#include <cstdint>

class FighterObject;

// The lead whom the player steers: his own main hero, or the one of the scripted battle before the first
// login.
bool isLeadId(int64_t heroId);
bool isDemoLeadId(int64_t heroId);
FighterObject* getLeadFighter();  // null when he doesn't take part
bool isDemoFight();               // the scripted battle is running

class HeroData;
// The lead's skills in the battle that is running: slots 1 to 3 and, last, his role's own; -1 none. The arena
// and the league have choices of their own.
std::array<int, 4> battleSkills(const HeroData& lead);
