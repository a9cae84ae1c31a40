/*
 * Two widgets that show a string, one with fonts of a chosen size, the other with bitmap fonts.
 * Both turn the string into placed glyphs in arrange(), which also sets the content size, and
 * draw() sends these glyphs to the renderer. Text notes Font::epoch() with its layout as well;
 * once that has moved on, the stored glyphs are out of date and draw() arranges them again before
 * using them.
 */
#include "engine/Text.h"

#include "engine/BitmapFont.h"
#include "engine/Director.h"
#include "engine/Renderer.h"
#include "engine/Utf8.h"

namespace engine {

namespace {

constexpr float kGrownBy = 1.1f;

// What is not bright is a darker grey of the same lightness.
Color4B lookOf(const Widget& widget) {
    Color3B color = widget.getDisplayedColor();
    if (!widget.isBright()) {
        // Whole numbers, from left to right: white gives 255 * 2 / 3 = 170, pure red 76 * 2 / 3 =
        // 50.
        auto grey = uint8_t((color.r * 30 + color.g * 59 + color.b * 11) / 100 * 2 / 3);
        color = {grey, grey, grey};
    }
    return {color, widget.getDisplayedOpacity()};
}

}  // namespace

Text* Text::create(const std::string& utf8, const std::string& font, float size) {
    Text* text = create();
    text->m_style.font = font;
    if (size > 0) text->m_style.size = size;
    text->m_font = nullptr;
    text->setString(utf8);
    return text;
}

bool Text::init() {
    setAnchorPoint({0.5f, 0.5f});
    m_style.size = Director::get().getDefaultFontSize();
    arrange();
    return Widget::init();
}

void Text::setString(const std::string& utf8) {
    if (utf8 == m_text && m_epoch == Font::epoch()) return;
    m_text = utf8;
    arrange();
}

void Text::setFontName(const std::string& font) {
    m_style.font = font;
    // arrange() looks a font up only when there is none, so the old one has to go.
    m_font = nullptr;
    arrange();
}

void Text::setFontSize(float size) {
    m_style.size = size > 0 ? size : Director::get().getDefaultFontSize();
    m_font = nullptr;
    arrange();
}

void Text::setHorizontalAlignment(HAlign align) {
    m_style.horizontal = align;
    arrange();
}

void Text::setVerticalAlignment(VAlign align) {
    m_style.vertical = align;
    arrange();
}

void Text::setTextArea(Size box) {
    m_style.box = {std::max(0.0f, box.width), std::max(0.0f, box.height)};
    arrange();
}

void Text::setContentSize(Size size) {
    setTextArea(size);
}

void Text::setOutline(Color4B color, int width) {
    m_outline = color;
    m_outlineWidth = std::max(0, width);
}

void Text::arrange() {
    if (!m_font) m_font = Font::get(m_style.font, m_style.size);
    m_layout = m_font->layout(m_text, m_style);
    m_epoch = Font::epoch();
    Size box = m_style.box;
    // A side of the box that is 0 fits the text: a box of 200 by 0 around a layout of 150 by 40
    // gives 200 by 40. The base class is named outright, as Text's own setContentSize() leads back
    // here and would never end.
    Widget::setContentSize({box.width > 0 ? box.width : m_layout.size.width,
                            box.height > 0 ? box.height : m_layout.size.height});
}

Vec2 Text::getLetterPosition(size_t byte) const {
    // Takes the last line that starts at or before `byte`, which relies on lines in ascending
    // order and on a layout with at least one line.
    const TextLayout::Line* line = &m_layout.lines.front();
    for (const TextLayout::Line& next : m_layout.lines)
        if (next.start <= byte) line = &next;
    std::string_view before = std::string_view(m_text).substr(line->start, byte - line->start);
    return line->corner + Vec2(m_font->measure(before), 0);
}

size_t Text::getLetterAt(Vec2 point) const {
    const TextLayout::Line* line = &m_layout.lines.front();
    for (const TextLayout::Line& next : m_layout.lines)
        if (next.corner.y + getLineHeight() > point.y) line = &next;
    std::string_view text = std::string_view(m_text).substr(0, line->start + line->length);
    float x = line->corner.x;
    for (size_t byte = line->start; byte < text.size();) {
        size_t end = byte;
        utf8::next(text, end);
        float width = m_font->measure(text.substr(byte, end - byte));
        // The nearer gap wins: for a letter from 10 to 18, x = 13 gives its own start and x = 14
        // goes on to the next.
        if (point.x < x + width / 2) return byte;
        x += width;
        byte = end;
    }
    return text.size();
}

void Text::draw(Renderer& renderer) {
    if (m_text.empty() || getDisplayedOpacity() == 0) return;
    if (!canBeSeen(renderer, m_style.size / 2)) return;
    // Comes before the world transform is taken, as a new content size can shift what the anchor
    // point refers to.
    if (m_epoch != Font::epoch()) arrange();
    const Transform& world = getWorldTransform();
    Color4B color = lookOf(*this);
    if (m_outlineWidth > 0) {
        Color4B outline = m_outline;
        outline.a = uint8_t(outline.a * color.a / 255);
        for (int x = -1; x <= 1; ++x) {
            for (int y = -1; y <= 1; ++y) {
                if (x == 0 && y == 0) continue;
                // Diagonal copies go 0.7 of the way on both axes: for a width of 10 that is 7 and
                // 7, about 9.9 away and so nearly as far as the straight ones.
                float way = x && y ? m_outlineWidth * 0.7f : float(m_outlineWidth);
                drawGlyphs(renderer, world * Transform{1, 0, 0, 1, x * way, y * way}, m_layout.glyphs,
                           outline);
            }
        }
    }
    drawGlyphs(renderer, world, m_layout.glyphs, color);
}

void Text::onPressedChanged(bool pressed) {
    if (!m_growsWhenPressed) return;
    if (pressed) {
        // Release restores this very scale instead of dividing by kGrownBy, so rounding does not
        // add up. A scale set while pressed is lost.
        m_restingScale = {getScaleX(), getScaleY()};
        setScale(m_restingScale.x * kGrownBy, m_restingScale.y * kGrownBy);
    } else {
        setScale(m_restingScale.x, m_restingScale.y);
    }
}

void Text::copySizeFrom(const Widget* other) {
    auto* text = dynamic_cast<const Text*>(other);
    // Another Text hands over its box, not its content size; otherwise a text that sets its own
    // size would turn into one with a fixed box.
    setTextArea(text ? text->m_style.box : other->getContentSize());
}

void Text::copySpecialFrom(const Widget* other) {
    auto* text = dynamic_cast<const Text*>(other);
    if (!text) return;
    m_style = text->m_style;
    m_font = text->m_font;
    m_outline = text->m_outline;
    m_outlineWidth = text->m_outlineWidth;
    m_growsWhenPressed = text->m_growsWhenPressed;
    m_text = text->m_text;
    arrange();
}

// BitmapText

BitmapText::BitmapText() = default;
BitmapText::~BitmapText() = default;

BitmapText* BitmapText::create(const std::string& text, const std::string& fntFile) {
    BitmapText* result = create();
    // Set first, so that the layout made by setFntFile() has the text. If the file cannot be
    // loaded, the result is still returned, but has no font and draws nothing.
    result->m_text = text;
    result->setFntFile(fntFile);
    return result;
}

bool BitmapText::init() {
    setAnchorPoint({0.5f, 0.5f});
    return Widget::init();
}

void BitmapText::setString(const std::string& utf8) {
    m_text = utf8;
    arrange();
}

bool BitmapText::setFntFile(const std::string& file) {
    Ref<BitmapFont> font = BitmapFont::load(file);
    if (!font) return false;
    m_font = font;
    m_file = file;
    arrange();
    return true;
}

void BitmapText::arrange() {
    m_glyphs.clear();
    if (!m_font) {
        Widget::setContentSize({});
        return;
    }
    m_glyphs.reserve(m_text.size());
    float width = 0;
    for (size_t at = 0; char32_t code = utf8::next(m_text, at);) {
        const BitmapFont::Letter* letter = m_font->find(code);
        if (!letter) continue;
        // Spacing goes between letters: two with an advance of 10 and a spacing of 2 make 22, the
        // second shifted by 12. Letters that the font lacks were skipped above and take no room.
        if (width > 0) width += m_font->spacing;
        Glyph glyph = letter->glyph;
        glyph.place.x += width;
        m_glyphs.push_back(glyph);
        width += letter->advance;
    }
    Widget::setContentSize({width, m_font->height});
}

void BitmapText::draw(Renderer& renderer) {
    if (m_glyphs.empty() || !canBeSeen(renderer, 0)) return;
    drawGlyphs(renderer, getWorldTransform(), m_glyphs, lookOf(*this));
}

void BitmapText::copySpecialFrom(const Widget* other) {
    auto* text = dynamic_cast<const BitmapText*>(other);
    if (!text) return;
    m_font = text->m_font;
    m_file = text->m_file;
    m_text = text->m_text;
    arrange();
}

}  // namespace engine
