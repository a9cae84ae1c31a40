#pragma once

#include "ui/IWindow.h"

// The war between corps. Nothing tells the game of one yet: these windows show examples, and only their
// events open them.
class CorpsWarMainWindow : public IWindow {
public:
    CorpsWarMainWindow();

protected:
    void onLoad() override;
};
