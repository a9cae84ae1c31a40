#include "systems/TimeSystem.h"

#include "engine/Clock.h"
#include "engine/Config.h"
#include "systems/LoggerSystem.h"
#include "systems/SettingKeys.h"

namespace {

constexpr long long kSecondsPerDay = 86400;

std::tm withFullYear(std::tm date) {
    date.tm_year += 1900;
    date.tm_mon += 1;
    return date;
}

std::tm utcDate(long long seconds) {
    std::time_t time = seconds;
    std::tm date{};
    gmtime_r(&time, &date);
    return date;
}

}  // namespace

bool TimeSystem::Init() {
    tzset();  // reads the time zone from the disk, which the first date would do in the middle of the game
    LoggerSystem::LogInfo("Init TimeSystem Success\n");
    return true;
}

void TimeSystem::Destroy() {
    LoggerSystem::LogInfo("Destroy TimeSystem Success\n");
}

int TimeSystem::GetFPS() {
    static int s_frameRate = 0;
    static unsigned s_foundIn = 0;  // every fighter asks, in every frame
    const engine::Config& config = engine::Config::get();
    if (std::exchange(s_foundIn, config.generation()) != config.generation())
        s_frameRate = std::clamp(config.getInt(ConfigKey::kFrameRate), 20, 60);
    return s_frameRate;
}

uint64_t TimeSystem::GetCurrentMicroSecond() {
    return uint64_t(engine::Clock::microseconds());
}
long long TimeSystem::GetCurrentSecond() {
    return engine::Clock::seconds();
}

std::tm TimeSystem::GetNowDateBySecond(long long seconds) {
    return withFullYear(utcDate(seconds));
}
std::tm TimeSystem::GetLocalDateBySecond(long long seconds) {
    return withFullYear(engine::Clock::localDate(seconds));
}
std::tm TimeSystem::GetCurrentLocalDate() {
    return engine::Clock::localDate();
}
long long TimeSystem::GetNowSecondByDate(std::tm date) {
    return std::mktime(&date);
}

long long TimeSystem::GetDateZeroTime(long long seconds) {
    std::tm date = utcDate(seconds);
    date.tm_hour = 23;
    date.tm_min = 59;
    date.tm_sec = 59;
    return GetNowSecondByDate(date);
}

long long TimeSystem::GetIntervalDay(long long a, long long b) {
    return (GetDateZeroTime(b) - GetDateZeroTime(a)) / kSecondsPerDay;
}
