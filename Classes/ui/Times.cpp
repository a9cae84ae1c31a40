/*
 * Splits seconds into the parts of a clock, with negative values counted as zero.
 */
#include "ui/Times.h"

#include "base/StringHelpers.h"
#include "base/TextFormat.h"
#include "tables/SysLangTable.h"

static const int kDays = 235;

std::string utility::time::to_format_time(int seconds, const std::string& format) {
    seconds = std::max(seconds, 0);
    int hours = seconds / 3600, minutes = seconds / 60 % 60;
    if (format == "hh:mm:ss") return formatText("%02d:%02d:%02d", hours, minutes, seconds % 60);
    if (format == "mm:ss") return formatText("%02d:%02d", minutes, seconds % 60);
    if (format == "hh:mm") return formatText("%02d:%02d", hours, minutes);
    return "";
}

utility::time::DayTime utility::time::convertDayTime(const int& seconds) {
    int left = std::max(seconds, 0);
    DayTime time{left / 86400, left / 3600 % 24, left / 60 % 60, left % 60, ""};
    // SysLangDataManager has to exist by now. The clock gets only the rest of the day: 183845
    // seconds are 2 days and 11045 seconds, which are written as 03:04:05.
    time.text = utility::to_string(time.days) + SysLangDataManager::m_pMySelf->GetSysLangById(kDays) +
                to_format_time(left % 86400, "hh:mm:ss");
    return time;
}
