/*
 * Collects what is drawn as vertices and sends it to OpenGL, joined into fewer calls where the
 * order allows. Shapes go into a batch that is split into runs; arrange settles the places of the
 * pictures and turns runs into calls, and send issues them. A stack of surfaces holds the screen
 * and the textures being drawn into, each with its clips and stencil level. Drawing goes to the
 * top surface, so beginTarget and endTarget flush what waits first. beginFrame comes before the
 * drawing, endFrame or endFrameIfNew after it; the latter sends nothing when the frame equals the
 * one on the screen.
 */
#include "engine/Renderer.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/Log.h"
#include "engine/Polygon.h"
#include "engine/Shaders.h"
#include "engine/SharedPages.h"

namespace engine {

namespace {

// Without a frame nothing is cut away.
const Rect kEverywhere(-1e9f, -1e9f, 2e9f, 2e9f);
// Calls that are looked through for one that something can still join.
constexpr size_t kLookBack = 16;

bool sameColor(Color4F a, Color4F b) {
    return a.r == b.r && a.g == b.g && a.b == b.b && a.a == b.a;
}

// A texture that is drawn into needs a framebuffer with a stencil of its own size.
struct Target {
    GLuint framebuffer = 0;
    GLuint stencil = 0;
    int width = 0;
    int height = 0;
};

// The stencil counts for each pixel how many of the polygons in force let it through.
struct Stencil {
    enum Kind : uint8_t {
        None,
        Within,  // drawn where the count is `level`
        Up,      // not drawn: raises the count by one where it is `level`
        Down
    };
    Kind kind = None;
    int level = 0;
    bool operator==(Stencil o) const { return kind == o.kind && level == o.level; }
};

// What is drawn on, with the clips in force there.
struct Surface {
    GLuint framebuffer = 0;
    // In pixels of the framebuffer, while `design` is the size of the same area in the units that
    // callers draw in.
    Rect view;
    Size design;
    GLbitfield toClear = 0;  // before the first call
    Color4F clear{0, 0, 0, 0};
    std::vector<Rect> clips;  // each within the one before; the first is everything
    Stencil stencil;
};

// What some vertices reach, in the world or in a picture.
struct Box {
    Vec2 low{1e9f, 1e9f};
    Vec2 high{-1e9f, -1e9f};

    void add(Vec2 point) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    void add(const Box& o) {
        add(o.low);
        add(o.high);
    }
    // Strict, so boxes that only share an edge do not touch: 0 to 10 and 10 to 20 may change
    // places in the drawing order.
    bool touches(const Box& o) const {
        return low.x < o.high.x && o.low.x < high.x && low.y < o.high.y && o.low.y < high.y;
    }
    bool isWithin(Rect rect) const {
        return low.x >= rect.x && low.y >= rect.y && high.x <= rect.right() && high.y <= rect.top();
    }
};

// One call to the graphics card.
struct Call {
    // A picture with a texture of its own, or a shared page. Neither: plain colour, which is on every page.
    Texture2D* own = nullptr;
    int page = -1;
    Blend blend;
    Shader shader = Shader::Normal;
    Stencil stencil;
    Rect clip = kEverywhere;
    size_t firstIndex = 0;
    size_t indexCount = 0;
    Box box;

    bool looksLike(const Call& o) const {
        return blend == o.blend && shader == o.shader && stencil == o.stencil && clip == o.clip;
    }
    // Pictures with a texture of their own must be the same. Otherwise a shared page fits itself,
    // and plain colour fits any page.
    bool canTake(const Call& o) const {
        if (!looksLike(o)) return false;
        if (own || o.own) return own == o.own;
        return page == o.page || page < 0 || o.page < 0;
    }
    // Box and first index are left out: they follow from the vertices and the counts, which the
    // frames compare as well.
    bool operator==(const Call& o) const {
        return own == o.own && page == o.page && looksLike(o) && indexCount == o.indexCount;
    }
};

// Quads and triangles one after the other that look alike.
struct Run {
    // Keeps the picture alive until the run is sent; a call holds only the bare pointer.
    Ref<Texture2D> texture;
    Blend blend;
    Shader shader;
    Stencil stencil;
    Rect clip = kEverywhere;
    size_t firstVertex;
    size_t firstIndex;
    Box box;
    bool mustBeThere;
    bool isThere = true;  // false: its picture is still being read
    int call = -1;        // in which it is drawn, if at all
};

void* g_context = nullptr;
int g_surface = 0;
int g_targets = 0;

}  // namespace

struct Renderer::Impl {
    explicit Impl(Renderer& renderer) : renderer(renderer), batch(renderer.m_batch) {
        record(0);
        renderer.setClip(kEverywhere);
    }

