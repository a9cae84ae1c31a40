#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/Node.h"

// A radar chart of five values. They stand up, upper left, upper right, lower left and lower right of its
// middle, each as far out as its share of its maximum.
class Pentagon : public engine::Node {
public:
    static Pentagon* create(int radius, int max1, int max2, int max3, int max4, int max5) {
        return engine::make<Pentagon>(radius, max1, max2, max3, max4, max5);
    }
    bool init(int radius, int max1, int max2, int max3, int max4, int max5);

    // Animated, the values grow to the new ones, a whole radius in a second; what has to shrink does so at
    // once.
    void setLength(int value1, int value2, int value3, int value4, int value5, bool animate, bool fromZero);
    // Hears the values in every frame of an animation.
    void setPropCall(std::function<void(std::vector<float>)> function) { m_changed = std::move(function); }

    void update(float dt) override;
    void draw(engine::Renderer& renderer) override;

private:
    struct Axis {
        float maximum = 0;
        float target = 0;
        float value = 0;
        engine::Vec2 end;  // at the maximum
        engine::Vec2 targetPoint;
        engine::Vec2 point;
    };
    std::array<Axis, 5> m_axes;
    int m_frames = 0;  // of an animation
    int m_frame = 0;
    bool m_animating = false;
    bool m_hasValues = false;
    std::function<void(std::vector<float>)> m_changed;
};
