#pragma once

#include "state/AchievementDataManager.h"
#include "ui/GrowingList.h"
#include "ui/IWindow.h"
#include "windows/lobby/MissionRewards.h"

// What the player has achieved, and what he gets for it. It lies over the frame that it shares with the daily
// missions.
class AchievementWindow : public IWindow {
public:
    AchievementWindow();

private:
    void onLoad() override;
    void showAchievements();
    void showAchievement(const Form& row, const AchievementDataManager::Achievement& state);
    void showReward();

    GrowingList m_achievements;
    MissionRewards m_rewards;
};
