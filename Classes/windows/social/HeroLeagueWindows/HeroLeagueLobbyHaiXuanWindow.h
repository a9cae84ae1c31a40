#pragma once

#include "ui/GrowingList.h"
#include "windows/social/HeroLeagueWindows/LeaguePage.h"

// What has happened in the preliminaries, a line for each match.
class HeroLeagueLobbyHaiXuanWindow : public LeaguePage {
public:
    HeroLeagueLobbyHaiXuanWindow();

protected:
    void onLoad() override;

private:
    void showLog();

    GrowingList m_log;
};
