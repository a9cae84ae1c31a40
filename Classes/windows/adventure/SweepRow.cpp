/*
 * Puts a row's panel at the right with scale 0, then lets it grow and move at once.
 */
#include "windows/adventure/SweepRow.h"

#include "engine/Actions.h"

using namespace engine;

void flyIn(const Form& row) {
    constexpr float kSeconds = 0.3f;
    Widget* panel = row.find("Image_battle_list_panel");
    panel->setPosition(660, 60);
    panel->setScale(0);
    panel->runAction(spawn({easeBounceInOut(scaleTo(kSeconds, 1)), moveTo(kSeconds, {220, 60})}));
}
