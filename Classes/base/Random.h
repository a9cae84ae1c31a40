#pragma once

#include <cstdint>

namespace vestra_win {

// Quick random numbers for picking an entry: Random::rand() % count. Seeded by the clock at the first call.
// Main thread only, and nothing that must stay secret.
class Random {
public:
    static uint32_t rand();
    static long rand2();  // from the system's 48-bit source, which fights share
};

}  // namespace vestra_win
