#pragma once

#include "ui/IWindow.h"

// Three rewards for recharging while an activity of some days runs.
class RechargeReturnWindow : public IWindow {
public:
    RechargeReturnWindow();

protected:
    void onLoad() override;

private:
    void show();
    void showReward(int place);
    void onRewarded(int rewardId);
};
