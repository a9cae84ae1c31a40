#pragma once

#include "engine/Button.h"

// A button that tells a short press from a long one, and ticks while it is held: counters that run, skills
// that explain themselves. A press that the finger leaves is cancelled.
class LongPressButton : public engine::Button {
public:
    using PressHandler = std::function<void(LongPressButton*)>;

    // Seconds until a press is long, and between the ticks that follow; 0 ticks in every frame.
    static LongPressButton* create(float delay, float interval) {
        return engine::make<LongPressButton>(delay, interval);
    }
    // Takes the place of a button that a layout made, with its name, looks and children.
    static LongPressButton* repleaceCreate(engine::Button* old, float delay, float interval);
    bool init(float delay, float interval);

    void setBeginPress(PressHandler handler) { m_begin = std::move(handler); }
    void setLongPressTrigger(PressHandler handler) { m_long = std::move(handler); }  // the delay is over
    void setShortEndPress(PressHandler handler) { m_shortEnd = std::move(handler); }
    void setLongEndPress(PressHandler handler) { m_longEnd = std::move(handler); }
    void setCancelPress(PressHandler handler) { m_cancel = std::move(handler); }
    void setPressTickEvent(PressHandler handler) { m_tick = std::move(handler); }

    // Whether the press is long, or the last one was.
    bool hasTriggerLongPress() const { return m_isLong; }
    void resetLongPressState();

    void onExit() override;
    void update(float dt) override;

protected:
    engine::Widget* createEmpty() const override { return create(m_delay, m_interval); }

private:
    void press(engine::TouchPhase phase);
    void call(const PressHandler& handler);

    PressHandler m_begin, m_long, m_shortEnd, m_longEnd, m_cancel, m_tick;
    float m_delay = 0;
    float m_interval = 0;
    float m_heldTime = 0;
    float m_tickTime = 0;
    bool m_pressing = false;
    bool m_isLong = false;
};
