#pragma once

#include "ui/IWindow.h"

// The player's three line-ups for the hero league, side by side. For each of them he can choose the heroes,
// what they wear, and the skills of his lead.
class LeagueFormationWindow : public IWindow {
public:
    LeagueFormationWindow();

protected:
    void onLoad() override;

private:
    void showLineUps();
    void leave();
};
