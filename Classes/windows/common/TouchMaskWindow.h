#pragma once

#include "ui/IWindow.h"

// Keeps all touches away while a screen is still setting itself up. Its layout does the work.
class TouchMaskWindow : public IWindow {
public:
    TouchMaskWindow();
};
