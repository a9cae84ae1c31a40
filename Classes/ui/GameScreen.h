#pragma once

#include "state/Screen.h"

// What the floors below the windows ask of them.
class GameScreen : public Screen {
public:
    bool IsWindowVisible(const std::string& name) override;
    void HideAllWindow() override;
};
