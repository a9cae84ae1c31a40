#pragma once

#include <cstdint>

class FighterObject;
class HeroData;
struct ArenaHero;

// Makes everybody who fights. They are registered and stand in the running scene; the caller places them and
// gives monsters their side.
class FighterFactory {
public:
    static FighterObject* CreateHero(const HeroData& hero, bool asPlayer = false);  // a lead when he is one
    static FighterObject* CreateMonster(int monsterId, int64_t objectId);  // null for an unknown id or kind
    static FighterObject* CreateFighter(const ArenaHero& hero);            // of a rival's line-up
};