    // Everything that waits, ready to be sent. The last frame is kept to compare the next one with it.
    struct Frame {
        std::vector<Vertex> vertices = std::vector<Vertex>(kMaxVertices);
        std::vector<uint16_t> indices = std::vector<uint16_t>(kMaxIndices);  // call by call
        std::vector<Call> calls;
        size_t vertexCount = 0;
        size_t indexCount = 0;
        Rect view;
        Size design;
        Color4F clear;
        int owner = 0;
        unsigned changes = 0;  // of textures

        bool operator==(const Frame& o) const {
            return owner == o.owner && changes == o.changes && view == o.view && design == o.design &&
                   sameColor(clear, o.clear) && vertexCount == o.vertexCount && indexCount == o.indexCount &&
                   calls == o.calls &&
                   !std::memcmp(vertices.data(), o.vertices.data(), vertexCount * sizeof(Vertex)) &&
                   !std::memcmp(indices.data(), o.indices.data(), indexCount * sizeof(uint16_t));
        }
    };

    Renderer& renderer;
    Batch& batch;
    std::vector<Run> runs;
    std::vector<uint16_t> indices = std::vector<uint16_t>(kMaxIndices);  // in the order of drawing
    Frame frames[2];
    int present = 0;       // the one that is being recorded
    bool isShown = false;  // the other one is on the screen
    bool isWhole = true;   // nothing of the present one was sent before its end

