#pragma once

#include "ui/IWindow.h"

// A battle stands still: the player goes on, gives up, or changes sound and controls.
class FightingPauseWindow : public IWindow {
public:
    FightingPauseWindow();

protected:
    void onLoad() override;

private:
    void showSwitches();
    void setLayout(int layout);
    void quit();
};
