/*
 * Draws a texture, or a piece of one, as a single quad or as up to nine when it is sliced for
 * stretching. Whatever sets the picture ends in showPiece, which notes the piece, its corner in
 * the untrimmed picture and that picture's size. When drawing, cut works out each axis on its own
 * with an Axis, combines the two into pieces, and drawPiece writes their vertices. A plain sprite
 * keeps its piece until something marks it stale or its pixel fit changes; a sliced one is cut
 * anew for each draw.
 */
#include "engine/Sprite.h"

#include "engine/Log.h"

namespace engine {

namespace {

// The picture along one axis: at which places of the content which of its pixels stand. Two lines for a plain
// picture, four when it is cut into three for stretching.
struct Axis {
    // Only the first `count` entries of both arrays are filled. Places rise; pixels fall after a
    // flip.
    int count = 2;
    float place[4];
    float pixel[4];  // within the piece that the texture holds

    // `corner` and `length` say where that piece lies in the original picture.
    void stretch(float corner, float length, float original, float size) {
        // A piece 60 long at corner 10 of an original of 100, shown at size 200, gets places 20
        // and 140 for pixels 0 and 60. An original of 0 gives an empty stretch, which Sprite::cut
        // skips.
        float scale = original > 0 ? size / original : 0;
        place[0] = corner * scale;
        place[1] = (corner + length) * scale;
        pixel[0] = 0;
        pixel[1] = length;
    }

    // Keeps what lies outside low..high of the original at its size.
    void slice(float corner, float length, float original, float size, float low, float high) {
        low = std::clamp(low, 0.0f, original);
        high = std::clamp(high, low, original);
        float borders = low + original - high;
        // Borders that do not fit shrink together. With an original of 90 cut at 30 and 60, size
        // 300 keeps borders of 30 and stretches the middle from 30 to 270; size 40 leaves 20 for
        // each border and nothing between.
        float scale = borders > size ? size / borders : 1;
        float start = low * scale, end = size - (original - high) * scale;
        // The first two cases also catch low == high, so the division is reached only with a line
        // strictly between them.
        auto stretched = [&](float line) {
            if (line <= low) return line * scale;
            if (line >= high) return size - (original - line) * scale;
            return start + (end - start) * (line - low) / (high - low);
        };
        count = 4;
        // A trimmed piece may begin behind a border: from 40 to 90 with low 30 and high 60 the
        // lines are 40, 40, 60 and 90, and the first column is empty.
        const float lines[] = {corner, std::clamp(low, corner, corner + length),
                               std::clamp(high, corner, corner + length), corner + length};
        for (int i = 0; i < 4; ++i) {
            place[i] = stretched(lines[i]);
            pixel[i] = lines[i] - corner;
        }
    }

    // Mirroring turns the order of the places round, so both arrays are reversed to let places
    // rise again with their own pixels: 20 and 140 of 200 become 60 and 180, with pixels 60 and 0.
    void flip(float size) {
        for (int i = 0; i < count; ++i)
            place[i] = size - place[i];
        std::reverse(place, place + count);
        std::reverse(pixel, pixel + count);
    }

    void cut(float low, float high) {
        // The loop writes over place and pixel, so it measures on a copy. Places 0 and 100 with
        // pixels 0 and 50, cut to 25..75, get pixels 12.5 and 37.5.
        Axis whole = *this;
        for (int i = 0; i < count; ++i) {
            place[i] = std::clamp(whole.place[i], low, high);
            for (int j = 0; j + 1 < count; ++j) {
                float from = whole.place[j], to = whole.place[j + 1];
                if (to <= from || place[i] < from || place[i] > to) continue;
                pixel[i] =
                    whole.pixel[j] + (whole.pixel[j + 1] - whole.pixel[j]) * (place[i] - from) / (to - from);
                break;
            }
        }
    }