    std::vector<Surface> surfaces;
    bool mustBeComplete = false;
    bool isComplete = true;
    // Summed up over all flushes of a frame; endFrame copies them to the `last` ones that callers
    // see.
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
    void record(int frame);
    void measure(Run& run, size_t end);
    void finish(const Run& run, size_t end);
    int join(const Call& call);
    void arrange();
    void flush();
    bool endFrame(bool mayBeShown);
    void send();
    void use(Shader shader) const;
    void setScissor(Rect clip) const;
    void enter(const Surface& surface);
    static void setStencil(Stencil stencil);
    void changeStencil(Stencil stencil);
    void mark(const std::vector<Vec2>& polygon, Stencil::Kind kind, int level);
    void markEverything(Stencil::Kind kind, int level);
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
        programs[i] = makeProgram(Shader(i));
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    glGenTextures(1, &white);
    glBindTexture(GL_TEXTURE_2D, white);
    const uint8_t pixel[] = {255, 255, 255, 255};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    // Without these the default filter would ask for smaller versions of the texture, which do not
    // exist, and it would count as incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    return true;
}

// Vertices go straight into the frame's own memory, so the frame kept for comparison stays
// untouched. Indices wait in a separate array, because arrange still sorts them by call.
void Renderer::Impl::record(int frame) {
    present = frame;
    runs.clear();
    batch.vertices = frames[frame].vertices.data();
    batch.indices = indices.data();
    batch.vertexCount = batch.indexCount = 0;
    batch.isOpen = false;
}

// Finds out what the run covers. Beyond its edge a picture goes on; on a shared page its neighbour would show
// there.
void Renderer::Impl::measure(Run& run, size_t end) {
    Box texels;
    for (size_t i = run.firstVertex; i < end; ++i) {
        const Vertex& vertex = batch.vertices[i];
        run.box.add({vertex.x, vertex.y});
        texels.add({vertex.u, vertex.v});
    }
    constexpr float kRounding = 0.0005f;
    // Coordinates from 0 to 1 stay within the picture, with 0.0005 to spare. A shape that goes
    // from 0 to 3 does not, and its picture must have left the page before arrange asks for its
    // place.
    if (run.texture && !texels.isWithin({-kRounding, -kRounding, 1 + 2 * kRounding, 1 + 2 * kRounding}))
        run.texture->leavePages();
}

// Takes its vertices to the picture's place on a shared page, and multiplies colours by their alpha.
void Renderer::Impl::finish(const Run& run, size_t end) {
    // Plain colour gets a share without size, which brings all its vertices to one white point.
    const Rect share = run.texture ? run.texture->getShare() : Rect(SharedPages::white(), {});
    const bool light = isLight(run.blend);
    for (size_t i = run.firstVertex; i < end; ++i) {
        Vertex& vertex = batch.vertices[i];
        vertex.u = share.x + vertex.u * share.width;
        vertex.v = share.y + vertex.v * share.height;
        Color4B& color = vertex.color;
        if (color.a != 255) {
            color.r = uint8_t((color.r * color.a + 127) / 255);
            color.g = uint8_t((color.g * color.a + 127) / 255);
            color.b = uint8_t((color.b * color.a + 127) / 255);
        }
        // Only after the multiplication, which needs the real alpha. Under a blend for multiplied
        // colours, alpha 0 hides nothing of what lies below, so the colour is added to it.
        if (light) color.a = 0;
    }
}

// The call that can take this one in: one that looks like it, and after which nothing was drawn that touches
// it.
int Renderer::Impl::join(const Call& call) {
    std::vector<Call>& calls = frames[present].calls;
    const size_t oldest = calls.size() > kLookBack ? calls.size() - kLookBack : 0;
    for (size_t i = calls.size(); i > oldest; --i) {
        Call& known = calls[i - 1];
        if (known.canTake(call)) {
            // Plain colour has page -1, so the call takes over the page of the first picture that
            // joins it.
            known.page = std::max(known.page, call.page);
            known.box.add(call.box);
            return int(i - 1);
        }
        if (known.box.touches(call.box)) break;
    }
    calls.push_back(call);
    return int(calls.size() - 1);
}

// Makes calls of the runs.
void Renderer::Impl::arrange() {
    Frame& frame = frames[present];
    const auto endOf = [&](size_t i) {
        return i + 1 < runs.size() ? runs[i + 1].firstVertex : batch.vertexCount;
    };
    const auto lastOf = [&](size_t i) {
        return i + 1 < runs.size() ? runs[i + 1].firstIndex : batch.indexCount;
    };
    // All pictures first: they may move.
    for (size_t i = 0; i < runs.size(); ++i) {
        // A picture that is still being read leaves its run out: the vertices stay in the buffer,
        // but no index points to them.
        runs[i].isThere = !runs[i].texture || runs[i].texture->prepare();
        if (runs[i].isThere) measure(runs[i], endOf(i));
    }
    frame.calls.clear();
    for (size_t i = 0; i < runs.size(); ++i) {
        Run& run = runs[i];
        if (run.mustBeThere && !run.isThere) isComplete = false;
        if (!run.isThere) continue;
        Call call;
        // Asked for only now, because measure may have taken the picture off its page.
        call.page = run.texture ? run.texture->getPage() : -1;
        if (run.texture && call.page < 0) call.own = run.texture;
        call.blend = simplified(run.blend);
        call.shader = run.shader;
        call.stencil = run.stencil;
        // A clip that cuts nothing off is dropped, so that runs from different clips can share a
        // call.
        if (!run.box.isWithin(run.clip)) call.clip = run.clip;
        call.box = run.box;
        finish(run, endOf(i));
        run.call = join(call);
        frame.calls[size_t(run.call)].indexCount += lastOf(i) - run.firstIndex;
    }

    frame.vertexCount = batch.vertexCount;
    frame.indexCount = 0;
    // Counts become places: calls of 12 and 6 indices start at 0 and 12. The count goes back to 0
    // and then tells the copying below how far its call is filled.
    for (Call& call : frame.calls) {
        call.firstIndex = frame.indexCount;
        frame.indexCount += std::exchange(call.indexCount, 0);
    }
    for (size_t i = 0; i < runs.size(); ++i) {
        if (runs[i].call < 0) continue;
        Call& call = frame.calls[size_t(runs[i].call)];
        const size_t count = lastOf(i) - runs[i].firstIndex;
        std::memcpy(&frame.indices[call.firstIndex + call.indexCount], &indices[runs[i].firstIndex],
                    count * sizeof(uint16_t));
        call.indexCount += count;
    }
    drawCalls += int(frame.calls.size());
    quads += int(frame.indexCount / 6);
}

// Sends what is waiting in the middle of a frame.
void Renderer::Impl::flush() {
    arrange();
    if (ready()) send();
    // Only the last part remains in memory, so a frame sent in pieces can be neither compared nor
    // kept as the known one.
    isWhole = false;
    record(present);
}

// Answers whether there is something new to show. With `mayBeShown` the frame is compared with the
// one on the screen and takes its place if it differs; without it the frame is sent unasked and
// the remembered one stays.
bool Renderer::Impl::endFrame(bool mayBeShown) {
    if (surfaces.empty()) return false;
    arrange();
    Frame& frame = frames[present];
    const Surface& surface = surfaces.front();
    frame.view = surface.view;
    frame.design = surface.design;
    frame.clear = surface.clear;
    // A new context has another number, so the first frame on it differs from the last one and is
    // sent.
    frame.owner = Renderer::surface();
    frame.changes = Texture2D::changes();
    const bool isKnown = mayBeShown && isWhole && isShown && frame == frames[1 - present];
    if (!isKnown && ready()) send();
    surfaces.clear();
    renderer.setClip(kEverywhere);
    lastDrawCalls = drawCalls;
    lastQuads = quads;
    if (mayBeShown && !isKnown) {
        isShown = isWhole;
        present = 1 - present;
    }
    record(present);  // lets the textures go
    return !isKnown;
}

// Sets everything that the calls need, since others may have used the card in between; from one call to the
// next only what differs.
void Renderer::Impl::send() {
    if (surfaces.empty()) return;
    Surface& surface = surfaces.back();
    const Frame& frame = frames[present];
    glBindFramebuffer(GL_FRAMEBUFFER, surface.framebuffer);
    glViewport(int(surface.view.x), int(surface.view.y), int(surface.view.width), int(surface.view.height));
    // Clearing obeys the scissor and the colour mask, so both are opened first.
    setScissor(kEverywhere);
    setStencil({});
    if (surface.toClear) {
        glClearColor(surface.clear.r * surface.clear.a, surface.clear.g * surface.clear.a,
                     surface.clear.b * surface.clear.a, surface.clear.a);
        glClearStencil(0);
        // Only the first sending clears; a later one would wipe out what the earlier ones drew.
        glClear(std::exchange(surface.toClear, 0));
    }
    // Comes after the clearing, so that a surface on which nothing was drawn is cleared too.
    if (frame.calls.empty()) return;

    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glActiveTexture(GL_TEXTURE0);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(frame.vertexCount * sizeof(Vertex)), frame.vertices.data(),
                 GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(frame.indexCount * sizeof(uint16_t)),
                 frame.indices.data(), GL_STREAM_DRAW);
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    for (GLuint attribute : {kPosition, kTexel, kColor})
        glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(kPosition, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(kTexel, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
    glVertexAttribPointer(kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));

    // Must match the state at the start of the loop: the normal shader, the default blend, no
    // stencil and no scissor. Otherwise a needed change would be skipped.
    Call set;  // what the card is set to
    use(set.shader);
    setBlend(set.blend);
    GLuint bound = 0;
    for (const Call& call : frame.calls) {
        if (call.shader != set.shader) use(call.shader);
        if (!(call.blend == set.blend)) setBlend(call.blend);
        if (!(call.stencil == set.stencil)) setStencil(call.stencil);
        if (!(call.clip == set.clip)) setScissor(call.clip);
        GLuint picture = call.own ? call.own->glName() : white;
        if (call.page >= 0) picture = SharedPages::get().glName(call.page);
        if (picture != bound) glBindTexture(GL_TEXTURE_2D, picture);
        glDrawElements(GL_TRIANGLES, GLsizei(call.indexCount), GL_UNSIGNED_SHORT,
                       at(call.firstIndex * sizeof(uint16_t)));
        bound = picture;
        set = call;
    }
}

// Takes design units to OpenGL's range from -1 to 1: in a design 960 wide, x = 480 becomes 480 * 2
// / 960 - 1 = 0. Uniforms belong to their program, so they are set whenever the program changes.
void Renderer::Impl::use(Shader shader) const {
    const Program& program = programs[size_t(shader)];
    const Size design = surfaces.back().design;
    glUseProgram(program.name);
    glUniform4f(program.place, 2 / design.width, 2 / design.height, -1, -1);
}

// Marking changes only the count, drawing only the colours. The mask is set even without a
// stencil, since a mark before it may have shut the colours off.
void Renderer::Impl::setStencil(Stencil stencil) {
    const bool marks = stencil.kind == Stencil::Up || stencil.kind == Stencil::Down;
    const GLboolean draws = !marks;
    glColorMask(draws, draws, draws, draws);
    if (stencil.kind == Stencil::None) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    // Only pixels at this very level take part. One that an outer polygon shut out has a lower
    // count and stays out.
    glStencilFunc(GL_EQUAL, stencil.level, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, !marks ? GL_KEEP : stencil.kind == Stencil::Up ? GL_INCR : GL_DECR);
}

void Renderer::Impl::setScissor(Rect clip) const {
    if (clip == kEverywhere) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    const Surface& surface = surfaces.back();
    float scaleX = surface.view.width / surface.design.width;
    float scaleY = surface.view.height / surface.design.height;
    // Both edges are rounded, not the width, so neighbours meet: at a scale of 1.5, clips of 1 to
    // 2 and 2 to 3 become pixels 2 to 3 and 3 to 5.
    int left = int(std::lround(surface.view.x + clip.x * scaleX));
    int bottom = int(std::lround(surface.view.y + clip.y * scaleY));
    int right = int(std::lround(surface.view.x + clip.right() * scaleX));
    int top = int(std::lround(surface.view.y + clip.top() * scaleY));
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, right - left, top - bottom);
}

