#pragma once

#include "ui/IWindow.h"

// After a won clone battle, or a sweep: two closed boxes. The first one that the player opens is free, the
// other costs diamonds.
class CloneBattleWinWindow : public IWindow {
public:
    CloneBattleWinWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void leave();
    void touchBox(bool right);
    void openBox();
    void flyRewards();
    std::string box(const char* what = "") const;  // a widget of the one that was touched last

    int m_nOpenCount = 0;
    bool m_bRightChosen = false;
    int m_nRewardSlot = 0;
};
