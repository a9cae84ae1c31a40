#pragma once

#include "ui/IWindow.h"

// Three mirrors, each with the player's own reflection in front of a box. Whoever can't win alone asks others
// of his corps, and helps them in turn.
class MirrorSpaceWindow : public IWindow {
public:
    MirrorSpaceWindow();

protected:
    void onLoad() override;

private:
    void addGuard(int guard);
    void setChallengeState(int guard, bool isPassed, bool isTaken);
    void update();
    void showHelpRewards();
    void askForHelp();
    void leave();
};