void Renderer::Impl::changeStencil(Stencil stencil) {
    surfaces.back().stencil = stencil;
    batch.isOpen = false;
}

// Counts the pixels of a polygon that stand at `level` up or down.
void Renderer::Impl::mark(const std::vector<Vec2>& polygon, Stencil::Kind upOrDown, int level) {
    std::vector<uint16_t> triangles = triangulate(polygon);
    std::vector<Vertex> corners;
    for (Vec2 point : polygon)
        corners.push_back({point.x, point.y, 0, 0, {}});
    changeStencil({upOrDown, level});
    if (!triangles.empty())
        renderer.triangles(nullptr, Blend(), corners.data(), corners.size(), triangles.data(),
                           triangles.size());
}

// The clip in force cuts this too, so a stencil must be popped under the clip it was pushed with.
void Renderer::Impl::markEverything(Stencil::Kind upOrDown, int level) {
    Size size = surfaces.back().design;
    mark({{0, 0}, {size.width, 0}, {size.width, size.height}, {0, size.height}}, upOrDown, level);
}

// From now on everything is drawn there.
void Renderer::Impl::enter(const Surface& surface) {
    surfaces.push_back(surface);
    renderer.setClip(surface.clips.back());
}

// Each depth has its own framebuffer, so an inner target does not take away the one that is still
// in use outside. The reference lasts only until a deeper target makes the vector grow.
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

