#pragma once

#include "windows/social/HeroLeagueWindows/LeaguePage.h"

// Before the matches: the best three of the last cycle on their podium, and the way to sign up and to bet.
class HeroLeagueLobbyReadyWindow : public LeaguePage {
public:
    HeroLeagueLobbyReadyWindow();

protected:
    void onLoad() override;

private:
    void showPodium();
    void showStage();
};
