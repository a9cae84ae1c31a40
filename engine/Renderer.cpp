#include "engine/Renderer.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <SDL_image.h>

#include "engine/Log.h"
#include "engine/Polygon.h"

namespace engine {

namespace {

// Without a frame nothing is cut away.
const Rect kEverywhere(-1e9f, -1e9f, 2e9f, 2e9f);

const char* const kVertexShader = R"(
    attribute vec2 position;
    attribute vec2 texel;
    attribute vec4 color;
    uniform vec4 place;
    varying vec4 tint;
    varying vec2 point;
    void main() {
        gl_Position = vec4(position * place.xy + place.zw, 0.0, 1.0);
        tint = vec4(color.rgb * color.a, color.a);
        point = texel;
    }
)";

// Repeating textures need more than 10 bits for their coordinates.
const char* const kFragmentHead = R"(
    #ifdef GL_FRAGMENT_PRECISION_HIGH
    precision highp float;
    #else
    precision mediump float;
    #endif
    uniform sampler2D picture;
    varying vec4 tint;
    varying vec2 point;
)";

const char* const kFragmentShaders[] = {"void main() { gl_FragColor = texture2D(picture, point) * tint; }",
                                        R"(void main() {
        vec4 color = texture2D(picture, point) * tint;
        gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
    })"};

GLenum glFactor(BlendFactor factor) {
    switch (factor) {
        case BlendFactor::Zero:
            return GL_ZERO;
        case BlendFactor::One:
            return GL_ONE;
        case BlendFactor::SrcColor:
            return GL_SRC_COLOR;
        case BlendFactor::OneMinusSrcColor:
            return GL_ONE_MINUS_SRC_COLOR;
        case BlendFactor::SrcAlpha:
            return GL_SRC_ALPHA;
        case BlendFactor::OneMinusSrcAlpha:
            return GL_ONE_MINUS_SRC_ALPHA;
        case BlendFactor::DstAlpha:
            return GL_DST_ALPHA;
        case BlendFactor::OneMinusDstAlpha:
            return GL_ONE_MINUS_DST_ALPHA;
    }
    return GL_ONE;
}

void setBlend(Blend blend) {
    // Colours arrive multiplied by their alpha.
    GLenum source = blend.source == BlendFactor::SrcAlpha ? GL_ONE : glFactor(blend.source);
    GLenum destination = glFactor(blend.destination);
    if (blend.destination == BlendFactor::One)
        glBlendFuncSeparate(source, destination, GL_ZERO, GL_ONE);
    else
        glBlendFunc(source, destination);
}

GLuint compile(GLenum kind, const std::string& source) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char why[512] = "";
        glGetShaderInfoLog(shader, sizeof why, nullptr, why);
        log("Renderer: a shader does not compile: %s", why);
    }
    return shader;
}

struct Program {
    GLuint name = 0;
    GLint place = -1;
};

enum Attribute : GLuint { kPosition, kTexel, kColor };

Program link(const char* fragment) {
    Program program;
    program.name = glCreateProgram();
    GLuint shaders[] = {compile(GL_VERTEX_SHADER, kVertexShader),
                        compile(GL_FRAGMENT_SHADER, std::string(kFragmentHead) + fragment)};
    for (GLuint shader : shaders) {
        glAttachShader(program.name, shader);
        glDeleteShader(shader);
    }
    glBindAttribLocation(program.name, kPosition, "position");
    glBindAttribLocation(program.name, kTexel, "texel");
    glBindAttribLocation(program.name, kColor, "color");
    glLinkProgram(program.name);
    program.place = glGetUniformLocation(program.name, "place");
    return program;
}

// A texture that is drawn into needs a framebuffer with a stencil of its own size.
struct Target {
    GLuint framebuffer = 0;
    GLuint stencil = 0;
    int width = 0;
    int height = 0;
};

// What is drawn on, with the clips in force there.
struct Surface {
    GLuint framebuffer = 0;
    Rect view;
    Size design;
    std::vector<Rect> clips;  // each within the one before; the first is everything
    int stencils = 0;         // polygons in force
};

void* g_context = nullptr;
int g_surface = 0;

}  // namespace

struct Renderer::Impl {
    explicit Impl(Renderer& renderer) : renderer(renderer), batch(renderer.m_batch) {
        batch.vertices = vertices.data();
        batch.indices = indices.data();
        renderer.setClip(kEverywhere);
    }

    Renderer& renderer;
    Batch& batch;
    std::vector<Vertex> vertices = std::vector<Vertex>(kMaxVertices);
    std::vector<uint16_t> indices = std::vector<uint16_t>(kMaxIndices);
    Ref<Texture2D> texture;  // keeps the batch's

