// 10,000 moving, rotating sprites of one sheet. Two pairs, each beside the least that could do the same:
// a whole frame with drawing against a bare program that fills and draws the same vertices, and a frame
// without a drawing context against the transform loop alone.

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include "engine/Director.h"
#include "engine/Sprite.h"
#include "engine/View.h"

using namespace engine;

namespace {

// Four vertices each make 40,000. The 16-bit indices of wholeFrameBare can address 65,536, so more
// than 16,384 sprites would not fit there.
constexpr int kCount = 10000;
// A quarter of the sheet's 64 pixels; the texture coordinates of wholeFrameBare, in steps of 0.25,
// depend on that.
constexpr float kSize = 16;
constexpr float kRadians = 3.14159265f / 180;
constexpr float kStep = 1.0f / 60;

// Without a graphics card the system draws in software. On one thread, others' work blurs the result less.
const int kOneThread = setenv("LP_NUM_THREADS", "0", 0);

struct Mover {
    Vec2 position;
    Vec2 speed;
    float rotation;

    Mover() = default;
    // A grid of 100 columns and 100 rows: number 205 starts at (55, 12), the last one at (1089,
    // 594), so all begin within 1136 by 640.
    explicit Mover(int i) : position(float(i % 100) * 11, float(i / 100) * 6) {
        // From -3 to 3 across and from -2 to 2 upwards. Number 17 gets (0, 0): it only turns.
        speed = {float(i % 7) - 3, float(i % 5) - 2};
        rotation = float(i);
    }
    void step(float dt) {
        position += speed * dt;
        // The position isn't pulled back to the edge. With the same dt the next step undoes the
        // last one: from 0 at speed -3 it goes to -0.05, turns round, and is back at 0.
        if (position.x < 0 || position.x > 1136) speed.x = -speed.x;
        if (position.y < 0 || position.y > 640) speed.y = -speed.y;
        // In degrees: 1.5 in a frame of 1/60 second.
        rotation += 90 * dt;
    }
};

// What a game does for things that move: a sprite that places itself in every frame.
class MovingSprite : public Sprite {
public:
    void update(float dt) override {
        // The same step as in the bare loops, so both sides move alike and differ only in what the
        // engine adds.
        mover.step(dt);
        setPosition(mover.position);
        setRotation(mover.rotation);
    }
    Mover mover;
};

Texture2D* sheet() {
    // 64 * 64 pixels of four bytes. The values wrap at 256, byte 37 becoming 259 - 256 = 3, so the
    // picture isn't of one colour.
    std::vector<uint8_t> pixels(64 * 64 * 4);
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = uint8_t(i * 7);
    return Texture2D::create(64, 64, pixels);
}

void fillScene() {
    Node* scene = Node::create();
    // Held here until the sprites have been given the texture.
    Ref<Texture2D> texture = sheet();
    for (int i = 0; i < kCount; ++i) {
        auto* sprite = make<MovingSprite>();
        sprite->mover = Mover(i);
        sprite->setTexture(texture);
        // Four pictures lie side by side: number 6 takes the one that starts at x = 32.
        sprite->setTextureRect({float(i % 4) * kSize, 0, kSize, kSize});
        // Without this, update wouldn't be called and the sprite would stand still.
        sprite->scheduleUpdate();
        scene->addChild(sprite);
    }
    // Before the pool is drained: the plain pointer doesn't keep the scene alive, the Director
    // does.
    Director::get().runScene(scene);
    drainPool();
}

void report(benchmark::State& state) {
    // Read before the scene is taken away, so that it belongs to the frames just measured.
    state.counters["draw calls"] = Director::get().renderer().getDrawCalls();
    Director::get().runScene(nullptr);
}

std::vector<Mover> movers() {
    std::vector<Mover> all;
    for (int i = 0; i < kCount; ++i)
        all.emplace_back(i);
    return all;
}

void withoutDrawingBare(benchmark::State& state) {
    std::vector<Mover> all = movers();
    std::vector<Transform> transforms(kCount);
    for (auto _ : state) {
        for (int i = 0; i < kCount; ++i) {
            all[i].step(kStep);
            float sine = std::sin(all[i].rotation * kRadians), cosine = std::cos(all[i].rotation * kRadians);
            Vec2 p = all[i].position;
            float half = kSize / 2;
            // Turns about the middle of the sprite: the last two values are chosen so that the
            // point (8, 8) lands exactly on p. At 0 degrees the corner lies at (p.x - 8, p.y - 8).
            transforms[i] = {
                cosine, -sine, sine, cosine, p.x - (cosine + sine) * half, p.y - (cosine - sine) * half};
        }
        benchmark::DoNotOptimize(transforms.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(withoutDrawingBare)->Unit(benchmark::kMicrosecond);

void withoutDrawingEngine(benchmark::State& state) {
    // Another benchmark may have left a view open, and then the steps would draw.
    Director::get().closeView();
    fillScene();
    for (auto _ : state)
        Director::get().step(kStep);
    report(state);
}
BENCHMARK(withoutDrawingEngine)->Unit(benchmark::kMicrosecond);

// What nobody sees: hidden, or beyond the edge of the screen.
void unseen(benchmark::State& state) {
    Director::get().closeView();
    fillScene();
    for (const Ref<Node>& sprite : Director::get().getScene()->getChildren()) {
        // Otherwise update would set the position again in the next frame and bring the sprites
        // back onto the screen.
        sprite->unscheduleUpdate();
        // Far enough for any rotation: the diagonal of a sprite is less than 23.
        if (state.range(0)) sprite->setPosition(-100, -100);
        if (!state.range(0)) sprite->setVisible(false);
    }
    for (auto _ : state)
        Director::get().step(kStep);
    report(state);
}
BENCHMARK(unseen)->Unit(benchmark::kMicrosecond)->ArgName("off screen")->Arg(0)->Arg(1);

GLuint compile(GLenum kind, const char* source) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return shader;
}

void wholeFrameBare(benchmark::State& state) {
    // There must be a context before the first GL call.
    if (!Director::get().openView("bench")) return state.SkipWithError("no drawing context");
    GLuint program = glCreateProgram();
    // Brings pixels to the range from -1 to 1: x = 568 becomes 568 * 2 / 1136 - 1 = 0, the middle.
    glAttachShader(program, compile(GL_VERTEX_SHADER, R"(
        attribute vec2 position; attribute vec2 texel; attribute vec4 color;
        varying vec4 tint; varying vec2 point;
        void main() {
            gl_Position = vec4(position * vec2(2.0 / 1136.0, 2.0 / 640.0) - 1.0, 0.0, 1.0);
            tint = color;
            point = texel;
        })"));
    // The sampler is never set: it starts at 0, which is also the texture unit active at the
    // start.
    glAttachShader(program, compile(GL_FRAGMENT_SHADER, R"(
        precision highp float;
        uniform sampler2D picture;
        varying vec4 tint; varying vec2 point;
        void main() { gl_FragColor = texture2D(picture, point) * tint; })"));
    // Locations take effect only when the program is linked, so they are bound before. The numbers
    // are those used for the attribute pointers below.
    glBindAttribLocation(program, 0, "position");
    glBindAttribLocation(program, 1, "texel");
    glBindAttribLocation(program, 2, "color");
    glLinkProgram(program);
    Ref<Texture2D> texture = sheet();

    std::vector<Mover> all = movers();
    std::vector<Vertex> vertices(kCount * 4);
    // Two triangles for each sprite, sharing the edge between corners 1 and 2. Sprite 1 gives 4,
    // 5, 6, 6, 5, 7. The indices never change, so they are made once.
    std::vector<uint16_t> indices;
    for (int i = 0; i < kCount; ++i)
        for (int corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(uint16_t(i * 4 + corner));
    GLuint buffers[2];
    glGenBuffers(2, buffers);
    for (auto _ : state) {
        for (int i = 0; i < kCount; ++i) {
            all[i].step(kStep);
            float sine = std::sin(all[i].rotation * kRadians), cosine = std::cos(all[i].rotation * kRadians);
            for (int corner = 0; corner < 4; ++corner) {
                // The low bit of the corner means right, the high bit top: 0 is (-8, -8), 1 is (8,
                // -8), 2 is (-8, 8), 3 is (8, 8). The texture coordinates follow the same bits:
                // for sprite 6, corner 1, u is (2 + 1) / 4 = 0.75.
                float x = corner % 2 ? kSize / 2 : -kSize / 2, y = corner / 2 ? kSize / 2 : -kSize / 2;
                vertices[i * 4 + corner] = {all[i].position.x + cosine * x + sine * y,
                                            all[i].position.y - sine * x + cosine * y,
                                            float(i % 4 + corner % 2) / 4,
                                            corner / 2 ? 0.0f : 0.25f,
                                            {}};
            }
        }
        glViewport(0, 0, 1136, 640);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glBindTexture(GL_TEXTURE_2D, texture->glName());
        glUseProgram(program);
        glEnable(GL_BLEND);
        // For colours already multiplied by their alpha.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(),
                     GL_STREAM_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint16_t)), indices.data(),
                     GL_STREAM_DRAW);
        for (GLuint attribute : {0, 1, 2})
            glEnableVertexAttribArray(attribute);
        // While a buffer is bound, GL takes the pointer as an offset into that buffer.
        auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        // Refers to the buffer bound to GL_ARRAY_BUFFER at this moment, so it must follow the
        // binding above.
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(0));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
        // Normalized: a byte of 255 arrives in the shader as 1.0.
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
        glDrawElements(GL_TRIANGLES, GLsizei(indices.size()), GL_UNSIGNED_SHORT, nullptr);
        Director::get().getView()->swap();
        // Waits until everything is drawn; without it the clock would mostly show how fast
        // commands are handed over.
        glFinish();
    }
    glDeleteBuffers(2, buffers);
    glDeleteProgram(program);
}
BENCHMARK(wholeFrameBare)->Unit(benchmark::kMicrosecond);

void wholeFrameEngine(benchmark::State& state) {
    if (!Director::get().openView("bench")) return state.SkipWithError("no drawing context");
    fillScene();
    for (auto _ : state) {
        Director::get().step(kStep);
        // As in the bare frame, so that both times include the drawing itself.
        glFinish();
    }
    report(state);
}
BENCHMARK(wholeFrameEngine)->Unit(benchmark::kMicrosecond);

}  // namespace
