#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"
#include "engine/Texture2D.h"

namespace engine {

enum class HAlign { Left, Center, Right };
enum class VAlign { Top, Center, Bottom };

struct TextStyle {
    std::string font;  // a font file; anything else, or an unreadable file, is the default font
    float size = 20;
    HAlign horizontal = HAlign::Center;
    VAlign vertical = VAlign::Top;
    Size box;  // width 0 never wraps, height 0 grows with the text; longer text is cut at the box
};

// A letter's picture in a font page and where it stands, from the text's lower-left corner.
struct Glyph {
    Texture2D* page = nullptr;
    Rect uv;  // 0 to 1, from the page's top left
    Rect place;
};

struct TextLayout {
    std::vector<Glyph> glyphs;
    Size size;
    float widestLine = 0;
    int lines = 0;
};

// One font file in one size, with its letters on shared pages so that a screen full of text is a few calls.
// Works without a drawing context.
class Font : public Object {
public:
    // Never null: falls back to the default font, then to a font of the system.
    static Font* get(const std::string& name, float size);
    ~Font() override;

    // Width of UTF-8 text on one line. A broken last character is skipped.
    float measure(const std::string& text);
    float getLineHeight() const;
    float getAscent() const;
    // Breaks at "\n", a bare "\r", and where the box's width ends (between words, or between any two letters
    // of scripts without blanks).
    TextLayout layout(const std::string& text, const TextStyle& style);
    // Where a line has to break so that it is no wider than `width`: bytes that fit, at least one character.
    size_t fit(const std::string& text, float width);

private:
    Font();
    struct Impl;
    std::unique_ptr<Impl> m_impl;
};

}  // namespace engine
