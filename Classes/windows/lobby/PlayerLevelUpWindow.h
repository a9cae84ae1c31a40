#pragma once

#include "ui/IWindow.h"

// Celebrates the levels that the player has just reached, and tells what they have brought.
class PlayerLevelUpWindow : public IWindow {
public:
    PlayerLevelUpWindow();

protected:
    void onLoad() override;

private:
    void celebrate();
    void showLevels();
};
