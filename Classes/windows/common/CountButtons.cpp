/*
 * Turns touches on two buttons into steps of -1 and 1. bind() wires both buttons to touch(), which
 * steps on the press and notes the held step, and tick() repeats that step until the touch ends.
 */
#include "windows/common/CountButtons.h"

#include "ui/Sounds.h"

using engine::TouchPhase;

void CountButtons::bind(const Form& window, const char* minus, const char* plus,
                        std::function<void(int)> onStep) {
    m_onStep = std::move(onStep);
    m_heldStep = 0;
    for (auto [name, step] : {std::pair(minus, -1), std::pair(plus, 1)}) {
        engine::Widget* button = window.find(name);
        button->setTouchEnabled(true);
        button->setTouchHandler(
            [this, step = step](engine::Widget*, TouchPhase phase) { touch(step, phase); });
    }
}

void CountButtons::touch(int step, TouchPhase phase) {
    if (phase == TouchPhase::Moved) return;  // fingers slip, and counts cost money
    m_heldStep = phase == TouchPhase::Began ? step : 0;
    m_heldTicks = 0;
    if (m_heldStep == 0) return;
    playClickSound();
    m_onStep(step);
}

void CountButtons::tick() {
    // Counted in ticks, not in seconds: the first repeat comes with the 16th tick, then 18, 20 and
    // so on.
    constexpr int kPatience = 15;
    if (m_heldStep != 0 && ++m_heldTicks > kPatience && m_heldTicks % 2 == 0) m_onStep(m_heldStep);
}
