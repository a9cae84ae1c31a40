#pragma once

#include <string>
#include <vector>

#include "engine/Text.h"
#include "engine/Widget.h"

// A building of the lobby's town. Its own picture is hidden: an effect stands for it, another one shows while
// a finger is on it, and its name lights up. A lock hangs before it while none of its functions is open.
struct ButtonItem {
    engine::Widget* button = nullptr;
    engine::Node* normalEffect = nullptr;
    engine::Node* pressedEffect = nullptr;
    engine::Widget* labelPlate = nullptr;
    engine::ImageView* labelPlateOn = nullptr;
    engine::Text* labelText = nullptr;
    engine::Node* doubleMark = nullptr;  // rewards are doubled at the moment
    engine::ImageView* lock = nullptr;
    bool masked = false;
    bool hidesWhenPressed = false;  // the effect at rest, while the other one shows

    // Where effects stand on it: -1 is the middle.
    void addLabelOn();
    void applyBtnEffect(int normalId, int pressedId, engine::Vec2 position = {-1, -1});
    void addBuildMask(const std::string& picture);
    void removeBuildMask();
    // A decoration of its own, playing. Null for an unknown id.
    engine::Node* addEffect(int effectId, engine::Vec2 position = {-1, -1}) const;
    void showPressed(bool pressed) const;
    void lightName(bool pressed) const;  // a part of it

private:
    engine::Vec2 place(engine::Vec2 position) const;
};
