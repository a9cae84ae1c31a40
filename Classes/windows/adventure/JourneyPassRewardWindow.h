#pragma once

#include "ui/IWindow.h"

// What a stage has brought besides its usual rewards, the first time that it was passed.
class JourneyPassRewardWindow : public IWindow {
public:
    JourneyPassRewardWindow();

protected:
    void onLoad() override;
    void onTick() override { ++m_frames; }

private:
    void updateUI();

    int m_frames = 0;
};
