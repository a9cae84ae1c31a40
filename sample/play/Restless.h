#pragma once

#include <random>
#include <string>

#include "engine/Driver.h"

// Plays without aim, as a child does with a phone: touches whatever can be touched, also while an answer is on
// its way. The same seed does the same again.
class Restless {
public:
    Restless(engine::Driver& player, unsigned seed);
    std::string touchSomething();  // tells what
    std::string leave();           // wants to go back to where he was before
    bool chance(unsigned percent);
    unsigned draw(unsigned count) { return m_random() % count; }

private:
    engine::Driver& m_player;
    std::mt19937 m_random;
};
