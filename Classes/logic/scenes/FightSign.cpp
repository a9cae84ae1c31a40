/*
 * Builds the opening sign of a fight and centres it in the window; a failed read is passed on as
 * null.
 */
#include "logic/scenes/FightSign.h"

#include "engine/Director.h"
#include "engine/EffectFile.h"

engine::Node* createFightSign() {
    engine::EffectNode* sign = engine::EffectReader("ql_resource/effect/image/")
                                   .read("ql_resource/effect/ui/ui_zhandoukaishi_01.effect");
    const engine::Size window = engine::Director::get().getWinSize();
    if (sign) sign->setPosition(window.width / 2, window.height / 2);
    return sign;
}
