/*
 * Turns touch phases and frame time into press events. press() begins and ends a press and picks
 * the handler for its end, while update() adds up the time held, makes the press long after the
 * delay and then ticks.
 */
#include "ui/LongPressButton.h"

using namespace engine;

bool LongPressButton::init(float delay, float interval) {
    if (!Button::init()) return false;
    m_delay = delay;
    m_interval = interval;
    setTouchEnabled(true);
    setTouchHandler([this](Widget*, TouchPhase phase) { press(phase); });
    scheduleUpdate();
    return true;
}

LongPressButton* LongPressButton::repleaceCreate(Button* old, float delay, float interval) {
    LongPressButton* button = create(delay, interval);
    if (!old) return button;
    button->copyAllFrom(old);
    button->setTouchEnabled(true);
    if (Node* parent = old->getParent()) {
        parent->addChild(button, old->getLocalZ());
        old->removeFromParent();
    }
    return button;
}

void LongPressButton::resetLongPressState() {
    m_isLong = false;
    m_heldTime = 0;
    m_tickTime = 0;
}

void LongPressButton::call(const PressHandler& handler) {
    PressHandler own = handler;  // it may set another one
    if (own) own(this);
}

void LongPressButton::press(TouchPhase phase) {
    if (phase == TouchPhase::Moved) return;
    m_pressing = phase == TouchPhase::Began;
    if (m_pressing) {
        // Reset at the beginning and not at the end, so hasTriggerLongPress() still tells about
        // the last press.
        resetLongPressState();
        call(m_begin);
    } else if (phase == TouchPhase::Cancelled) {
        call(m_cancel);
    } else {
        call(m_isLong ? m_longEnd : m_shortEnd);
    }
}

void LongPressButton::onExit() {
    Button::onExit();
    m_pressing = false;  // no touch ends off the screen
}

void LongPressButton::update(float dt) {
    if (!m_pressing) return;
    m_heldTime += dt;
    if (m_isLong) {
        // The frame that ticks adds no time: with an interval of 0.1 and frames of 0.05, every
        // third frame ticks.
        if (m_tickTime >= m_interval) {
            m_tickTime = 0;
            call(m_tick);
        } else {
            m_tickTime += dt;
        }
    } else if (m_heldTime >= m_delay) {
        // Set before the call, so the handler may call resetLongPressState() and the delay starts
        // over.
        m_isLong = true;
        m_tickTime = 0;
        call(m_long);
    }
}