bool Renderer::drawsIntoTexture() {
    return g_targets > 0;
}

// 0 without a context; otherwise a number that rises when the context is another than the last
// time, so holders of OpenGL names can tell whether theirs still count.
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
    // A new context may get the address of the old one; after this it still counts as new.
    g_context = nullptr;
}

// What comes next looks different from what was drawn last, or there is no room left.
void Renderer::beginRun(Texture2D* texture, Blend blend, Shader shader, size_t vertices, size_t indices) {
    // Flushing empties the batch, so it comes before the run notes where it starts.
    if (m_batch.vertexCount + vertices > kMaxVertices || m_batch.indexCount + indices > kMaxIndices)
        m_impl->flush();
    m_batch.isOpen = true;
    m_batch.texture = texture;
    m_batch.blend = blend;
    m_batch.shader = shader;
    Run run;
    run.texture = texture;
    run.blend = blend;
    run.shader = shader;
    if (!m_impl->surfaces.empty()) {
        run.stencil = m_impl->surfaces.back().stencil;
        if (!(m_batch.clip == m_impl->surfaces.back().clips.front())) run.clip = m_batch.clip;
    }
    run.mustBeThere = m_impl->mustBeComplete;
    run.firstVertex = m_batch.vertexCount;
    run.firstIndex = m_batch.indexCount;
    m_impl->runs.push_back(std::move(run));
}

