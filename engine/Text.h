#pragma once

#include <map>
#include <string>

#include "engine/Font.h"
#include "engine/Widget.h"

namespace engine {

// Whatever shows words of its own: texts, digits, buttons with a title, inputs.
class TextHolder {
public:
    virtual ~TextHolder() = default;
    virtual void setString(const std::string& utf8) = 0;
    virtual const std::string& getString() const = 0;
};

// Written text. Its size is right immediately after every change, also while hidden and before any draw.
class Text : public Widget, public TextHolder {
public:
    static Text* create() { return make<Text>(); }
    static Text* create(const std::string& utf8, const std::string& font = "", float size = 0);
    bool init() override;

    void setString(const std::string& utf8) override;
    const std::string& getString() const override { return m_text; }
    void setFontName(const std::string& font);
    const std::string& getFontName() const { return m_style.font; }
    void setFontSize(float size);
    float getFontSize() const { return m_style.size; }
    void setTextColor(Color3B color) { setColor(color); }
    void setHorizontalAlignment(HAlign align);
    void setVerticalAlignment(VAlign align);
    HAlign getHorizontalAlignment() const { return m_style.horizontal; }
    VAlign getVerticalAlignment() const { return m_style.vertical; }
    // Wraps at the width; a height of 0 grows with the text. Size 0, 0 ends wrapping.
    void setTextArea(Size box);
    Size getTextArea() const { return m_style.box; }
    void setOutline(Color4B color, int width);  // width 0: none
    // The written text's own size, without the box.
    Size getTextSize() const { return m_layout.size; }
    int getLineCount() const { return int(m_layout.lines.size()); }
    // For text cursors: the lower left of the letter that starts at a byte, and the letter at a point.
    Vec2 getLetterPosition(size_t byte) const;
    size_t getLetterAt(Vec2 point) const;
    float getLineHeight() const { return m_font->getLineHeight(); }
    // Grows a little while it is held down.
    void setGrowsWhenPressed(bool on) { m_growsWhenPressed = on; }

    void setContentSize(Size size) override;  // the same as setTextArea
    void draw(Renderer& renderer) override;

protected:
    Widget* createEmpty() const override { return Text::create(); }
    void copySpecialFrom(const Widget* other) override;
    void copySizeFrom(const Widget* other) override;
    void onPressedChanged(bool pressed) override;

private:
    void arrange();

    std::string m_text;
    TextStyle m_style;
    Ref<Font> m_font;  // null until it is looked for
    TextLayout m_layout;
    unsigned m_epoch = 0;  // of the fonts, when the layout was made
    Color4B m_outline{0, 0, 0, 0};
    int m_outlineWidth = 0;
    bool m_growsWhenPressed = false;
    Vec2 m_restingScale;
};

class BitmapFont;

// Text written with pictures for letters: digits, ranks, whole words. Fonts are ".fnt" files:
// docs/bitmap-fonts.md. Letters without a picture are skipped; without a font nothing shows.
class BitmapText : public Widget, public TextHolder {
public:
    static BitmapText* create() { return make<BitmapText>(); }
    static BitmapText* create(const std::string& text, const std::string& fntFile);
    BitmapText();
    ~BitmapText() override;
    bool init() override;

    void setString(const std::string& utf8) override;
    const std::string& getString() const override { return m_text; }
    bool setFntFile(const std::string& file);
    const std::string& getFntFile() const { return m_file; }
    void setContentSize(Size size) override {}  // always as large as its text
    void draw(Renderer& renderer) override;

protected:
    Widget* createEmpty() const override { return BitmapText::create(); }
    void copySpecialFrom(const Widget* other) override;

private:
    void arrange();

    std::string m_text;
    std::string m_file;
    std::vector<Glyph> m_glyphs;
    Ref<BitmapFont> m_font;
};

}  // namespace engine
