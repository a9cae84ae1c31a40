#pragma once

#include <string>

#include "engine/Utf8.h"

// Whether a name shows nothing: people and corps need one that can be read.
inline bool isBlank(const std::string& name) {
    const auto isSpace = [](char32_t letter) {
        return letter <= ' ' || (letter >= 0x7F && letter <= 0xA0) || (letter >= 0x2000 && letter < 0x2010) ||
               letter == 0x3000;
    };
    for (size_t at = 0; char32_t letter = engine::utf8::next(name, at);)
        if (!isSpace(letter)) return false;
    return true;
}
