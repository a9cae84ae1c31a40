#pragma once

#include "engine/Node.h"

// Celebrates that the player's power has risen: an effect with the number in it flies over the screen.
class WidgetFightPowerTip : public engine::Node {
public:
    static void ShowTip(int power);  // by how much; 0 and less show nothing

private:
    static engine::Weak<WidgetFightPowerTip> ms_pInstance;  // while an effect is in flight
};