    // Keeps half a pixel away from the piece's ends: between two pixels the card would mix in the neighbour.
    void keepInside() {
        // A flip may have put the larger pixel first. The margin is at most half the length, so a
        // piece thinner than one pixel shrinks to its middle and the clamp keeps valid bounds.
        float low = std::min(pixel[0], pixel[count - 1]), high = std::max(pixel[0], pixel[count - 1]);
        float margin = std::min(0.5f, (high - low) / 2);
        for (int i = 0; i < count; ++i)
            pixel[i] = std::clamp(pixel[i], low + margin, high - margin);
    }
};

bool isWhole(float value) {
    return std::abs(value - std::round(value)) < 0.01f;
}

}  // namespace

Sprite* Sprite::create(const std::string& file) {
    auto* sprite = make<Sprite>();
    return sprite && sprite->setTexture(file) ? sprite : nullptr;
}

Sprite* Sprite::createWithFrame(const std::string& frameName) {
    auto* sprite = make<Sprite>();
    return sprite && sprite->setFrame(frameName) ? sprite : nullptr;
}

Sprite* Sprite::createWithFrame(SpriteFrame* frame) {
    auto* sprite = make<Sprite>();
    return sprite && sprite->setFrame(frame) ? sprite : nullptr;
}

Sprite* Sprite::createWithTexture(Texture2D* texture) {
    auto* sprite = make<Sprite>();
    return sprite && sprite->setTexture(texture) ? sprite : nullptr;
}

Sprite* Sprite::createWithTexture(Texture2D* texture, Rect pixels) {
    Sprite* sprite = createWithTexture(texture);
    if (sprite) sprite->setTextureRect(pixels);
    return sprite;
}

bool Sprite::init() {
    setAnchorPoint({0.5f, 0.5f});
    return Node::init();
}

bool Sprite::setTexture(const std::string& file) {
    Texture2D* texture = TextureCache::get().load(file);
    return texture && setTexture(texture);
}

bool Sprite::setTexture(Texture2D* texture) {
    if (!texture) return false;
    m_texture = texture;
    m_frame = nullptr;
    showPiece(Rect({}, texture->getSize()), false, {}, texture->getSize());
    return true;
}

bool Sprite::setFrame(const std::string& frameName) {
    SpriteFrame* frame = SpriteFrames::get().find(frameName);
    // Remembers the names already reported, so a sprite that asks again and again logs one line.
    static std::set<std::string> told;
    if (!frame && told.insert(frameName).second)
        log("%s: no such frame in the sprite sheets", frameName.c_str());
    return frame && setFrame(frame);
}

bool Sprite::setFrame(SpriteFrame* frame) {
    if (!frame || !frame->texture) return false;
    m_texture = frame->texture;
    m_frame = frame;
    Size size = frame->rotated ? Size(frame->rect.height, frame->rect.width)
                               : Size(frame->rect.width, frame->rect.height);
    // The offset goes from the picture's centre to the piece's centre: 60 of 100 pixels with
    // offset 5 start at 20 + 5 = 25.
    Vec2 corner((frame->originalSize.width - size.width) / 2 + frame->offset.x,
                (frame->originalSize.height - size.height) / 2 + frame->offset.y);
    showPiece(frame->rect, frame->rotated, corner, frame->originalSize);
    return true;
}

void Sprite::copyPictureFrom(const Sprite* other) {
    m_texture = other->m_texture;
    m_frame = other->m_frame;
    m_insets = other->m_insets;
    m_blend = other->m_blend;
    m_shader = other->m_shader;
    m_flipX = other->m_flipX;
    m_flipY = other->m_flipY;
    showPiece(other->m_rect, other->m_rotated, other->m_corner, other->m_naturalSize);
    // Comes last because showPiece may switch slicing off when the sizes differ. The insets are
    // copied before it, as they belong to the new picture.
    m_nineSlice = other->m_nineSlice;
}

void Sprite::setTextureRect(Rect pixels) {
    showPiece(pixels, false, {}, {pixels.width, pixels.height});
}

void Sprite::showPiece(Rect rect, bool rotated, Vec2 corner, Size originalSize) {
    m_rect = rect;
    m_rotated = rotated;
    m_corner = corner;
    // Insets are measured on one picture: what takes its place with another size is stretched as a whole.
    if (m_insets.width > 0 && m_naturalSize != Size() && m_naturalSize != originalSize) m_nineSlice = false;
    m_naturalSize = originalSize;
    m_pieceStale = true;
    // Calls the Node's method, since the sprite's own would set m_ownSize and later pictures could
    // no longer bring their size along.
    if (!m_ownSize) Node::setContentSize(originalSize);
}

void Sprite::setContentSize(Size size) {
    m_ownSize = true;
    m_pieceStale = true;
    Node::setContentSize(size);
}

void Sprite::setFlipX(bool flip) {
    m_flipX = flip;
    m_pieceStale = true;
}
void Sprite::setFlipY(bool flip) {
    m_flipY = flip;
    m_pieceStale = true;
}

// The cached piece need not become stale: slicing does not use it, and a plain cut does not depend
// on the insets.
void Sprite::setNineSlice(bool on, Rect insets) {
    m_nineSlice = on;
    m_insets = insets;
}

void Sprite::draw(Renderer& renderer) {
    Color4B color(getDisplayedColor(), getDisplayedOpacity());
    const Transform& place = getWorldTransform();
    if (m_nineSlice) {
        drawPart(renderer, place, color, {0, 0, 1, 1});
        return;
    }
    if (!m_texture) return;
    bool exact = place.b == 0 && isPixelForPixel(renderer, place);
    // The fit is part of the cache's condition, because cut moves the texture edges inwards only
    // when pixels do not match. Moving the sprite by a fraction of a pixel can change it.
    if (m_pieceStale || exact != m_pieceExact) {
        Piece pieces[9];
        m_piece = cut({0, 0, 1, 1}, exact, pieces) ? pieces[0] : Piece();
        m_pieceStale = false;
        m_pieceExact = exact;
    }
    drawPiece(renderer, place, color, m_piece);
}

// `share` is a part of the sprite's box in fractions, so {0, 0, 0.5, 1} is the left half as seen,
// after any flip. The cached piece is not touched.
void Sprite::drawPart(Renderer& renderer, const Transform& place, Color4B color, Rect share) const {
    if (!m_texture) return;
    Piece pieces[9];
    int count = cut(share, isPixelForPixel(renderer, place), pieces);
    for (int i = 0; i < count; ++i)
        drawPiece(renderer, place, color, pieces[i]);
}

// True when one picture pixel covers one screen pixel: no turn, a scale of exactly 1, the natural
// size, and a position on whole pixels within 0.01.
bool Sprite::isPixelForPixel(const Renderer& renderer, const Transform& place) const {
    if (place.b != 0 || place.c != 0) return false;
    Vec2 scale = renderer.getPixelScale();
    return place.a * scale.x == 1 && place.d * scale.y == 1 && Node::getContentSize() == m_naturalSize &&
           isWhole(place.tx * scale.x) && isWhole(place.ty * scale.y);
}

int Sprite::cut(Rect share, bool exact, Piece pieces[9]) const {
    Size size = Node::getContentSize();
    Size piece = m_rotated ? Size(m_rect.height, m_rect.width) : Size(m_rect.width, m_rect.height);
    Axis x, y;
    if (m_nineSlice) {
        Rect inner = m_insets;
        if (inner.width <= 0 || inner.height <= 0)
            inner = {m_naturalSize.width / 3, m_naturalSize.height / 3, m_naturalSize.width / 3,
                     m_naturalSize.height / 3};
        x.slice(m_corner.x, piece.width, m_naturalSize.width, size.width, inner.x, inner.right());
        // Insets count y from the picture's top, places from its bottom. With height 90, y 10 and
        // inset height 50, low is 30 and high is 80.
        y.slice(m_corner.y, piece.height, m_naturalSize.height, size.height,
                m_naturalSize.height - inner.top(), m_naturalSize.height - inner.y);
    } else {
        x.stretch(m_corner.x, piece.width, m_naturalSize.width, size.width);
        y.stretch(m_corner.y, piece.height, m_naturalSize.height, size.height);
    }
    if (m_flipX) x.flip(size.width);
    if (m_flipY) y.flip(size.height);
    if (!(share == Rect(0, 0, 1, 1))) {
        x.cut(share.x * size.width, share.right() * size.width);
        y.cut(share.y * size.height, share.top() * size.height);
    }
    Size whole = m_texture->getSize();
    // No margin is needed when pixels match or the piece is as large as the texture; a repeating
    // texture needs its edges to join.
    if (!exact && !m_texture->isRepeat() && whole != Size(m_rect.width, m_rect.height)) {
        x.keepInside();
        y.keepInside();
    }

    // Repeating pictures scroll for hours: only the part behind the last full repeat counts.
    float left = std::fmod(m_rect.x, whole.width), top = std::fmod(m_rect.y, whole.height);
    // Pixels count from the bottom left of the upright picture, texture rows from the top, hence
    // the subtraction. In a rotated piece the picture's y runs along u and its x along v.
    auto texel = [&](int column, int row) {
        float u = m_rotated ? y.pixel[row] : x.pixel[column];
        float v = m_rotated ? x.pixel[column] : piece.height - y.pixel[row];
        return Vec2((left + u) / whole.width, (top + v) / whole.height);
    };
    int count = 0;
    for (int row = 0; row + 1 < y.count; ++row) {
        // Empty rows and columns, left by borders, trimming or a share, give no piece; at most 3
        // by 3 remain.
        if (y.place[row + 1] <= y.place[row]) continue;
        for (int column = 0; column + 1 < x.count; ++column) {
            if (x.place[column + 1] <= x.place[column]) continue;
            pieces[count++] = {{x.place[column], y.place[row], x.place[column + 1] - x.place[column],
                                y.place[row + 1] - y.place[row]},
                               {texel(column, row), texel(column + 1, row), texel(column, row + 1),
                                texel(column + 1, row + 1)}};
        }
    }
    return count;
}

void Sprite::drawPiece(Renderer& renderer, const Transform& place, Color4B color, const Piece& piece) const {
    Vec2 corner = place.apply({piece.place.x, piece.place.y});
    Vec2 right(place.a * piece.place.width, place.b * piece.place.width);
    Vec2 up(place.c * piece.place.height, place.d * piece.place.height);
    // Alpha 0 is skipped only with the default blend, as another one may still change the screen.
    if (!renderer.isVisible(corner, right, up) || (color.a == 0 && m_blend == Blend())) return;
    Vertex* vertex = renderer.beginQuad(m_texture, m_blend, m_shader);
    const Vec2* texel = piece.texel;
    vertex[0] = {corner.x, corner.y, texel[0].x, texel[0].y, color};
    vertex[1] = {corner.x + right.x, corner.y + right.y, texel[1].x, texel[1].y, color};
    vertex[2] = {corner.x + up.x, corner.y + up.y, texel[2].x, texel[2].y, color};
    vertex[3] = {corner.x + right.x + up.x, corner.y + right.y + up.y, texel[3].x, texel[3].y, color};
}

SpriteBatch* SpriteBatch::create(const std::string& file, int capacity) {
    return make<SpriteBatch>(file, capacity);
}

// A texture that cannot be loaded makes this fail before Node::init runs.
bool SpriteBatch::init(const std::string& file, int capacity) {
    m_texture = TextureCache::get().load(file);
    return m_texture && Node::init();
}

}  // namespace engine
