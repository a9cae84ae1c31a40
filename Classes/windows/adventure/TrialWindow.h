#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

struct JourneyGroupData;

// The daily trials: four of them, each open on some days of the week and a few times a day. Touching one
// shows its stages, from easy to hard; TrialSaoDangWindow leads into them.
class TrialWindow : public IWindow {
public:
    TrialWindow();

    // How often a trial can still be fought today. `allowance` becomes what a day allows.
    static int remainTimes(const JourneyGroupData& trial, int* allowance = nullptr);

protected:
    void onLoad() override;
    void onClose() override;

private:
    void showTrials();
    void showTrial(int position);
    void openTrial(int position);
    void showTimes();
    void closeTrial();
    void chooseStage(int index);
    void toggleReadme();
    void leave();

    int m_selectedTrial = -1;  // 0 to 3; -1 before one is opened
    std::string m_obstacle;    // why none of its stages can be fought now; empty when they can
    int m_remainTimes = 0;     // of that one
    std::string m_timesCaption;
    TemplateList m_stages;
};
