#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// The pop-up on the world boss's beach: reviving, the rewards by rank, and how it works.
class WorldBossPopWindow : public IWindow {
public:
    enum Page { Revive = 0, RankRewards = 1, Rules = 2, None = -1 };

    WorldBossPopWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void showPage(int page);
    void initRelive();
    void initRankReward();
    void close();
    void buyLive();

    int m_page = None;  // kept: opened without a number, it shows the last one again
    TemplateList m_rewards;
};
