#pragma once

#include "ui/IWindow.h"

// The entrance of tower defence: who defends, how many challenges are left today, and how far the one has
// come that is under way.
class TowerDefenceMainWindow : public IWindow {
public:
    TowerDefenceMainWindow();

protected:
    void onLoad() override;

private:
    void showRun();  // how many are left today, and how far this one is
    void showLineUp();
    void editLineUp();
    void challenge();
    void buyTimes();
};
