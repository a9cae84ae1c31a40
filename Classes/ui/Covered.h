#pragma once

namespace engine {
class Widget;
}

// Whether something lies over a window and would take a touch in the middle of the screen: another window, a
// question, rewards. What the player should see in this window, or what would close the others, waits as
// long.
bool isCovered(const engine::Widget* window);
