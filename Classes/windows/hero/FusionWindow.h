#pragma once

#include "ui/IWindow.h"

// The menu of everything that makes new things out of old ones, or takes them apart.
class FusionWindow : public IWindow {
public:
    FusionWindow();

protected:
    void onLoad() override;
};
