#pragma once

#include "ui/IWindow.h"
#include "windows/adventure/StagePanel.h"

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
    void challenge();
    void startBattle();
    bool hasAttempts() const;  // for a sweep; if not, a tip says so
    void openFormation();

    static const JourneySingleData& stage();
    const JourneyGroupData* trial() const;
    int remainTimes() const;  // today

    StagePanel m_panel{StagePanel::Trial};
    int m_trialPos = 0;  // these two stay when the window closes: the line-up and links lead back to it
    int m_stageIndex = 0;
};
