/*
 * Turns seconds and times of day into short texts, where negative seconds count as zero.
 */
#include "state/Texts.h"

std::string clockText(int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    // Whole days drop out: 90061 seconds give 01:01:01.
    return formatText("%02d:%02d:%02d", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
}

std::string shortClockText(int64_t seconds) {
    return clockText(seconds).substr(0, 5);
}

std::string timeOfDayText(const std::tm& time) {
    return formatText("%02d:%02d", time.tm_hour, time.tm_min);
}

std::string UtilityHelpFunction::formatTime_0(int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);  // this device's clock may be behind the server's
    static const std::pair<int, int> units[] = {{86400, 235}, {3600, 233}, {60, 232}, {1, 231}};
    // The largest unit that fits is taken and rounded down: 7300 seconds give 2 with text 233.
    // Length 1 is taken even for 0 seconds, so the loop always returns.
    for (auto [length, text] : units)
        if (seconds / length >= 1 || length == 1)
            return std::to_string(seconds / length) + langText(text) + langText(238);
    return "";
}
