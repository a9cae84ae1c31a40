#pragma once

#include "systems/NewDay.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"

class WindowTopTitle;
struct struChallengeItem;

// The arena: where the player stands, whom he can challenge, and everything else that there is to do here.
// ArenaSceneDataManager knows what a challenge needs first: another try, the end of a wait, a rival.
class ArenaChallengeListWindow : public IWindow {
public:
    ArenaChallengeListWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void updateShow();
    void showStanding();
    void showPromotion(int group);
    void showRival(const Form& row, int index);
    void updateChallengeTimes();
    void tellBestRank();
    void flySweepReward();
    void onClickBack();

    TemplateList m_rivals;
    WindowTopTitle* m_pTopTitle = nullptr;
    int m_nShownSeconds = 0;  // of the wait
    NewDay m_newDay;
};
