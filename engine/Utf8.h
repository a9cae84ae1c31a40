#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Reading UTF-8 that may be broken: tables and players cut texts at any byte.
namespace engine::utf8 {

// The letter that starts at `at`, which moves behind it. Broken bytes are skipped; 0 at the end of the text.
inline char32_t next(std::string_view text, size_t& at) {
    while (at < text.size()) {
        uint8_t first = uint8_t(text[at++]);
        if (first > 0 && first < 0x80) return first;
        if (first < 0xC2 || first > 0xF4) continue;
        int missing = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        char32_t letter = first & (0x3F >> missing);
        for (; missing > 0 && at < text.size() && (uint8_t(text[at]) & 0xC0) == 0x80; --missing)
            letter = letter << 6 | (uint8_t(text[at++]) & 0x3F);
        if (missing == 0) return letter;
    }
    return 0;
}

inline int count(std::string_view text) {
    int letters = 0;
    for (size_t at = 0; next(text, at);)
        ++letters;
    return letters;
}

// Where the letter before `at` starts.
inline size_t before(std::string_view text, size_t at) {
    size_t start = 0;
    for (size_t i = 0, letter = 0; next(text, i) && letter < at; letter = i)
        start = letter;
    return start;
}

}  // namespace engine::utf8
