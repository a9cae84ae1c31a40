#pragma once

#include "ui/IWindow.h"

// The end of a tower defence run: how many waves the player has held, and what his heroes have dealt and
// taken.
class TowerDefenceVectorWindow : public IWindow {
public:
    TowerDefenceVectorWindow();

protected:
    void onLoad() override;

private:
    void showSummary();
};
