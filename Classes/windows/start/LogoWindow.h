#pragma once

#include "ui/IWindow.h"

// The first thing on the screen: the maker's logo, and the game's over it.
class LogoWindow : public IWindow {
public:
    LogoWindow();

private:
    void fillScreenWith(const char* picture);
};
