#pragma once

#include <functional>

#include "ui/Form.h"

// The minus and the plus beside a count. A touch steps at once; while the button is held, tick() goes on.
class CountButtons {
public:
    // In onLoad. `onStep` gets -1 or 1.
    void bind(const Form& window, const char* minus, const char* plus, std::function<void(int)> onStep);
    void tick();

private:
    void touch(int step, engine::TouchPhase phase);

    std::function<void(int)> m_onStep;
    int m_heldStep = 0;  // of the button under the finger
    int m_heldTicks = 0;
};
