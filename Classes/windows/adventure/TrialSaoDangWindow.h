#pragma once

#include <vector>

#include "ui/IWindow.h"
#include "windows/adventure/StageDrops.h"

struct JourneyGroupData;
struct JourneySingleData;

// A stage of a daily trial before its battle: who waits there, what it brings, its stars. The player fights
// from here, or sweeps a stage that he has mastered. It shows the stage that is selected in the journey.
class TrialSaoDangWindow : public IWindow {
public:
    TrialSaoDangWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void show();
    void showMonsters();
    void showRewards();
    void showStars();
    void challenge();
    void startBattle();
    void sweep();
    void sweepAll();
    void openFormation();

    static const JourneySingleData& stage();
    const JourneyGroupData* trial() const;

    int m_trialPos = 0;  // these two stay when the window closes: the line-up and links lead back to it
    int m_stageIndex = 0;
    int m_remainTimes = 0;
    std::vector<StageDrop> m_dropList;
};
