#include "engine/Clock.h"

#include <atomic>
#include <chrono>
#include <cmath>

namespace engine {

namespace {

constexpr int64_t kReal = INT64_MIN;

// Workers read the clock, too.
std::atomic<int64_t> scripted{kReal};
double owed = 0;  // parts of a microsecond that the steps so far did not add

}  // namespace

int64_t Clock::microseconds() {
    int64_t set = scripted;
    if (set != kReal) return set;
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(now).count();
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
    owed += double(seconds) * 1e6;
    double whole = std::floor(owed);
    owed -= whole;
    scripted += int64_t(whole);
}

void Clock::setReal() {
    scripted = kReal;
}

bool Clock::isScripted() {
    return scripted != kReal;
}

}  // namespace engine
