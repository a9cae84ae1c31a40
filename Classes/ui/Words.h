#pragma once

#include <string>

#include "state/Texts.h"

// What the game says to the player: a text, or the id of one in the language table. For parameters, so that
// callers need not look texts up: WidgetTip::ShowTip(120).
struct Words {
    Words(int langId) : text(langText(langId)) {}
    Words(const std::string& text) : text(text) {}
    Words(const char* text) : text(text ? text : "") {}

    std::string text;
};
