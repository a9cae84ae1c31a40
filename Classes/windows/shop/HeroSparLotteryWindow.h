#pragma once

#include "ui/IWindow.h"
#include "windows/shop/DrawShow.h"

// Draws for spars: plain ones for gold, better ones for diamonds, one or ten at once. What they bring is
// shown in the same window.
class HeroSparLotteryWindow : public IWindow {
public:
    HeroSparLotteryWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void showInfo();
    void showResult();
    void showMenu();
    void draw(int mode);

    DrawShow m_show;
};
