/*
 * Tells the time from the system clock plus a skipped span, or from a scripted value that moves
 * only when told to. The variable scripted holds both mode and time: kReal in it means the real
 * clock.
 */
#include "engine/Clock.h"

#include <atomic>
#include <chrono>
#include <cmath>

namespace engine {

namespace {

constexpr int64_t kReal = INT64_MIN;

// Workers read the clock, too.
std::atomic<int64_t> scripted{kReal};
std::atomic<int64_t> skipped{0};  // by the real one
double owed = 0;                  // parts of a microsecond that the steps so far did not add

}  // namespace

int64_t Clock::microseconds() {
    // Read once, so that the value tested is also the one returned.
    int64_t set = scripted;
    if (set != kReal) return set;
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(now).count() + skipped;
}

std::tm Clock::localDate(int64_t seconds) {
    std::time_t time = std::time_t(seconds);
    std::tm date{};
    localtime_r(&time, &date);
    return date;
}

void Clock::setScripted(int64_t microseconds) {
    scripted = microseconds;
    owed = 0;
}

void Clock::advance(float seconds) {
    if (!isScripted()) return;
    // A step of 1/60 second is about 16666.67 microseconds: the first adds 16666, the second
    // 16667.
    owed += double(seconds) * 1e6;
    double whole = std::floor(owed);
    owed -= whole;
    scripted += int64_t(whole);
}

void Clock::setReal() {
    scripted = kReal;
    skipped = 0;
}

void Clock::skipTo(int hour, int minute) {
    std::tm date = localDate();
    // The current minute counts as past, so the clock never jumps back.
    const bool isTomorrow = std::pair(hour, minute) <= std::pair(date.tm_hour, date.tm_min);
    date.tm_mday += isTomorrow;
    date.tm_hour = hour;
    date.tm_min = minute;
    date.tm_sec = 0;
    // Lets mktime find out whether summer time holds on that day; it also turns a day past the
    // month's end into the next month's.
    date.tm_isdst = -1;
    const int64_t way = int64_t(std::mktime(&date)) * 1000000 - microseconds();
    (isScripted() ? scripted : skipped) += way;
}

bool Clock::isScripted() {
    return scripted != kReal;
}

}  // namespace engine
