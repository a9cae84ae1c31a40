/*
 * Sets pieces of text and pictures into lines and shows them as one widget. The push methods and
 * clear only change the list of pieces and mark the layout stale; arrange then runs a Typesetter
 * over the list, which leaves runs of text, sprites, line count and widest line in the widget. A
 * stale layout is redone when a size or line count is asked for or the node is visited, so several
 * changes in a row cost one pass. Runs hold plain text until they are first drawn; pictures are
 * child sprites.
 */
#include "engine/RichText.h"

#include "engine/Text.h"

namespace engine {

namespace {

// The share of a picture that hangs below the line on which the letters stand.
constexpr float kPictureBelow = 0.2f;

// Rounds down: 128 times 128 gives 64, while 255 leaves the other value exactly as it was.
uint8_t multiply(uint8_t a, uint8_t b) {
    return uint8_t(a * b / 255);
}

}  // namespace

// Puts pieces one behind the other. Their heights are known only when a line is full: then they get their
// places, counted down from the top.
class RichText::Typesetter {
public:
    Typesetter(RichText& view) : m_view(view) {}

    // A pair \r\n counts as one break, as does a lone \r or \n. By itself "a\n" gives one line and
    // "a\n\nb" three, the middle one as high as this piece's font.
    void text(const Piece& piece) {
        Font* font = Font::get(piece.font, piece.size);
        m_blankHeight = font->getLineHeight();
        std::string_view text = piece.content;
        while (true) {
            size_t end = std::min(text.find_first_of("\r\n"), text.size());
            words(piece, font, text.substr(0, end));
            if (end == text.size()) return;
            bool isPair = text.substr(end, 2) == "\r\n";
            text.remove_prefix(end + (isPair ? 2 : 1));
            breakLine();
        }
    }

    void image(const Piece& piece) {
        Sprite* sprite = Sprite::create(piece.content);
        if (!sprite) return;
        Size size = sprite->getContentSize();
        // At the start of a line even a picture wider than the whole width stays, since another
        // break would only add a blank line.
        if (m_x > 0 && m_view.m_width > 0 && m_x + size.width > m_view.m_width) breakLine();
        sprite->setAnchorPoint({});
        sprite->setColor(piece.color);
        m_view.m_images.push_back({sprite, piece.opacity});
        m_view.addChild(sprite);
        m_line.push_back({-1, sprite, m_x, size.height * kPictureBelow});
        stretch(size.height * (1 - kPictureBelow), size.height * kPictureBelow);
        m_x += size.width;
    }

    // Heights count downwards from 0 at the top. With 16 above and 4 below, the first baseline is
    // at -16 and the second at -36, and the height grows to 20, then 40.
    void breakLine() {
        if (m_line.empty()) m_above = m_blankHeight > 0 ? m_blankHeight : Font::get("", 0)->getLineHeight();
        float baseline = -m_height - m_above;
        for (const Placed& placed : m_line)
            place(placed, baseline);
        m_height += m_above + m_below;
        m_widest = std::max(m_widest, m_x);
        ++m_lines;
        m_line.clear();
        m_x = m_above = m_below = 0;
    }

    // Pieces that left no line, such as a single empty text, still get a blank one; without pieces
    // the height stays 0.
    void finish() {
        if (!m_line.empty() || (m_lines == 0 && !m_view.m_pieces.empty())) breakLine();
        // From here on from the lower-left corner.
        for (Run& run : m_view.m_runs)
            run.box.y += m_height;
        for (Image& image : m_view.m_images)
            image.sprite->setPositionY(image.sprite->getPositionY() + m_height);
        m_view.m_widestLine = m_widest;
        m_view.m_lines = m_lines;
    }

    float height() const { return m_height; }

private:
    struct Placed {
        int run;  // -1: a picture
        Sprite* sprite;
        float x;
        float below;
    };

    void stretch(float above, float below) {
        m_above = std::max(m_above, above);
        m_below = std::max(m_below, below);
    }

    void words(const Piece& piece, Font* font, std::string_view text) {
        while (!text.empty()) {
            size_t length = text.size();
            // The loop relies on fit taking at least one byte when the line is empty (m_x is 0); a
            // 0 there would break lines without end. Elsewhere 0 just moves the text to the next
            // line.
            if (m_view.m_width > 0) length = font->fit(text, m_view.m_width - m_x, m_x == 0);
            if (length > 0) letters(piece, font, text.substr(0, length), length < text.size());
            text.remove_prefix(length);
            if (!text.empty()) breakLine();
        }
    }

    void letters(const Piece& piece, Font* font, std::string_view text, bool endsLine) {
        // Spaces go only where wrapping ends the line. At the end of a piece they stay, because
        // the next piece may follow on the same line.
        while (endsLine && !text.empty() && text.back() == ' ')
            text.remove_suffix(1);
        const Size size(font->measure(text), font->getLineHeight());
        float below = font->getLineHeight() - font->getAscent();
        // An index and not a pointer, since m_runs may move its elements as it grows.
        m_line.push_back({int(m_view.m_runs.size()), nullptr, m_x, below});
        m_view.m_runs.push_back({Color4B(piece.color, piece.opacity), font, std::string(text), {{}, size}});
        stretch(font->getAscent(), below);
        m_x += size.width;
    }

    void place(const Placed& placed, float baseline) {
        // Rounds to whole pixels: at 2 pixels per point, 10.3 becomes 21 / 2 = 10.5.
        float grid = Font::pixelsPerPoint();
        float x = std::round(placed.x * grid) / grid;
        float y = std::round((baseline - placed.below) * grid) / grid;
        if (placed.sprite) {
            placed.sprite->setPosition(x, y);
            return;
        }
        Rect& box = m_view.m_runs[size_t(placed.run)].box;
        box.x = x;
        box.y = y;
    }

