#pragma once

#include "ui/IWindow.h"

// Only the strip of the player's heroes, for windows that are about one of them: it tells them whom he
// touches.
class HeroListWindow : public IWindow {
public:
    HeroListWindow();

protected:
    void onLoad() override;
};
