#pragma once

#include <cstdint>
#include <ctime>

#include "base/Singleton.h"

// The frame time, and the clock and calendar of this device. Mind the two kinds of date: those made from
// seconds have the full year and months from 1 to 12, the others keep the C library's convention (years since
// 1900, months from 0).
class TimeSystem : public vestra_win::Singleton<TimeSystem> {
public:
    bool Init();
    void Tick(float seconds) { m_lastTickTime = seconds; }
    void Destroy();

    float GetLastTickTime() const { return m_lastTickTime; }  // the last frame's duration in seconds
    static int GetFPS();  // frames per second as configured, from 20 to 60; many waits count frames

    static uint64_t GetCurrentMicroSecond();
    static long long GetCurrentSecond();

    static std::tm GetNowDateBySecond(long long seconds);    // UTC, full year
    static std::tm GetLocalDateBySecond(long long seconds);  // local, full year
    static std::tm GetCurrentLocalDate();                    // local, years since 1900
    static long long GetNowSecondByDate(std::tm date);       // from a local date, years since 1900

    // The end of the day in which the time lies, days counted in UTC. Only good for comparing with its like.
    static long long GetDateZeroTime(long long seconds);
    // Whole days from a's day to b's.
    static long long GetIntervalDay(long long a, long long b);

private:
    float m_lastTickTime = 0;
};
