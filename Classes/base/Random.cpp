#include "base/Random.h"

#include <ctime>

namespace vestra_win {

uint32_t Random::rand() {
    static const uint32_t time = uint32_t(std::time(nullptr));
    static uint32_t x = time ^ 123456789, y = time ^ 362436069, z = time ^ 521288629, w = time ^ 88675123;
    uint32_t t = x ^ (x << 11);
    x = y;
    y = z;
    z = w;
    w = w ^ (w >> 19) ^ t ^ (t >> 8);
    return w;
}

long Random::rand2() {
    return lrand48();
}

}  // namespace vestra_win
