#pragma once

#include <string>

namespace utility::time {

// Seconds as a clock shows them: "hh:mm:ss", "mm:ss" or "hh:mm". The hours go on beyond 24, but "mm:ss"
// leaves them out: 3725 seconds are 02:05. Any other format gives an empty text.
std::string to_format_time(int seconds, const std::string& format);

struct DayTime {
    int days = 0;
    int hours = 0;  // of the day
    int minutes = 0;
    int seconds = 0;
    std::string text;  // "2 days 03:04:05", with the days also when there are none
};
DayTime convertDayTime(const int& seconds);

}  // namespace utility::time
