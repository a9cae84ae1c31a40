#pragma once

#include "ui/IWindow.h"
#include "ui/Tabs.h"

// The frame around the daily missions and the achievements. Both are windows of their own that lie over it;
// one of them is open at a time.
class DayMissionsAndAchieveWindow : public IWindow {
public:
    DayMissionsAndAchieveWindow();

private:
    void onLoad() override;
    void showButtons();
    void showTab(int tab);

    Tabs m_tabs;
    engine::Vec2 m_places[2];
    int m_tab = 0;  // it opens again where the player left it
};
