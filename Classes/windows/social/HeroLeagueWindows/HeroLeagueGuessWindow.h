#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// Bets on who will win the league, while people sign up: one for each player, at one of two stakes.
class HeroLeagueGuessWindow : public IWindow {
public:
    HeroLeagueGuessWindow();

protected:
    void onLoad() override;

private:
    void showCandidates();

    TemplateList m_candidates;
};
