#pragma once

#include "systems/NewDay.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/lobby/MissionRewards.h"

class PB_DailyMission;
struct DayActivenessRewardData;
struct DayMissionData;

// What there is to do today, and the four chests for the day's activeness. It lies over the frame that it
// shares with the achievements.
class DayMissionsWindow : public IWindow {
public:
    DayMissionsWindow();

private:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

    void showMissions();
    void showMission(const Form& row, const DayMissionData& mission, const PB_DailyMission& state);
    void showTask(const Form& row, const DayMissionData& mission, const PB_DailyMission& state);
    void showMeal(const Form& row, const DayMissionData& mission, const PB_DailyMission& state);
    void showMonthCard(const Form& row, const DayMissionData& mission, const PB_DailyMission& state);
    void showVipGift(const Form& row, const DayMissionData& mission, const PB_DailyMission& state);

    void showActiveness();
    void openChest(int place);
    void showChestRewards();

    TemplateList m_missions;
    MissionRewards m_rewards;
    NewDay m_newDay;
};