void Renderer::setClip(Rect clip) {
    m_batch.isOpen = false;
    m_batch.clip = clip;
    m_batch.clipCenter = clip.center();
    m_batch.clipReach = {clip.width / 2, clip.height / 2};
}

void Renderer::triangles(Texture2D* texture, Blend blend, const Vertex* vertices, size_t vertexCount,
                         const uint16_t* indices, size_t indexCount, Shader shader) {
    // Such a shape would not fit even into the empty batch after a flush.
    if (vertexCount > kMaxVertices || indexCount > kMaxIndices) {
        log("Renderer: a shape of %zu points is too large to draw", vertexCount);
        return;
    }
    if (!joins(texture, blend, shader, vertexCount, indexCount))
        beginRun(texture, blend, shader, vertexCount, indexCount);
    std::copy(vertices, vertices + vertexCount, m_batch.vertices + m_batch.vertexCount);
    // Indices count from the shape's first vertex: with 8 vertices in the batch, 2 becomes 10. So
    // the counts rise only afterwards.
    for (size_t i = 0; i < indexCount; ++i)
        m_batch.indices[m_batch.indexCount + i] = uint16_t(m_batch.vertexCount + indices[i]);
    m_batch.vertexCount += vertexCount;
    m_batch.indexCount += indexCount;
}

void Renderer::line(Vec2 from, Vec2 to, float width, Color4F color) {
    // Across the line in pixels, which are not square in the world when the view is stretched.
    Vec2 scale = getPixelScale();
    // Half the width along the line, in pixels; the next line turns it by 90 degrees and takes it
    // back to units. At a scale of 2, a level line of width 4 gets 1 unit, or 2 pixels, on either
    // side.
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
    // The new clip is cut to the one around it: 80 to 150 within 0 to 100 leaves 80 to 100. Clips
    // that do not meet give a size of 0 and not a negative one, which glScissor would refuse.
    float left = std::max(rect.x, outer.x), bottom = std::max(rect.y, outer.y);
    clips.emplace_back(left, bottom, std::max(0.0f, std::min(rect.right(), outer.right()) - left),
                       std::max(0.0f, std::min(rect.top(), outer.top()) - bottom));
    setClip(clips.back());
}

void Renderer::popClip() {
    if (m_impl->surfaces.empty() || m_impl->surfaces.back().clips.size() < 2) return;
    std::vector<Rect>& clips = m_impl->surfaces.back().clips;
    clips.pop_back();
    setClip(clips.back());
}

// Afterwards the pixels to draw on stand at level + 1. Inverted, all pixels of the level go up and
// those in the polygon come back down: from level 0, the outside ends at 1 and the inside at 0.
void Renderer::pushStencil(const std::vector<Vec2>& polygon, bool inverted) {
    if (m_impl->surfaces.empty()) return;
    const int level = m_impl->surfaces.back().stencil.level;
    if (inverted) {
        m_impl->markEverything(Stencil::Up, level);
        m_impl->mark(polygon, Stencil::Down, level + 1);
    } else {
        m_impl->mark(polygon, Stencil::Up, level);
    }
    m_impl->changeStencil({Stencil::Within, level + 1});
}

void Renderer::popStencil() {
    if (m_impl->surfaces.empty()) return;
    const int level = m_impl->surfaces.back().stencil.level;
    if (level == 0) return;
    // Lowers whatever stands at the top level, which undoes both kinds of push without knowing the
    // polygon.
    m_impl->markEverything(Stencil::Down, level);
    m_impl->changeStencil({level > 1 ? Stencil::Within : Stencil::None, level - 1});
}

