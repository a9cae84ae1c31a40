// Drawing without pictures, and pictures that are made while the program runs.
#include "Room.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"

using namespace engine;

namespace showroom {

namespace {

// Makes nodes that are drawn by code: polygons and lines, a triangle strip, pictures composed in a
// render texture, and raw triangles. The window and the bolt compute their points anew in a
// scheduled callback, while the chart, the badge and the curtain are drawn once and then stay as
// they are. The badge and the curtain depend on the order of drawing, because the later blend
// works on what the target already holds. fillDrawing puts each result on a card.
std::vector<Vec2> starPoints(float radius) {
    std::vector<Vec2> points;
    for (int i = 0; i < 10; ++i) {
        float angle = float(i) * 3.14159265f / 5, reach = i % 2 ? radius / 2 : radius;
        points.emplace_back(std::sin(angle) * reach, std::cos(angle) * reach);
    }
    return points;
}

// What lies in the node shows only inside the polygon, which may change in every frame.
Node* createWindow(bool isInverted) {
    auto* window = ClippingNode::create();
    window->setInverted(isInverted);
    Sprite* stripes = Sprite::create("showroom/stripes.png");
    window->addChild(stripes);
    // The closure keeps angle between calls, hence mutable. It grows by 3 radians a second, so the
    // radius swings between 50 and 66 about every 2.1 seconds.
    window->schedule("turn", [window, angle = 0.0f](float dt) mutable {
        std::vector<Vec2> points = starPoints(58 + 8 * std::sin(angle += 3 * dt));
        window->setPolygon(points);
    });
    return window;
}

Node* createChart() {
    const float values[] = {0.9f, 0.6f, 0.75f, 0.5f, 1};
    auto* chart = DrawNode::create();
    std::vector<Vec2> points, edge;
    for (int i = 0; i < 5; ++i) {
        float angle = float(i) * 2 * 3.14159265f / 5;
        edge.push_back(Vec2(std::sin(angle), std::cos(angle)) * 140);
        // Each value shortens the spoke of its corner: 0.6 puts the second one 84 units from the
        // middle instead of 140.
        points.push_back(edge.back() * values[i]);
    }
    chart->polygon(edge, {0, 0, 0, 0.25f});
    chart->polygon(points, {0, 0.92f, 1, 0.35f});
    for (size_t i = 0; i < 5; ++i) {
        chart->line({0, 0}, edge[i], 1, {1, 1, 1, 0.4f});
        chart->line(points[i], points[(i + 1) % 5], 2, {0.08f, 0.82f, 1, 1});
    }
    return chart;
}

// A bolt that looks different in every frame: a strip of triangles with a picture along it.
Node* createBolt() {
    auto* bolt = StripNode::create("showroom/bolt.png");
    bolt->schedule("flicker", [bolt](float) {
        std::vector<StripNode::Point> points;
        for (int i = 0; i <= 10; ++i) {
            // i % 10 is zero at both ends, so the bolt stays fixed at x -160 and 160 while the
            // points between jump up to 25 units up or down.
            float y = i % 10 ? float(drand48() - 0.5) * 50 : 0;
            points.push_back({{float(i) * 32 - 160, y - 8}, {float(i), 1}});
            points.push_back({{float(i) * 32 - 160, y + 8}, {float(i), 0}});
        }
        bolt->setPoints(points);
    });
    return bolt;
}

// Draws a mask, then the pattern only where the mask is. The texture is upside down.
Sprite* createBadge() {
    Ref<Sprite> mask = Sprite::create("showroom/shield.png"),
                pattern = Sprite::create("showroom/stripes.png");
    mask->setBlend({BlendFactor::One, BlendFactor::Zero});
    // Multiplies the pattern by the alpha that the mask left in the target: nothing remains where
    // it is 0, half where it is 0.5. The mask must therefore be drawn first.
    pattern->setBlend({BlendFactor::DstAlpha, BlendFactor::Zero});
    RenderTexture* target = RenderTexture::create(128, 128);
    target->begin({0, 0, 0, 0});
    for (const Ref<Sprite>& sprite : {mask, pattern}) {
        sprite->setPosition(64, 64);
        target->draw(sprite);
    }
    target->end();
    Sprite* badge = Sprite::createWithTexture(target->getTexture());
    badge->setFlipY(true);
    return badge;
}

// A curtain with a hole, as the tutorial has it.
Sprite* createCurtain(Size size, Vec2 hole) {
    Ref<Sprite> light = Sprite::create("showroom/spark.png");
    light->setScale(6);
    light->setPosition(hole);
    // Adds no colour and only takes away: where the spark's alpha is 0.5, the curtain's alpha of
    // 0.85 falls to 0.425, and where it is 1, to 0.
    light->setBlend({BlendFactor::Zero, BlendFactor::OneMinusSrcAlpha});
    RenderTexture* target = RenderTexture::create(int(size.width), int(size.height));
    target->begin({0.05f, 0.03f, 0.12f, 0.85f});
    target->draw(light);
    target->end();
    Sprite* curtain = Sprite::createWithTexture(target->getTexture());
    curtain->setFlipY(true);
    return curtain;
}

// Triangles of one's own, given to the renderer in world space.
void drawWheel(Renderer& renderer, const Transform& place) {
    constexpr int kCorners = 36;
    std::vector<Vertex> vertices;
    std::vector<uint16_t> triangles;
    // Runs one step past the last corner, so the rim ends where it began: 37 steps give 74
    // vertices and 36 triangles.
    for (int i = 0; i <= kCorners; ++i) {
        float angle = float(i) * 2 * 3.14159265f / kCorners;
        auto part = [&](float shift) { return uint8_t(127 + 127 * std::sin(angle + shift)); };
        Vec2 middle = place.apply({0, 0}), edge = place.apply(Vec2(std::cos(angle), std::sin(angle)) * 60);
        vertices.push_back({middle.x, middle.y, 0, 0, {255, 255, 255, 255}});
        vertices.push_back({edge.x, edge.y, 0, 0, {part(0), part(2.1f), part(4.2f), 255}});
        if (i == 0) continue;
        // Step i adds the middle as vertex 2i and the rim point as 2i + 1. The triangle takes the
        // previous middle, the previous rim point and the new one: for i = 1 these are 0, 1 and 3.
        for (int corner : {2 * i - 2, 2 * i - 1, 2 * i + 1})
            triangles.push_back(uint16_t(corner));
    }
    renderer.triangles(nullptr, Blend::normal(), vertices.data(), vertices.size(), triangles.data(),
                       triangles.size());
}

}  // namespace

void fillDrawing(Board& board) {
    board.show("Shown inside a polygon", createWindow(false));
    board.show("Shown outside of it", createWindow(true));
    board.show("Polygons and lines", createChart(), 2, 2);
    board.show("A strip of triangles", createBolt(), 2);
    board.show("Drawn into a texture", createBadge());
    board.show("Triangles of one's own", CustomDrawNode::create(drawWheel));

    Widget* town = board.card("A curtain with a hole", 2);
    Sprite* sky = Sprite::create("showroom/sky.png");
    sky->setContentSize({350, 140});
    sky->setPosition(town->getMiddle());
    town->addChild(sky);
    Sprite* curtain = createCurtain({350, 140}, {240, 70});
    curtain->setPosition(town->getMiddle());
    town->addChild(curtain);

    Widget* layers = board.card("Coloured layers that fade", 6);
    for (int i = 0; i < 7; ++i) {
        auto* layer = ColorLayer::create({uint8_t(60 + i * 30), 120, uint8_t(250 - i * 30), 200}, 120, 110);
        layer->setPosition(33 + float(i) * 153, 25);
        // Both delays add up to 0.9 seconds for each layer, so every round takes 1.9 seconds and
        // the layers keep their distance in time.
        layer->runAction(repeatForever(sequence(
            {delay(0.15f * float(i)), fadeTo(0.5f, 60), fadeTo(0.5f, 200), delay(0.15f * float(6 - i))})));
        layers->addChild(layer);
    }
}

}  // namespace showroom
