/*
 * Compares the day a count was set with the local date, so that a used-up count of another day
 * reads as fresh.
 */
#include "systems/DailyCount.h"

#include "engine/Clock.h"

int DailyCount::today() {
    const std::tm date = engine::Clock::localDate();
    // tm_yday is at most 365, so 366 days a year keep any two dates apart.
    return date.tm_year * 366 + date.tm_yday;
}

int DailyCount::left(int daily) const {
    // With 3 a day, yesterday's 0 reads as 3, but yesterday's 1 is still 1.
    return m_number <= 0 && m_day != today() ? daily : m_number;
}

int DailyCount::doneOf(int daily) const {
    return m_number >= daily && m_day != today() ? 0 : m_number;
}
