#pragma once

#include <utility>

#include "engine/Clock.h"

// For a window that shows what counts by the day: whoever has it open at midnight sees the new day's numbers
// without leaving it. Begins with the window (`m_newDay = {}` in onLoad); in onTick, hasCome() is true once
// after each midnight, and the window polls for what it shows.
class NewDay {
public:
    bool hasCome() {
        const int date = today();
        return std::exchange(m_date, date) != date;
    }

private:
    static int today() { return engine::Clock::localDate().tm_yday; }

    int m_date = today();
};
