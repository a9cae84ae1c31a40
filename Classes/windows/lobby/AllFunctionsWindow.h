#pragma once

#include "ui/IWindow.h"

// The way to the events: the world boss, the ruins, the mirror space, bounties and the clone battle.
class AllFunctionsWindow : public IWindow {
public:
    AllFunctionsWindow();

private:
    void onLoad() override;
    void onTick() override;
    void showBossHours();
    void showReminders();
};
