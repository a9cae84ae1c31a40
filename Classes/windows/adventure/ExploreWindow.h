#pragma once

#include "ui/IWindow.h"

struct JourneySingleData;

// What lies over a running battle: its clock, what has been picked up, and the stage's three stars, each lit
// while it is earned. Fights with a team boss and in the corps dungeon only have the clock.
class ExploreWindow : public IWindow {
public:
    ExploreWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum Kind { Journey = 1, TeamBoss = 2, CorpsDungeon = 4 };

    void show(int kind);
    void showFightBegins();
    void showBoss();

    void logicTick();
    void showStars(const JourneySingleData& stage, float goneTime);

    void runOpenStarPannel();
    void runCloseStarPannel();

    int m_kind = 0;
    int m_ticks = 0;
    int64_t m_shownGold = 0;  // on its way to what he has
    bool m_panelIdle = true;
    bool m_userClosed = false;
};
