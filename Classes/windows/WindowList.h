#pragma once

#include <vector>

#include "ui/WindowManager.h"

// All windows of the game. Whoever writes a new one adds its line to WindowList.cpp.
const std::vector<WindowEntry>& allWindows();
