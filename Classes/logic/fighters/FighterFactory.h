#pragma once

#include <cstdint>

class FighterObject;
class HeroData;
struct ArenaHero;

// Makes everybody who fights. They are registered and stand in the running scene; the caller places them and
// gives monsters their side.
class FighterFactory {
public:
    // A lead when he is one. A copy has a number of its own, and the skills of the player's hero
    // `originalId`.
    static FighterObject* CreateHero(const HeroData& hero, bool asPlayer = false, int64_t originalId = -1);
    static FighterObject* CreateMonster(int monsterId, int64_t objectId);  // null for an unknown id or kind
    static FighterObject* CreateFighter(const ArenaHero& hero);            // of a rival's line-up
};
