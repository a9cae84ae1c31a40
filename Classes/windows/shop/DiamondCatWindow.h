#pragma once

#include "ui/IWindow.h"

// The diamond roll: diamonds go in, five digits roll, and as many as they show come out.
class DiamondCatWindow : public IWindow {
public:
    DiamondCatWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    static constexpr int kDigits = 5;

    void showInfo();
    void showWinners();
    void play();
    void startRolling();
    void stopRolling();
    void stopDigit(int digit, int number);
    void refuse();
    void end();

    bool m_isRolling[kDigits] = {};  // the ones first
    bool m_hasWonReturn = false;     // a roll has brought the recharge return, which opens next
};