    std::vector<Surface> surfaces;
    int drawCalls = 0, quads = 0;
    int lastDrawCalls = 0, lastQuads = 0;

    // On the graphics card, of the surface `owner`.
    int owner = 0;
    Program programs[2];
    GLuint vertexBuffer = 0, indexBuffer = 0;
    GLuint white = 0;
    GLuint screen = 0;
    std::vector<Target> targets;  // one for each depth of targets within targets

    bool ready();
    void flush();
    void send();
    void applySurface();
    void applyClip();
    void applyStencil();
    void mark(const std::vector<Vec2>& polygon, int level, bool up);
    void markEverything(int level, bool up);
    Target& target(size_t depth, int width, int height);
};

// False without a drawing context. Makes what a new surface needs.
bool Renderer::Impl::ready() {
    int surface = Renderer::surface();
    if (!surface) return false;
    if (owner == surface) return true;
    owner = surface;
    targets.clear();
    GLint bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);  // not 0 on every system
    screen = GLuint(bound);
    for (size_t i = 0; i < std::size(programs); ++i)
        programs[i] = link(kFragmentShaders[i]);
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    glGenTextures(1, &white);
    glBindTexture(GL_TEXTURE_2D, white);
    const uint8_t pixel[] = {255, 255, 255, 255};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    return true;
}

void Renderer::Impl::flush() {
    if (!batch.indexCount) return;
    ++drawCalls;
    quads += int(batch.indexCount / 6);
    if (ready()) send();
    batch.vertexCount = batch.indexCount = 0;
}

