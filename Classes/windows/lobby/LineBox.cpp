/*
 * Builds a white single-line input with the shared frame, and a ready one of 404 by 38 for at most
 * 18 characters.
 */
#include "windows/lobby/LineBox.h"

engine::EditBox* createLineBox(engine::Size size, int mostCharacters) {
    auto* frame = engine::Sprite::create("ql_resource/image/diban_chuangjian_03.png");
    auto* box = engine::EditBox::create(size, frame);
    box->setMaxLength(mostCharacters);
    box->setInputMode(engine::EditBox::InputMode::SingleLine);
    box->setReturnType(engine::EditBox::ReturnType::Done);
    box->setFontColor({255, 255, 255});
    return box;
}

engine::EditBox* addLineBox(engine::Widget* place) {
    constexpr int kMostCharacters = 18;
    auto* box = createLineBox({404, 38}, kMostCharacters);
    // With the anchor in its centre, the middle of the place becomes the middle of the box.
    box->setAnchorPoint({0.5f, 0.5f});
    box->setPosition(place->getMiddle());
    place->addChild(box);
    return box;
}
