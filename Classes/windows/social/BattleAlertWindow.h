#pragma once

#include "ui/IWindow.h"

// What stands in the way of a challenge in the arena, and what it costs to remove it; also a new best rank.
class BattleAlertWindow : public IWindow {
public:
    BattleAlertWindow();

protected:
    void onLoad() override;

private:
    void showPage(const Params& params);
    void showBestRank(const Form& page);
};
