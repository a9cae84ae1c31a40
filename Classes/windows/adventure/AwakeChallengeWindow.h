#pragma once

#include "ui/IWindow.h"

// The lead's awakening challenge: one battle on offer, with one to five stars. The player fights it, sends
// somebody else (a privilege), or asks for another one.
class AwakeChallengeWindow : public IWindow {
public:
    AwakeChallengeWindow();

protected:
    void onLoad() override;

private:
    void showChallenge();
    void showStars(int count);
    void refresh();
    void challenge();
    void sweep();
};
