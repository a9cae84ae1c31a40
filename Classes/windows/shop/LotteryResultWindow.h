#pragma once

#include "ui/IWindow.h"
#include "windows/shop/DrawShow.h"

// What a draw for heroes has brought, shown over the lottery. At the end the player may draw again.
class LotteryResultWindow : public IWindow {
public:
    LotteryResultWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void begin();
    void finish();
    void showMenu();
    void readComments();
    void drawAgain();

    DrawShow m_show;
};
