#pragma once

#include "ui/IWindow.h"

struct GoodsItem;

// What there is to win in this period of the team boss: heroes, who stand there alive and present themselves
// when they are touched, equipment and items.
class TeamBossFightRewardWindow : public IWindow {
public:
    TeamBossFightRewardWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void showHero(const std::string& stand, int heroId);

    Countdown m_pause;  // before the next hero can be touched
};
