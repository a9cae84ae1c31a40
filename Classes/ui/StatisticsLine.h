#pragma once

#include "engine/Text.h"
#include "systems/EventSystem.h"

// For developers: how many pictures a second the player sees and what the game says to its server, in a
// corner above everything. It is there while the setting "ShowFPS" is on.
class StatisticsLine {
public:
    StatisticsLine();
    ~StatisticsLine();

private:
    static void onSwitch(int id, const std::string& tag, EventParams& params);
    static void onNews(int id, const std::string& tag, EventParams& params);
    static engine::Weak<engine::Text> ms_pText;  // null while it is off
    // At the last news: pictures drawn so far, and the time in microseconds.
    static uint64_t ms_pictures;
    static int64_t ms_time;
};
