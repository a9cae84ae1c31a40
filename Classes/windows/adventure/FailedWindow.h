#pragma once

#include "logic/scenes/BattleModes.h"
#include "ui/IWindow.h"

// A lost battle: what everybody has done in it, and two ways to be stronger next time.
class FailedWindow : public IWindow {
public:
    FailedWindow();

protected:
    void onLoad() override;

private:
    enum Advice : int;
    void showHeroes();
    void showAdvice();
    void playDefeat();
    void follow(int advice);
    void leave();

    BattleMode m_mode;
};