Vec2 Renderer::getPixelScale() const {
    if (m_impl->surfaces.empty()) return {1, 1};
    const Surface& surface = m_impl->surfaces.back();
    return {surface.view.width / surface.design.width, surface.view.height / surface.design.height};
}

void Renderer::beginFrame(Rect view, Size design, Color4F clear) {
    m_impl->record(m_impl->present);
    m_impl->drawCalls = m_impl->quads = 0;
    m_impl->isWhole = m_impl->isComplete = true;
    // Before `screen` is read below: a new context sets it here.
    m_impl->ready();
    Surface screen;
    screen.framebuffer = m_impl->screen;
    screen.view = view;
    screen.design = design;
    screen.clips = {Rect({}, design)};
    screen.toClear = GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    screen.clear = clear;
    m_impl->surfaces.clear();
    m_impl->enter(screen);
}

void Renderer::endFrame() {
    m_impl->endFrame(false);
}

bool Renderer::endFrameIfNew() {
    return m_impl->endFrame(true);
}

void Renderer::forgetFrame() {
    // The next endFrameIfNew then sends its frame even if nothing changed.
    m_impl->isShown = false;
}

void Renderer::beginComplete() {
    m_impl->mustBeComplete = true;
    // Whether a picture must be there is noted when a run begins, so the open one must not go on.
    m_batch.isOpen = false;
}

void Renderer::endComplete() {
    m_impl->mustBeComplete = false;
    m_batch.isOpen = false;
}

bool Renderer::isComplete() const {
    // Found out by arrange, so runs that still wait are not counted in yet.
    return m_impl->isComplete;
}

void Renderer::beginTarget(Texture2D* texture, const Color4F* clear) {
    // What waits belongs to the surface below, while send draws on the top one.
    m_impl->flush();
    ++g_targets;
    Surface surface;
    surface.design = texture->getSize();
    surface.view = Rect({}, surface.design);
    surface.clips = {surface.view};
    // The stencil is cleared in any case, the colour only on demand; without it the texture keeps
    // what it shows.
    surface.toClear = GL_STENCIL_BUFFER_BIT;
    if (clear) {
        surface.toClear |= GL_COLOR_BUFFER_BIT;
        surface.clear = *clear;
    }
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
    m_impl->enter(surface);
}

void Renderer::endTarget() {
    if (m_impl->surfaces.empty()) return;
    // Must come before the surface goes; it also does the clearing when nothing was drawn.
    m_impl->flush();
    --g_targets;
    m_impl->surfaces.pop_back();
    setClip(m_impl->surfaces.empty() ? kEverywhere : m_impl->surfaces.back().clips.back());
    // Surfaces on the stack are bound by send; only when none is left must the screen be bound
    // here.
    if (m_impl->surfaces.empty() && m_impl->ready()) glBindFramebuffer(GL_FRAMEBUFFER, m_impl->screen);
}

std::vector<uint8_t> Renderer::readPixels(int width, int height) {
    if (!m_impl->surfaces.empty()) m_impl->flush();
    if (width <= 0 || height <= 0 || !m_impl->ready()) return {};
    size_t row = size_t(width) * 4;
    std::vector<uint8_t> upwards(row * size_t(height)), pixels(upwards.size());
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    // OpenGL gives the lowest row first, while the answer starts with the top one: of 3 rows, row
    // 0 comes from row 2.
    for (size_t y = 0; y < size_t(height); ++y)
        std::memcpy(&pixels[y * row], &upwards[(size_t(height) - 1 - y) * row], row);
    return pixels;
}

// Reads through a framebuffer made for the purpose and then binds the former one again, so that
// later drawing still goes where it did. Rows keep the order of the texture and are not turned
// over as in readPixels. A context must be current.
std::vector<uint8_t> readTexture(unsigned glName, int x, int y, int width, int height) {
    GLint before = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, glName, 0);
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
    glDeleteFramebuffers(1, &framebuffer);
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
    // The surface borrows the pixels instead of copying them; saving only reads them, which allows
    // the cast.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(rgba.data()), width,
                                                              height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    bool good = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!good) log("%s: not written: %s", path.c_str(), SDL_GetError());
    SDL_FreeSurface(surface);
    return good;
}

}  // namespace engine
