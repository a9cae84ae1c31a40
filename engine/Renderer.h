#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Texture2D.h"

namespace engine {

// How new pixels join those already there. Pictures and colours are given with straight alpha and multiplied
// by it on their way to the graphics card, so that the edges of scaled pictures keep their colour; SrcAlpha
// as the source factor therefore means the same as One. Where the destination factor is One, light is added
// and the shape (alpha) underneath stays.
enum class BlendFactor : uint8_t {
    Zero,
    One,
    SrcColor,
    OneMinusSrcColor,
    SrcAlpha,
    OneMinusSrcAlpha,
    DstAlpha,
    OneMinusDstAlpha
};
struct Blend {
    BlendFactor source = BlendFactor::SrcAlpha;
    BlendFactor destination = BlendFactor::OneMinusSrcAlpha;
    bool operator==(Blend o) const { return source == o.source && destination == o.destination; }
    static Blend normal() { return {}; }
    static Blend additive() { return {BlendFactor::SrcAlpha, BlendFactor::One}; }
    static Blend premultiplied() { return {BlendFactor::One, BlendFactor::OneMinusSrcAlpha}; }
};

struct Vertex {
    float x, y;
    float u, v;  // 0 to 1, v counted from the picture's top
    Color4B color;
};

enum class Shader : uint8_t { Normal, Gray };

// Collects what the nodes draw, in order, and sends a whole frame to the graphics card at once, in as few
// calls as the order allows. What shares texture, blend, clip and shader is one call, also when something
// that does not touch it was drawn in between; small pictures share textures by themselves, and added light
// goes along with everything else. Vertices are given in world space. Without a drawing context everything is
// counted but nothing is drawn.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // Four corners: bottom left, bottom right, top left, top right. A null texture draws plain colour.
    void quad(Texture2D* texture, Blend blend, const Vertex corners[4], Shader shader = Shader::Normal) {
        Vertex* vertex = beginQuad(texture, blend, shader);
        for (int i = 0; i < 4; ++i)
            vertex[i] = corners[i];
    }
    // The same for those who draw thousands: the four corners to fill in.
    Vertex* beginQuad(Texture2D* texture, Blend blend, Shader shader);
    // Any triangles; the indices count from 0 within `vertices`.
    void triangles(Texture2D* texture, Blend blend, const Vertex* vertices, size_t vertexCount,
                   const uint16_t* indices, size_t indexCount, Shader shader = Shader::Normal);
    // Lines are drawn `width` screen pixels wide.
    void line(Vec2 from, Vec2 to, float width, Color4F color);

    // True when a world-space box can be seen inside the present clip: what cannot need not be drawn.
    bool isVisible(Rect worldBox) const { return worldBox.intersects(m_batch.clip); }
    // The same for a box that may be turned: one corner and the two sides that leave it.
    bool isVisible(Vec2 corner, Vec2 side, Vec2 other) const {
        Vec2 reach((std::abs(side.x) + std::abs(other.x)) / 2, (std::abs(side.y) + std::abs(other.y)) / 2);
        Vec2 way = corner + (side + other) * 0.5f - m_batch.clipCenter;
        return std::abs(way.x) < reach.x + m_batch.clipReach.x &&
               std::abs(way.y) < reach.y + m_batch.clipReach.y;
    }

    // Clip to an upright rectangle in world space (within the present one), or to any polygon (stencil).
    void pushClip(Rect worldRect);
    void popClip();
    void pushStencil(const std::vector<Vec2>& worldPolygon, bool inverted = false);
    void popStencil();

    // Screen pixels per world point; callers that round to whole pixels need it.
    Vec2 getPixelScale() const;

    // The director frames all drawing with these. `view` is the part of the window in pixels, `design` the
    // size in points that is stretched over it.
    void beginFrame(Rect view, Size design, Color4F clear);
    void endFrame();
    // The same for a frame that is shown next. False when it looks exactly like the last one that was shown:
    // then nothing is drawn.
    bool endFrameIfNew();
    // The screen no longer shows the last frame.
    void forgetFrame();
    // The last frame lacks no picture because it is still being read. Only what is drawn between these two
    // calls counts: windows, but not what flies about behind them.
    void beginComplete();
    void endComplete();
    bool isComplete() const;
    // Everything between these is drawn into the texture instead of the screen, also outside of a frame. A
    // null `clear` keeps what the texture holds.
    void beginTarget(Texture2D* target, const Color4F* clear);
    void endTarget();

    // Pixels of the present surface, 4 bytes each, top row first; empty without a drawing context.
    std::vector<uint8_t> readPixels(int width, int height);

    // Of the last finished frame.
    int getDrawCalls() const;
    int getQuads() const;

    // The drawing surface in use: a new number after every loss, 0 without a drawing context. What lies on
    // the graphics card belongs to one of them.
    static int surface();
    // What is drawn at this moment goes into a texture and stays there.
    static bool drawsIntoTexture();
    // The view calls this when its drawing context was destroyed or made again.
    static void surfaceLost();

private:
    // What waits to be sent, and the look of what came last. Every quad comes by here.
    struct Batch {
        Vertex* vertices = nullptr;
        uint16_t* indices = nullptr;
        size_t vertexCount = 0;
        size_t indexCount = 0;
        bool isOpen = false;  // more of the same look can join
        Texture2D* texture = nullptr;
        Blend blend;
        Shader shader = Shader::Normal;
        Rect clip;
        Vec2 clipCenter;
        Vec2 clipReach;  // from the centre to the edges
    };
    // What 16-bit indices can reach: 16,384 quads are sent at once.
    static constexpr size_t kMaxVertices = 65536;
    static constexpr size_t kMaxIndices = kMaxVertices / 4 * 6;

    bool joins(const Texture2D* texture, Blend blend, Shader shader, size_t vertices, size_t indices) const {
        return m_batch.isOpen && texture == m_batch.texture && blend == m_batch.blend &&
               shader == m_batch.shader && m_batch.vertexCount + vertices <= kMaxVertices &&
               m_batch.indexCount + indices <= kMaxIndices;
    }
    void beginRun(Texture2D* texture, Blend blend, Shader shader, size_t vertices, size_t indices);
    void setClip(Rect clip);

    Batch m_batch;
    struct Impl;
    Impl* m_impl;
};

inline Vertex* Renderer::beginQuad(Texture2D* texture, Blend blend, Shader shader) {
    if (!joins(texture, blend, shader, 4, 6)) beginRun(texture, blend, shader, 4, 6);
    auto first = uint16_t(m_batch.vertexCount);
    uint16_t* index = m_batch.indices + m_batch.indexCount;
    index[0] = first;
    index[1] = index[4] = uint16_t(first + 1);
    index[2] = index[3] = uint16_t(first + 2);
    index[5] = uint16_t(first + 3);
    m_batch.vertexCount += 4;
    m_batch.indexCount += 6;
    return m_batch.vertices + first;
}

// Reads part of a texture back from the graphics card, colours multiplied by their alpha, first row first.
std::vector<uint8_t> readTexture(unsigned glName, int x, int y, int width, int height);

// Writes a PNG file; false and one log line when that fails.
bool writePng(const std::string& path, int width, int height, const std::vector<uint8_t>& rgba);

}  // namespace engine
