#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"
#include "ui/Tabs.h"

// The race for the strongest of the server: what the best get, what a power brings to everybody, how the race
// stands, and its rules.
class RankActivityWindow : public IWindow {
public:
    RankActivityWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Page { RankRewards, PowerRewards, Ranking, Rules };

    void updateShow(int page);
    void updateType0();
    void updateType1();
    void updateType2();
    void ask();
    void onArrived();

    GrowingList m_rows;
    Tabs m_pages;
    bool m_hasArrived = false;  // how the race stands
};
