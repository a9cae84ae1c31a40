#pragma once

#include "ui/IWindow.h"

// Tells the player about the update of the resources (systems/UpdateSystem.h): what it looks for, what it has
// found, how far it is, and what went wrong. He starts it, tries again, or leaves the game.
class UpdateExWindow : public IWindow {
public:
    UpdateExWindow();

protected:
    void onLoad() override;

private:
    void offer(const std::string& version, float bytes);
    void showProgress(int64_t total, int64_t done);
    void showPercent(float percent);
    void showFailure(const std::string& reason);
    void openNewApplication();

    std::string m_tryAgain;
};
