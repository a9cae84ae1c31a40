#include "engine/Sprite.h"

#include "engine/Log.h"

namespace engine {

namespace {

// The picture along one axis: at which places of the content which of its pixels stand. Two lines for a plain
// picture, four when it is cut into three for stretching.
struct Axis {
    int count = 2;
    float place[4];
    float pixel[4];  // within the piece that the texture holds

    // `corner` and `length` say where that piece lies in the original picture.
    void stretch(float corner, float length, float original, float size) {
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
        float scale = borders > size ? size / borders : 1;
        float start = low * scale, end = size - (original - high) * scale;
        auto stretched = [&](float line) {
            if (line <= low) return line * scale;
            if (line >= high) return size - (original - line) * scale;
            return start + (end - start) * (line - low) / (high - low);
        };
        count = 4;
        const float lines[] = {corner, std::clamp(low, corner, corner + length),
                               std::clamp(high, corner, corner + length), corner + length};
        for (int i = 0; i < 4; ++i) {
            place[i] = stretched(lines[i]);
            pixel[i] = lines[i] - corner;
        }
    }

    void flip(float size) {
        for (int i = 0; i < count; ++i)
            place[i] = size - place[i];
        std::reverse(place, place + count);
        std::reverse(pixel, pixel + count);
    }

    void cut(float low, float high) {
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
    if (!frame) log("%s: no such frame in the sprite sheets", frameName.c_str());
    return frame && setFrame(frame);
}

bool Sprite::setFrame(SpriteFrame* frame) {
    if (!frame || !frame->texture) return false;
    m_texture = frame->texture;
    m_frame = frame;
    Size size = frame->rotated ? Size(frame->rect.height, frame->rect.width)
                               : Size(frame->rect.width, frame->rect.height);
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
    m_nineSlice = other->m_nineSlice;
    showPiece(other->m_rect, other->m_rotated, other->m_corner, other->m_naturalSize);
}

void Sprite::setTextureRect(Rect pixels) {
    showPiece(pixels, false, {}, {pixels.width, pixels.height});
}

void Sprite::showPiece(Rect rect, bool rotated, Vec2 corner, Size originalSize) {
    m_rect = rect;
    m_rotated = rotated;
    m_corner = corner;
    m_naturalSize = originalSize;
    if (!m_ownSize) Node::setContentSize(originalSize);
}

void Sprite::setContentSize(Size size) {
    m_ownSize = true;
    Node::setContentSize(size);
}

void Sprite::setFlipX(bool flip) {
    m_flipX = flip;
}
void Sprite::setFlipY(bool flip) {
    m_flipY = flip;
}

void Sprite::setNineSlice(bool on, Rect insets) {
    m_nineSlice = on;
    m_insets = insets;
}

void Sprite::draw(Renderer& renderer) {
    drawPart(renderer, getWorldTransform(), Color4B(getDisplayedColor(), getDisplayedOpacity()),
             {0, 0, 1, 1});
}

void Sprite::drawPart(Renderer& renderer, const Transform& place, Color4B color, Rect share) const {
    if (!m_texture || (color.a == 0 && m_blend == Blend())) return;
    Size size = Node::getContentSize();
    Size piece = m_rotated ? Size(m_rect.height, m_rect.width) : Size(m_rect.width, m_rect.height);
    Axis x, y;
    if (m_nineSlice) {
        Rect inner = m_insets;
        if (inner.width <= 0 || inner.height <= 0)
            inner = {m_naturalSize.width / 3, m_naturalSize.height / 3, m_naturalSize.width / 3,
                     m_naturalSize.height / 3};
        x.slice(m_corner.x, piece.width, m_naturalSize.width, size.width, inner.x, inner.right());
        y.slice(m_corner.y, piece.height, m_naturalSize.height, size.height,
                m_naturalSize.height - inner.top(), m_naturalSize.height - inner.y);
    } else {
        x.stretch(m_corner.x, piece.width, m_naturalSize.width, size.width);
        y.stretch(m_corner.y, piece.height, m_naturalSize.height, size.height);
    }
    if (m_flipX) x.flip(size.width);
    if (m_flipY) y.flip(size.height);

    // Points of the grid in the world, row by row from the bottom.
    Vec2 points[16];
    auto arrange = [&] {
        Vec2* point = points;
        for (int row = 0; row < y.count; ++row)
            for (int column = 0; column < x.count; ++column)
                *point++ = place.apply({x.place[column], y.place[row]});
    };
    if (!(share == Rect(0, 0, 1, 1))) {
        x.cut(share.x * size.width, share.right() * size.width);
        y.cut(share.y * size.height, share.top() * size.height);
    }
    arrange();
    const Vec2 corners[] = {points[0], points[x.count - 1], points[(y.count - 1) * x.count],
                            points[y.count * x.count - 1]};
    Vec2 low = corners[0], high = corners[0];
    for (Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    if (!renderer.isVisible({low.x, low.y, high.x - low.x, high.y - low.y})) return;

    bool isWholeTexture =
        m_rect.width == float(m_texture->getWidth()) && m_rect.height == float(m_texture->getHeight());
    if (!isWholeTexture && !m_texture->isRepeat()) {
        Vec2 scale = renderer.getPixelScale();
        bool isPixelForPixel = place.b == 0 && place.c == 0 && place.a * scale.x == 1 &&
                               place.d * scale.y == 1 && size == m_naturalSize &&
                               isWhole(points[0].x * scale.x) && isWhole(points[0].y * scale.y);
        if (!isPixelForPixel) {
            x.keepInside();
            y.keepInside();
        }
    }

    // Repeating pictures scroll for hours: only the part behind the last full repeat counts.
    float left = std::fmod(m_rect.x, float(m_texture->getWidth()));
    float top = std::fmod(m_rect.y, float(m_texture->getHeight()));
    float width = 1 / float(m_texture->getWidth()), height = 1 / float(m_texture->getHeight());
    auto vertex = [&](int column, int row) {
        Vec2 point = points[row * x.count + column];
        float u = m_rotated ? y.pixel[row] : x.pixel[column];
        float v = m_rotated ? x.pixel[column] : piece.height - y.pixel[row];
        return Vertex{point.x, point.y, (left + u) * width, (top + v) * height, color};
    };
    for (int row = 0; row + 1 < y.count; ++row) {
        if (y.place[row + 1] <= y.place[row]) continue;
        for (int column = 0; column + 1 < x.count; ++column) {
            if (x.place[column + 1] <= x.place[column]) continue;
            const Vertex quad[] = {vertex(column, row), vertex(column + 1, row), vertex(column, row + 1),
                                   vertex(column + 1, row + 1)};
            renderer.quad(m_texture, m_blend, quad, m_shader);
        }
    }
}

SpriteBatch* SpriteBatch::create(const std::string& file, int capacity) {
    return make<SpriteBatch>(file, capacity);
}

bool SpriteBatch::init(const std::string& file, int capacity) {
    m_texture = TextureCache::get().load(file);
    return m_texture && Node::init();
}

}  // namespace engine
