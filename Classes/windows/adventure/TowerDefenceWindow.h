#pragma once

#include "ui/IWindow.h"

// Lies over a tower defence battle as long as it goes on: announces waves and bosses, and blocks touches
// while the player leaves.
class TowerDefenceWindow : public IWindow {
public:
    TowerDefenceWindow();

protected:
    void onLoad() override;

private:
    void announceWave();
};
