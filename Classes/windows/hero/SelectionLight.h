#pragma once

#include "engine/Widget.h"

// The light around whatever is selected in a window: one at a time.
class SelectionLight {
public:
    void show(engine::Widget* place, int order = 2);
    void hide();

private:
    engine::Weak<engine::Node> m_light;
};
