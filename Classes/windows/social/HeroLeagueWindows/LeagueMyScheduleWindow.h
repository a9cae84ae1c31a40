#pragma once

#include "state/HeroLeagueRecords.h"
#include "windows/social/HeroLeagueWindows/LeaguePage.h"

// The player's own matches: his group at the left. At the right the time until the next match, then the three
// line-ups of his opponent, whom he fights one after the other, and at the end how all matches went.
class LeagueMyScheduleWindow : public LeaguePage {
public:
    LeagueMyScheduleWindow();

protected:
    void onLoad() override;

private:
    void refresh();
    void showGroup();
    void showWait();
    void askForOpponent();
    void showOpponent();
    void showTeam(int team, const GroupData::PlayerData* opponent);
    void showResults();
};
