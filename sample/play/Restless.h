#pragma once

#include <random>
#include <string>

#include "engine/Driver.h"

// Plays without aim, as a child does with a phone: touches whatever can be touched, also while an answer is
// on its way. The same seed does the same again.
class Restless {
public:
    Restless(engine::Driver& player, unsigned seed);
    // Both tell what was touched.
    std::string touchSomething();
    std::string leave();  // wants to go back to where he came from
    bool chance(unsigned percent);
    unsigned draw(size_t count) { return m_random() % unsigned(count); }  // below it

private:
    engine::Driver& m_player;
    std::mt19937 m_random;
};
