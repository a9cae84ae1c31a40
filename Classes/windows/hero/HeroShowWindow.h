#pragma once

#include "ui/IWindow.h"

// A hero among the rewards of a mode presents himself. Who opens the window closes it again.
class HeroShowWindow : public IWindow {
public:
    HeroShowWindow();

protected:
    void onClose() override;

private:
    void show();

    int m_heroId = -1;  // a template
    bool m_isFragments = false;
};
