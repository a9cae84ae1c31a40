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

    void pushText(int tag, Color3B color, uint8_t opacity, const std::string& utf8, const std::string& font,
                  float size);
    void pushImage(int tag, Color3B color, uint8_t opacity, const std::string& file);
    // Starts a new line and shows nothing.
    void pushCustomNode(int tag, Color3B color, uint8_t opacity, Node* node);
    void clear();

    // Arranges the pieces; sizes are valid afterwards. Done by itself before drawing.
    void arrange();
    float getContentHeight();
    float getWidestLine();
    int getLineCount();

    void setContentSize(Size size) override;  // only the width counts
    Size getContentSize() const override;
    void visit(Renderer& renderer) override;

protected:
    Widget* createEmpty() const override { return RichText::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return true; }

private:
    struct Piece {
        enum class Kind { Text, Image, Break } kind;
        int tag;
        Color3B color;
        uint8_t opacity;
        std::string content;  // the text, or the picture's file
        std::string font;
        float size;
    };
    std::vector<Piece> m_pieces;
    float m_width = 0;
    float m_widestLine = 0;
    int m_lines = 0;
    bool m_stale = false;
};

}  // namespace engine
