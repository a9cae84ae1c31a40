#pragma once

#include <cstdint>

// Time left until something that a server message announced. It starts when it is made, which is when the
// message has arrived, and runs by the clock: slow frames, a night in the background and a player who changes
// his device's date make no difference.
class Countdown {
public:
    Countdown() = default;  // nothing runs
    // As the server sent it. A negative time means that nothing runs; 0 has ended at once.
    explicit Countdown(int64_t milliseconds);
    static Countdown ofSeconds(int64_t seconds);

    int64_t milliseconds() const;  // left; 0 when it has ended or nothing runs
    int64_t seconds() const { return milliseconds() / 1000; }
    bool isRunning() const { return milliseconds() > 0; }
    // It has run, and nobody has taken its end.
    bool hasEnded() const { return m_endExpected && !isRunning(); }

    // The same one, or a copy of it.
    bool operator==(const Countdown& other) const { return m_end == other.m_end; }

    // True once, at the first call after the end: for what must happen a single time, like asking the server
    // for fresh values.
    bool takeEnd();

private:
    int64_t m_end = 0;
    bool m_endExpected = false;
};
