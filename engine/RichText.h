#pragma once

#include <string>
#include <vector>

#include "engine/Font.h"
#include "engine/Widget.h"

namespace engine {

// A text made of pieces with looks of their own, and pictures. Pieces are never parsed: what players write
// shows as it stands. The width stays, the height follows the text; width 0 never wraps.
class RichText : public Widget {
public:
    static RichText* create() { return make<RichText>(); }
    bool init() override;

    void pushText(int tag, Color3B color, uint8_t opacity, const std::string& utf8, const std::string& font,
                  float size);
    void pushImage(int tag, Color3B color, uint8_t opacity, const std::string& file);
    // Starts a new line and shows nothing.
    void pushCustomNode(int tag, Color3B color, uint8_t opacity, Node* node);
    void clear();

    // Arranges the pieces; sizes are valid afterwards. Done by itself before drawing and measuring.
    void arrange();
    float getContentHeight() { return getContentSize().height; }
    float getWidestLine();
    int getLineCount();

    void setContentSize(Size size) override;  // only the width counts
    Size getContentSize() const override;
    void visit(Renderer& renderer) override;
    void draw(Renderer& renderer) override;

protected:
    Widget* createEmpty() const override { return RichText::create(); }
    void copySpecialFrom(const Widget* other) override;
    void copySizeFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override;
    void onDisplayedColorChanged() override;

private:
    struct Piece {
        enum class Kind { Text, Image, Break } kind = Kind::Text;
        int tag = 0;
        Color3B color;
        uint8_t opacity = 255;
        std::string content;  // the text, or the picture's file
        std::string font;
        float size = 0;
    };
    // Its letters are drawn when it is seen for the first time: a long text may have more than fit into
    // memory.
    struct Run {
        Color4B color;
        Ref<Font> font;
        std::string text;  // until then
        Rect box;
        std::vector<Glyph> glyphs = {};
    };
    struct Image {
        Ref<Sprite> sprite;
        uint8_t opacity;
    };
    class Typesetter;
    static void drawLetters(Run& run);

    std::vector<Piece> m_pieces;
    std::vector<Run> m_runs;
    std::vector<Image> m_images;
    float m_width = 0;
    float m_widestLine = 0;
    int m_lines = 0;
    unsigned m_epoch = 0;  // of the fonts, when the pieces were arranged
    bool m_stale = false;
};

}  // namespace engine