    RichText& m_view;
    std::vector<Placed> m_line;
    float m_x = 0;
    float m_above = 0;
    float m_below = 0;
    float m_blankHeight = 0;
    float m_height = 0;
    float m_widest = 0;
    int m_lines = 0;
};

bool RichText::init() {
    setAnchorPoint({0.5f, 0.5f});
    return Widget::init();
}

void RichText::pushText(int tag, Color3B color, uint8_t opacity, const std::string& utf8,
                        const std::string& font, float size) {
    m_pieces.push_back({Piece::Kind::Text, tag, color, opacity, utf8, font, size});
    m_stale = true;
}

void RichText::pushImage(int tag, Color3B color, uint8_t opacity, const std::string& file) {
    m_pieces.push_back({Piece::Kind::Image, tag, color, opacity, file, "", 0});
    m_stale = true;
}

// The node is not kept or shown; the piece only ends the current line.
void RichText::pushCustomNode(int tag, Color3B color, uint8_t opacity, Node*) {
    m_pieces.push_back({Piece::Kind::Break, tag, color, opacity, "", "", 0});
    m_stale = true;
}

void RichText::clear() {
    m_pieces.clear();
    m_stale = true;
}

void RichText::arrange() {
    // Cleared first, so that getContentSize, if called during the work below, does not start
    // arrange again.
    m_stale = false;
    m_epoch = Font::epoch();
    m_runs.clear();
    std::vector<Image> images;
    images.swap(m_images);
    for (const Image& image : images)
        removeChild(image.sprite);

    Typesetter typesetter(*this);
    for (const Piece& piece : m_pieces) {
        if (piece.kind == Piece::Kind::Text) typesetter.text(piece);
        if (piece.kind == Piece::Kind::Image) typesetter.image(piece);
        if (piece.kind == Piece::Kind::Break) typesetter.breakLine();
    }
    typesetter.finish();
    // The base method, because the one of this class would take the width as a wrapping width and
    // call arrange without end.
    Widget::setContentSize({m_width > 0 ? m_width : m_widestLine, typesetter.height()});
    onDisplayedColorChanged();
}

float RichText::getWidestLine() {
    if (m_stale) arrange();
    return m_widestLine;
}

int RichText::getLineCount() {
    if (m_stale) arrange();
    return m_lines;
}

// Only the width counts, and 0 or less means no wrapping; the height always follows from the
// lines.
void RichText::setContentSize(Size size) {
    m_width = std::max(0.0f, size.width);
    arrange();
}

Size RichText::getContentSize() const {
    // Measuring is what makes it ready: for callers nothing changes.
    if (m_stale) const_cast<RichText*>(this)->arrange();
    return Widget::getContentSize();
}

void RichText::visit(Renderer& renderer) {
    // Drawn runs have given up their text, so after a change of font epoch they can only be
    // rebuilt from the pieces. A hidden node waits until it is visible.
    if (m_stale || (isVisible() && m_epoch != Font::epoch())) arrange();
    Widget::visit(renderer);
}

void RichText::draw(Renderer& renderer) {
    uint8_t opacity = getDisplayedOpacity();
    if (opacity == 0 || !canBeSeen(renderer, 0)) return;
    const Transform& world = getWorldTransform();
    for (Run& run : m_runs) {
        const Rect& box = run.box;
        const float around = box.height / 2;  // letters may reach beyond their line
        const Vec2 corner = world.apply({box.x - around, box.y - around});
        if (!renderer.isVisible(corner, world.apply({box.right() + around, box.y - around}) - corner,
                                world.apply({box.x - around, box.top() + around}) - corner))
            continue;
        if (!run.text.empty()) drawLetters(run);
        Color4B color = run.color;
        color.a = multiply(color.a, opacity);
        drawGlyphs(renderer, world, run.glyphs, color);
    }
}

void RichText::drawLetters(Run& run) {
    TextStyle style;
    style.horizontal = HAlign::Left;
    // Emptying the text marks the run as done, so the shift by the box below happens once; it
    // needs the final places that finish has set.
    run.glyphs = run.font->layout(std::exchange(run.text, {}), style).glyphs;
    for (Glyph& glyph : run.glyphs) {
        glyph.place.x += run.box.x;
        glyph.place.y += run.box.y;
    }
}

bool RichText::isOwnPart(const Node* child) const {
    for (const Image& image : m_images)
        if (image.sprite == child) return true;
    return false;
}

void RichText::onDisplayedColorChanged() {
    // With cascading, the sprites get this node's opacity from their parent; multiplying it in
    // here too would turn 128 into about 64.
    uint8_t opacity = isCascadeOpacity() ? 255 : getDisplayedOpacity();
    for (const Image& image : m_images)
        image.sprite->setOpacity(multiply(image.opacity, opacity));
}

void RichText::copySizeFrom(const Widget* other) {
    // A text without an area never wraps: nor does what replaces it.
    auto* text = dynamic_cast<const Text*>(other);
    auto* rich = dynamic_cast<const RichText*>(other);
    // Takes the wrapping width of another RichText, not its content size: that may be just its
    // widest line and would make unwrapped text wrap.
    setContentSize({text   ? text->getTextArea().width
                    : rich ? rich->m_width
                           : other->getContentSize().width,
                    0});
}

void RichText::copySpecialFrom(const Widget* other) {
    auto* rich = dynamic_cast<const RichText*>(other);
    if (!rich) return;
    // Only the pieces are copied; arrange makes this widget's own runs and sprites, wrapped at its
    // own width.
    m_pieces = rich->m_pieces;
    arrange();
}

}  // namespace engine
