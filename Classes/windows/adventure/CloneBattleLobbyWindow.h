#pragma once

#include "ui/IWindow.h"

// The bosses of the clone battle, reflections of heroes. Whoever has the hero, or a looking glass, gathers a
// team around one or joins another player's.
class CloneBattleLobbyWindow : public IWindow {
public:
    CloneBattleLobbyWindow();

protected:
    void onLoad() override;
    void onClose() override { m_nSelectedBoss = -1; }

private:
    void InitPanel();
    void select(int boss);
    void markSelected(bool on);
    // Runs `join` with the boss if the player may, after he has agreed to what it costs.
    void join(const std::function<void(int heroId)>& join);
    void leave();

    int m_nSelectedBoss = -1;
};
