#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// What players of a new server can reach in its first seven days. Each day has a page with targets of several
// kinds, a tab for each. Over it lies a small window about the reward for all of them together, which can be
// taken when the week is over.
class FresherRewardWindow : public IWindow {
public:
    FresherRewardWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void saveForReturn(int slot);
    void giveWay();  // the player has arrived where a target has led him
    void updateInfo();
    void showLocks();
    void updatePageInfo();
    void updateTabInfo();
    void updateAchieveInfo();
    void insertIntoAchieveList(const Form& row, int index);
    void OnPageClick(int page);
    void OnLeaveForClick(int achieveType);

    // The reward for all targets
    void OnAllGoalClick();
    void OnAllGoalExitClick();
    void showAllGoalTip();

    engine::Ref<engine::Widget> m_tab;    // the template
    engine::Weak<engine::Widget> m_tabs;  // what holds its copies
    TemplateList m_targets;
};
