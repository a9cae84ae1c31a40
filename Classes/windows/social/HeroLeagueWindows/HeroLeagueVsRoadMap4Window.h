#pragma once

#include <vector>

#include "state/HeroLeagueRecords.h"
#include "windows/social/HeroLeagueWindows/LeaguePage.h"

// The four finalists and their champion: of this cycle, or of the one before, of which no details are known.
class HeroLeagueVsRoadMap4Window : public LeaguePage {
public:
    HeroLeagueVsRoadMap4Window();

private:
    void showFinals();
    void showLastFinals();
    void show(const std::vector<H_PlayerData>& players, int64_t championId, int cycle, bool hasDetails);
};
