#pragma once

#include "ui/IWindow.h"

// The smallest window there can be, to start a new one from: docs/windows.md tells how to go on. The game
// does not make this one.
class EmptyTemplateWindow : public IWindow {
public:
    EmptyTemplateWindow() : IWindow("EmptyTemplateWindow") {}

    void OnShowWindowEventHandler(const Params& params) { Show(true); }
};
