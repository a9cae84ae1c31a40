#pragma once

#include "ui/IWindow.h"

// The hub of the hero league: the bar at the top, three tabs, and the ways to exchange, ranking and rewards.
// What a tab shows is a window of its own (see LeaguePage.h), which the reply to the tab's request opens.
class HeroLeagueMenuWindow : public IWindow {
public:
    HeroLeagueMenuWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Tab { NoTab = 0, Lobby = 1, Schedule = 2, LastChampions = 3 };
    void ask(Tab tab);
    void highlight(Tab tab);
    void onTabAnswered(const Params& params);
    void jumpToLobby();

    Tab m_tab = NoTab;  // whose window is open
};
