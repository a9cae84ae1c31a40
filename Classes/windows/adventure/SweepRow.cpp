#include "windows/adventure/SweepRow.h"

#include "engine/Actions.h"

using namespace engine;

void flyIn(const Form& row) {
    constexpr float kWay = 440, kSeconds = 0.3f;
    Widget* panel = row.find("Image_battle_list_panel");
    const Vec2 home = row.widget()->getMiddle();
    panel->setAnchorPoint({0.5f, 0.5f});
    panel->setPosition(home + Vec2(kWay, 0));
    panel->setScale(0);
    panel->runAction(spawn({easeBounceInOut(scaleTo(kSeconds, 1)), moveTo(kSeconds, home)}));
}
