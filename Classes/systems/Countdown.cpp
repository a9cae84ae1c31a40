#include "systems/Countdown.h"

#include <ctime>

#include "engine/Clock.h"

namespace {

// Unlike the time of day it never jumps, and unlike a steady clock it goes on while the device sleeps.
int64_t now() {
    if (engine::Clock::isScripted()) return engine::Clock::microseconds() / 1000;
    timespec time;
    clock_gettime(CLOCK_BOOTTIME, &time);
    return int64_t(time.tv_sec) * 1000 + time.tv_nsec / 1000000;
}

constexpr int64_t kLongest = int64_t(INT32_MAX) * 1000;  // windows count seconds as int

}  // namespace

Countdown::Countdown(int64_t milliseconds) {
    if (milliseconds < 0) return;
    m_end = now() + std::min(milliseconds, kLongest);
    m_endExpected = true;
}

Countdown Countdown::ofSeconds(int64_t seconds) {
    return Countdown(seconds < 0 ? -1 : std::min(seconds, kLongest / 1000) * 1000);
}

int64_t Countdown::milliseconds() const {
    return m_end ? std::max<int64_t>(m_end - now(), 0) : 0;
}

bool Countdown::takeEnd() {
    if (!hasEnded()) return false;
    m_endExpected = false;
    return true;
}
