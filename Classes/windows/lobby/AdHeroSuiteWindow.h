#pragma once

#include "ui/IWindow.h"

// A hero whom the player has just drawn belongs to a set: who the others are, and the way to what they bring
// together.
class AdHeroSuiteWindow : public IWindow {
public:
    AdHeroSuiteWindow();

private:
    void onLoad() override;
    void onClose() override;
    void showSuite();
};