// Sets everything the call needs, since others may have used the card in between.
void Renderer::Impl::send() {
    if (surfaces.empty()) return;
    const Surface& surface = surfaces.back();
    const Program& program = programs[size_t(batch.shader)];
    GLuint picture = texture ? texture->glName() : white;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture);
    glUseProgram(program.name);
    glUniform4f(program.place, 2 / surface.design.width, 2 / surface.design.height, -1, -1);
    glEnable(GL_BLEND);
    setBlend(batch.blend);

    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(batch.vertexCount * sizeof(Vertex)), vertices.data(),
                 GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(batch.indexCount * sizeof(uint16_t)), indices.data(),
                 GL_STREAM_DRAW);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    for (GLuint attribute : {kPosition, kTexel, kColor})
        glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(kPosition, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(kTexel, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
    glVertexAttribPointer(kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glDrawElements(GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_SHORT, nullptr);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void Renderer::Impl::applySurface() {
    renderer.setClip(surfaces.empty() ? kEverywhere : surfaces.back().clips.back());
    if (surfaces.empty() || !ready()) return;
    const Surface& surface = surfaces.back();
    glBindFramebuffer(GL_FRAMEBUFFER, surface.framebuffer);
    glViewport(int(surface.view.x), int(surface.view.y), int(surface.view.width), int(surface.view.height));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    applyClip();
    applyStencil();
}

void Renderer::Impl::applyClip() {
    const Surface& surface = surfaces.back();
    Rect clip = surface.clips.back();
    renderer.setClip(clip);
    if (!ready()) return;
    if (surface.clips.size() == 1) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    float scaleX = surface.view.width / surface.design.width;
    float scaleY = surface.view.height / surface.design.height;
    int left = int(std::lround(surface.view.x + clip.x * scaleX));
    int bottom = int(std::lround(surface.view.y + clip.y * scaleY));
    int right = int(std::lround(surface.view.x + clip.right() * scaleX));
    int top = int(std::lround(surface.view.y + clip.top() * scaleY));
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, right - left, top - bottom);
}

// The stencil counts for each pixel how many of the polygons in force let it through.
void Renderer::Impl::applyStencil() {
    if (!ready()) return;
    const Surface& surface = surfaces.back();
    if (!surface.stencils) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_EQUAL, surface.stencils, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

// Counts the pixels of a polygon that stand at `level` up or down.
void Renderer::Impl::mark(const std::vector<Vec2>& polygon, int level, bool up) {
    flush();
    std::vector<uint16_t> triangles = triangulate(polygon);
    if (triangles.empty() || triangles.size() > kMaxIndices) return;
    std::vector<Vertex> corners;
    for (Vec2 point : polygon)
        corners.push_back({point.x, point.y, 0, 0, {}});
    renderer.triangles(nullptr, Blend(), corners.data(), corners.size(), triangles.data(), triangles.size());
    bool draws = ready();
    if (draws) {
        glEnable(GL_STENCIL_TEST);
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        glStencilFunc(GL_EQUAL, level, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, up ? GL_INCR : GL_DECR);
    }
    flush();
    if (draws) glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void Renderer::Impl::markEverything(int level, bool up) {
    Size size = surfaces.back().design;
    mark({{0, 0}, {size.width, 0}, {size.width, size.height}, {0, size.height}}, level, up);
}

Target& Renderer::Impl::target(size_t depth, int width, int height) {
    if (targets.size() <= depth) targets.resize(depth + 1);
    Target& target = targets[depth];
    if (!target.framebuffer) {
        glGenFramebuffers(1, &target.framebuffer);
        glGenRenderbuffers(1, &target.stencil);
    }
    if (target.width != width || target.height != height) {
        glBindRenderbuffer(GL_RENDERBUFFER, target.stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, width, height);
        target.width = width;
        target.height = height;
    }
    return target;
}

Renderer::Renderer() : m_impl(new Impl(*this)) {}

Renderer::~Renderer() {
    delete m_impl;
}

static int g_targets = 0;

bool Renderer::drawsIntoTexture() {
    return g_targets > 0;
}

int Renderer::surface() {
    void* context = SDL_GL_GetCurrentContext();
    if (!context) return 0;
    if (context != g_context) {
        g_context = context;
        ++g_surface;
    }
    return g_surface;
}

void Renderer::surfaceLost() {
    g_context = nullptr;
}

// Sends what is waiting, since what comes next cannot join it.
void Renderer::beginBatch(Texture2D* texture, Blend blend, Shader shader) {
    m_impl->flush();
    m_impl->texture = texture;
    m_batch.texture = texture;
    m_batch.blend = blend;
    m_batch.shader = shader;
}

void Renderer::setClip(Rect clip) {
    m_batch.clip = clip;
    m_batch.clipCenter = clip.center();
    m_batch.clipReach = {clip.width / 2, clip.height / 2};
}

void Renderer::triangles(Texture2D* texture, Blend blend, const Vertex* vertices, size_t vertexCount,
                         const uint16_t* indices, size_t indexCount, Shader shader) {
    if (vertexCount > kMaxVertices || indexCount > kMaxIndices) {
        log("Renderer: a shape of %zu points is too large to draw", vertexCount);
        return;
    }
    if (!joins(texture, blend, shader, vertexCount, indexCount)) beginBatch(texture, blend, shader);
    std::copy(vertices, vertices + vertexCount, m_batch.vertices + m_batch.vertexCount);
    for (size_t i = 0; i < indexCount; ++i)
        m_batch.indices[m_batch.indexCount + i] = uint16_t(m_batch.vertexCount + indices[i]);
    m_batch.vertexCount += vertexCount;
    m_batch.indexCount += indexCount;
}

void Renderer::line(Vec2 from, Vec2 to, float width, Color4F color) {
    // Across the line in pixels, which are not square in the world when the view is stretched.
    Vec2 scale = getPixelScale();
    Vec2 way = Vec2((to.x - from.x) * scale.x, (to.y - from.y) * scale.y).normalized() * (width / 2);
    Vec2 side(-way.y / scale.x, way.x / scale.y);
    Color4B bytes = toBytes(color);
    Vec2 points[] = {from - side, to - side, from + side, to + side};
    Vertex corners[4];
    for (int i = 0; i < 4; ++i)
        corners[i] = {points[i].x, points[i].y, 0, 0, bytes};
    quad(nullptr, Blend(), corners);
}

void Renderer::pushClip(Rect rect) {
    if (m_impl->surfaces.empty()) return;
    std::vector<Rect>& clips = m_impl->surfaces.back().clips;
    Rect outer = clips.back();
    float left = std::max(rect.x, outer.x), bottom = std::max(rect.y, outer.y);
    Rect inner(left, bottom, std::max(0.0f, std::min(rect.right(), outer.right()) - left),
               std::max(0.0f, std::min(rect.top(), outer.top()) - bottom));
    bool changes = !(inner == outer);
    if (changes) m_impl->flush();
    clips.push_back(inner);
    if (changes) m_impl->applyClip();
}

void Renderer::popClip() {
    if (m_impl->surfaces.empty() || m_impl->surfaces.back().clips.size() < 2) return;
    std::vector<Rect>& clips = m_impl->surfaces.back().clips;
    bool changes = !(clips.back() == clips[clips.size() - 2]);
    if (changes) m_impl->flush();
    clips.pop_back();
    if (changes) m_impl->applyClip();
}

void Renderer::pushStencil(const std::vector<Vec2>& polygon, bool inverted) {
    if (m_impl->surfaces.empty()) return;
    int level = m_impl->surfaces.back().stencils++;
    if (inverted) {
        m_impl->markEverything(level, true);
        m_impl->mark(polygon, level + 1, false);
    } else {
        m_impl->mark(polygon, level, true);
    }
    m_impl->applyStencil();
}

void Renderer::popStencil() {
    if (m_impl->surfaces.empty() || !m_impl->surfaces.back().stencils) return;
    m_impl->markEverything(m_impl->surfaces.back().stencils--, false);
    m_impl->applyStencil();
}

void Renderer::flush() {
    m_impl->flush();
}

Vec2 Renderer::getPixelScale() const {
    if (m_impl->surfaces.empty()) return {1, 1};
    const Surface& surface = m_impl->surfaces.back();
    return {surface.view.width / surface.design.width, surface.view.height / surface.design.height};
}

void Renderer::beginFrame(Rect view, Size design, Color4F clear) {
    m_batch.vertexCount = m_batch.indexCount = 0;
    m_impl->drawCalls = m_impl->quads = 0;
    bool draws = m_impl->ready();
    Surface screen;
    screen.framebuffer = m_impl->screen;
    screen.view = view;
    screen.design = design;
    screen.clips = {Rect({}, design)};
    m_impl->surfaces = {screen};
    m_impl->applySurface();
    if (!draws) return;
    glClearColor(clear.r * clear.a, clear.g * clear.a, clear.b * clear.a, clear.a);
    glClearStencil(0);
    glStencilMask(0xff);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Renderer::endFrame() {
    beginBatch(nullptr, Blend(), Shader::Normal);  // lets the texture go
    m_impl->surfaces.clear();
    setClip(kEverywhere);
    m_impl->lastDrawCalls = m_impl->drawCalls;
    m_impl->lastQuads = m_impl->quads;
}

void Renderer::beginTarget(Texture2D* texture, const Color4F* clear) {
    m_impl->flush();
    ++g_targets;
    Surface surface;
    surface.design = texture->getSize();
    surface.view = Rect({}, surface.design);
    surface.clips = {surface.view};
    if (m_impl->ready()) {
        GLuint name = texture->glName();
        texture->becomeTarget();
        Target& target = m_impl->target(m_impl->surfaces.size(), texture->getWidth(), texture->getHeight());
        surface.framebuffer = target.framebuffer;
        glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.stencil);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
            log("Renderer: this device cannot draw into a texture of %d x %d pixels", texture->getWidth(),
                texture->getHeight());
    }
    m_impl->surfaces.push_back(surface);
    m_impl->applySurface();
    if (!m_impl->ready()) return;
    if (clear) glClearColor(clear->r * clear->a, clear->g * clear->a, clear->b * clear->a, clear->a);
    glClearStencil(0);
    glStencilMask(0xff);
    glClear(GL_STENCIL_BUFFER_BIT | (clear ? GL_COLOR_BUFFER_BIT : 0));
}

void Renderer::endTarget() {
    if (m_impl->surfaces.empty()) return;
    m_impl->flush();
    --g_targets;
    m_impl->surfaces.pop_back();
    m_impl->applySurface();
    if (m_impl->surfaces.empty() && m_impl->ready()) glBindFramebuffer(GL_FRAMEBUFFER, m_impl->screen);
}

std::vector<uint8_t> Renderer::readPixels(int width, int height) {
    m_impl->flush();
    if (width <= 0 || height <= 0 || !m_impl->ready()) return {};
    size_t row = size_t(width) * 4;
    std::vector<uint8_t> upwards(row * size_t(height)), pixels(upwards.size());
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    for (size_t y = 0; y < size_t(height); ++y)
        std::memcpy(&pixels[y * row], &upwards[(size_t(height) - 1 - y) * row], row);
    return pixels;
}

int Renderer::getDrawCalls() const {
    return m_impl->lastDrawCalls;
}
int Renderer::getQuads() const {
    return m_impl->lastQuads;
}

bool writePng(const std::string& path, int width, int height, const std::vector<uint8_t>& rgba) {
    if (width <= 0 || height <= 0 || rgba.size() != size_t(width) * size_t(height) * 4) {
        log("%s: not written: the picture has no %d x %d pixels", path.c_str(), width, height);
        return false;
    }
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(rgba.data()), width,
                                                              height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    bool good = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!good) log("%s: not written: %s", path.c_str(), SDL_GetError());
    SDL_FreeSurface(surface);
    return good;
}

}  // namespace engine
