#pragma once

#include "ui/IWindow.h"

// Three bounties on a wall. Each is a stage to fight in, or to be paid for at once; for diamonds there are
// others.
class WantedMissionWindow : public IWindow {
public:
    WantedMissionWindow();

protected:
    void onLoad() override;

private:
    void showCurrencies();
    void showMissions();

    void refresh();
    void challenge(int mission);
    void sweep(int mission);
    void leave();
};
