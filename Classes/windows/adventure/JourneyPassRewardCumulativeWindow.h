#pragma once

#include "ui/IWindow.h"

class DynamicLabel;
struct JourneySpecialCumulativeReward;

// The prize that passed stages add up to, and how far it still is. After a battle the player sees his
// progress grow.
class JourneyPassRewardCumulativeWindow : public IWindow {
public:
    JourneyPassRewardCumulativeWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void updateUI();
    void showPrize(const JourneySpecialCumulativeReward& prize);
    void showProgress(int from, int to, int most);
    void updateProcess();
    void showShare(float progress);

    Form m_panel;  // that of the prize's kind
    bool m_animate = false;
    int m_frames = 0;
    DynamicLabel* m_label = nullptr;
    int m_from = 0;
    int m_to = 0;
    int m_max = 0;
    engine::Weak<engine::Node> m_headEffect;  // rides on the bar's head
};
