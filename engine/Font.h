#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"
#include "engine/Texture2D.h"

namespace engine {

class Renderer;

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
    struct Line {
        size_t start = 0;  // in the text's bytes
        size_t length = 0;
        float width = 0;
        Vec2 corner;  // its lower left
    };
    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    Size size;
    float widestLine = 0;
};

// For nodes that show text. `transform` takes the text's lower-left corner into the world. Upright text of
// natural size is moved onto whole pixels.
void drawGlyphs(Renderer& renderer, const Transform& transform, const std::vector<Glyph>& glyphs,
                Color4B color);

// One font file in one size, with its letters on shared pages so that a screen full of text is a few calls.
// Works without a drawing context.
class Font : public Object {
public:
    // Never null: falls back to the default font, then to a font of the system.
    static Font* get(const std::string& name, float size);
    ~Font() override;

    // Width of UTF-8 text on one line. A broken last character is skipped.
    float measure(std::string_view text) const;
    float getLineHeight() const;
    float getAscent() const;
    // Breaks at "\n", a bare "\r", and where the box's width ends (between words, or between any two letters
    // of scripts without blanks).
    TextLayout layout(std::string_view text, const TextStyle& style);
    // Where a line has to break so that it is no wider than `width`: the bytes that fit, at least one
    // character. Within a line that has something on it already (`lineStart` false) nothing may fit: 0.
    size_t fit(std::string_view text, float width, bool lineStart = true) const;

    // Letters are drawn anew, and every earlier layout is out of date, when the window's size changes and
    // when there are too many of them: then this number changes. It never does so within a frame. Whoever
    // draws a layout compares it first.
    static unsigned epoch();
    // Pixels of the window for one design point, as letters are drawn for them.
    static float pixelsPerPoint();

private:
    Font();
    static Font* open(const std::string& path, int size);
    struct Impl;
    std::unique_ptr<Impl> m_impl;
};

}  // namespace engine
