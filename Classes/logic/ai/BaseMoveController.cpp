/*
 * Moves a fighter by the step of one frame, which is his speed divided by the battle's frame rate.
 * BaseMove takes a direction and turns him only for left and right, while BaseMoveTo heads for a
 * point and leaves his face alone. Both shorten the vertical part.
 */
#include "logic/ai/BaseMoveController.h"

#include "logic/fighters/FighterObject.h"
#include "logic/frame/BaseScene.h"

namespace {

constexpr float kVertical = 0.8f;  // the ground is seen from a slant

float getStep(const FighterObject& fighter) {
    return fighter.GetCommonProp(FighterObject::eProp_MoveSpeed) / battleFrameRate();
}

}  // namespace

void BaseMoveController::BaseMove(FighterObject& fighter, eDirecton direction) {
    const float step = getStep(fighter);
    engine::Vec2 way;
    switch (direction) {
        case eDirecton_Left:
            way.x = -step;
            fighter.SetFighterFace(FighterObject::eFighterFace_Left);
            break;
        case eDirecton_Right:
            way.x = step;
            fighter.SetFighterFace(FighterObject::eFighterFace_Right);
            break;
        case eDirecton_Up:
            // A step of 10 to the side is one of 8 up or down.
            way.y = kVertical * step;
            break;
        case eDirecton_Down:
            way.y = -kVertical * step;
            break;
        default:
            return;
    }
    fighter.setPosition(fighter.getPosition() + way);
}

void BaseMoveController::BaseMoveTo(FighterObject& fighter, engine::Vec2 point) {
    const engine::Vec2 way = point - fighter.getPosition();
    const float distance = way.length();
    // He is there already, and the division below needs a length above zero.
    if (distance < 1e-6f) return;
    // The way is scaled to one step: (30, 40) is 50 long and with a step of 10 becomes (6, 8), of
    // which the height is then cut to 6.4.
    const engine::Vec2 step = way * (getStep(fighter) / distance);
    fighter.setPosition(fighter.getPosition() + engine::Vec2(step.x, kVertical * step.y));
}
