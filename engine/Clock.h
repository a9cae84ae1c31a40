#pragma once

#include <cstdint>
#include <ctime>

namespace engine {

// Time since 1970, as this device believes it is. Tests may set it; then it moves with the frames they step.
class Clock {
public:
    static int64_t microseconds();
    static int64_t seconds() { return microseconds() / 1000000; }
    static std::tm localDate(int64_t seconds);
    static std::tm localDate() { return localDate(seconds()); }

    static void setScripted(int64_t microseconds);
    static void advance(float seconds);  // only a scripted clock moves
    static void setReal();
    // Jumps on to the next moment at which it shows this time, so that no test waits for tomorrow. A real one
    // goes on from there.
    static void skipTo(int hour, int minute);
    static bool isScripted();
};

}  // namespace engine
