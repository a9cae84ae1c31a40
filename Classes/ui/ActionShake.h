#pragma once

#include "engine/Actions.h"

// Shakes a node around its place: at random, ever harder, or to and fro in one direction. It ends where it
// began.
class ActionShake : public engine::IntervalAction {
public:
    // Without a direction it shakes at random.
    static ActionShake* create(float duration, float strength, int count, engine::Vec2 direction) {
        return engine::make<ActionShake>(duration, strength, count, direction);
    }
    bool init(float duration, float strength, int count, engine::Vec2 direction);
    void start(engine::Node* target) override;
    void stop() override;
    void update(float progress) override;

private:
    engine::Vec2 m_StartPos;
    float m_fStrength = 0;
    engine::Vec2 m_Direction;
    int m_nShakeCount = 1;
};
