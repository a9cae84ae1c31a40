/*
 * Draws coloured shapes, clipped children, partial sprites, parallax layers, textured strips and
 * off-screen pictures. Most draw() methods here take the node's world transform, turn local points
 * into world vertices themselves and hand these to the Renderer with the displayed colour or
 * opacity. ClippingNode overrides visit() instead, because its clip has to surround the drawing of
 * its children. ParallaxNode draws nothing itself and only keeps its layers in place whenever its
 * own position is set. RenderTexture is no node: between its begin() and end() the Director's
 * renderer draws into its texture.
 */
#include "engine/DrawNodes.h"

#include "engine/Director.h"
#include "engine/Log.h"
#include "engine/Polygon.h"

namespace engine {

namespace {

// Adding 127 before the division rounds to the nearest step. 255 leaves the other factor as it is:
// (200 * 255 + 127) / 255 = 200.
Color4B multiply(Color4B a, Color4B b) {
    auto byte = [](int x, int y) { return uint8_t((x * y + 127) / 255); };
    return {byte(a.r, b.r), byte(a.g, b.g), byte(a.b, b.b), byte(a.a, b.a)};
}

Color4B displayedColor(const Node& node) {
    return {node.getDisplayedColor(), node.getDisplayedOpacity()};
}

// An empty list gets a default Rect, since the search starts from points[0].
Rect boundsOf(const std::vector<Vec2>& points) {
    if (points.empty()) return {};
    Vec2 low = points[0], high = points[0];
    for (Vec2 point : points) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

std::vector<Vec2> transformed(const std::vector<Vec2>& points, const Transform& transform) {
    std::vector<Vec2> result;
    result.reserve(points.size());
    for (Vec2 point : points)
        result.push_back(transform.apply(point));
    return result;
}

// Holds when the sides alternate between exactly vertical and exactly horizontal. The comparison
// has no tolerance: a slightly turned rectangle fails, and ClippingNode then takes the stencil.
bool isUprightRectangle(const std::vector<Vec2>& points) {
    if (points.size() != 4) return false;
    for (size_t i = 0; i < 4; ++i) {
        Vec2 side = points[(i + 1) % 4] - points[i], next = points[(i + 2) % 4] - points[(i + 1) % 4];
        if (!((side.x == 0 && next.y == 0) || (side.y == 0 && next.x == 0))) return false;
    }
    return true;
}

// Counts the edges that a ray from p to the right crosses; an odd number means inside. For p = (5,
// 5) in a square from 0 to 10 only the right edge counts, so it is inside. The first test also
// skips level edges, which would divide by zero. An empty polygon contains nothing, as the loop
// never runs.
bool contains(const std::vector<Vec2>& polygon, Vec2 p) {
    bool inside = false;
    for (size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++) {
        Vec2 a = polygon[i], b = polygon[j];
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}

}  // namespace

ColorLayer* ColorLayer::create(Color4B color, float width, float height) {
    return make<ColorLayer>(color, width, height);
}

// The alpha becomes the node's opacity rather than part of a stored colour; displayedColor() joins
// the two again in draw().
bool ColorLayer::init(Color4B color, float width, float height) {
    setColor({color.r, color.g, color.b});
    setOpacity(color.a);
    setContentSize({width, height});
    return Node::init();
}

void ColorLayer::draw(Renderer& renderer) {
    Size size = getContentSize();
    Color4B color = displayedColor(*this);
    if (color.a == 0) return;
    const Transform& place = getWorldTransform();
    Vec2 corner = place.apply({0, 0});
    // The two sides as world vectors, so that a turned or skewed layer keeps its shape.
    Vec2 right(place.a * size.width, place.b * size.width), up(place.c * size.height, place.d * size.height);
    if (!renderer.isVisible(corner, right, up)) return;
    Vertex* vertex = renderer.beginQuad(nullptr, Blend(), Shader::Normal);
    // The corners go in zigzag order: lower left, lower right, upper left, upper right.
    for (Vec2 point : {corner, corner + right, corner + up, corner + right + up})
        *vertex++ = {point.x, point.y, 0, 0, color};
}

// Triangulated once here. The indexes stay right when the node moves, since draw() transforms only
// the points. Width 0 marks a filled shape.
void DrawNode::polygon(const std::vector<Vec2>& points, Color4F fill) {
    m_shapes.push_back({points, triangulate(points), 0, fill});
}

void DrawNode::line(Vec2 from, Vec2 to, float width, Color4F color) {
    m_shapes.push_back({{from, to}, {}, width, color});
}

void DrawNode::clear() {
    m_shapes.clear();
}

void DrawNode::draw(Renderer& renderer) {
    const Transform& place = getWorldTransform();
    std::vector<Vertex> vertices;
    for (const Shape& shape : m_shapes) {
        // Culling needs world space. The box is widened by the line's width, as the two ends of a
        // level line alone span no height: from x 0 to 100 with width 4 it becomes 108 by 8.
        Rect box = boundsOf(transformed(shape.points, place));
        float edge = shape.width;
        if (!renderer.isVisible({box.x - edge, box.y - edge, box.width + 2 * edge, box.height + 2 * edge}))
            continue;
        Color4F color = shape.color;
        // Only the opacity of the node is applied; its colour does not tint the shapes.
        color.a *= float(getDisplayedOpacity()) / 255;
        if (shape.width > 0) {
            // Only the ends are transformed. The width is passed on as it is, whatever the scale
            // of the node.
            renderer.line(place.apply(shape.points[0]), place.apply(shape.points[1]), shape.width, color);
            continue;
        }
        vertices.clear();
        for (Vec2 point : shape.points) {
            Vec2 world = place.apply(point);
            vertices.push_back({world.x, world.y, 0, 0, toBytes(color)});
        }
        renderer.triangles(nullptr, Blend(), vertices.data(), vertices.size(), shape.triangles.data(),
                           shape.triangles.size());
    }
}

// The polygon is transformed anew on each visit, so it follows the node. Each push needs its pop
// after the children, or the clip would hold for whatever is drawn next.
void ClippingNode::visit(Renderer& renderer) {
    if (!isVisible()) return;
    std::vector<Vec2> polygon = transformed(m_polygon, getWorldTransform());
    // Fewer than three points enclose nothing: the plain node then shows nothing, while an
    // inverted one hides nothing and must go on.
    if (!m_inverted && (polygon.size() < 3 || !renderer.isVisible(boundsOf(polygon)))) return;
    // The stencil costs several calls, an upright rectangle none.
    if (!m_inverted && isUprightRectangle(polygon)) {
        renderer.pushClip(boundsOf(polygon));
        Node::visit(renderer);
        renderer.popClip();
        return;
    }
    renderer.pushStencil(polygon, m_inverted);
    Node::visit(renderer);
    renderer.popStencil();
}

// Tested in local space against the untransformed polygon. The comparison turns the answer round
// for an inverted node, so touches pass where children show.
bool ClippingNode::letsTouchThrough(Vec2 worldPoint) const {
    return contains(m_polygon, toLocal(worldPoint)) != m_inverted;
}

ProgressNode* ProgressNode::create(Sprite* sprite) {
    return make<ProgressNode>(sprite);
}

// The sprite is held but not added as a child; draw() paints it with this node's transform, so its
// own position does not count.
bool ProgressNode::init(Sprite* sprite) {
    if (!sprite) return false;
    m_sprite = sprite;
    setContentSize(sprite->getContentSize());
    setAnchorPoint({0.5f, 0.5f});
    return Node::init();
}

void ProgressNode::setPercent(float percent) {
    m_percent = percent > 0 ? std::min(percent, 100.0f) : 0;  // not a number counts as nothing
}

// With rate (1, 0) and 25 percent, width is 0.25 and height 1. A midpoint x of 0.5 puts the left
// edge at 0.5 * 0.75 = 0.375, so the bar grows evenly to both sides.
void ProgressNode::draw(Renderer& renderer) {
    float width = 1 - m_changeRate.x * (1 - m_percent / 100);
    float height = 1 - m_changeRate.y * (1 - m_percent / 100);
    Rect share(m_midpoint.x * (1 - width), m_midpoint.y * (1 - height), width, height);
    m_sprite->drawPart(renderer, getWorldTransform(),
                       multiply(displayedColor(*this), displayedColor(*m_sprite)), share);
}

// The parent is checked because addChild() may not have taken the layer. Setting the unchanged
// position again puts the new layer in its place at once.
void ParallaxNode::addLayer(Node* layer, int z, Vec2 ratio, Vec2 offset) {
    addChild(layer, z);
    if (!layer || layer->getParent() != this) return;
    m_layers.push_back({layer, ratio, offset});
    setPosition(getPosition());
}

void ParallaxNode::setPosition(Vec2 position) {
    Node::setPosition(position);
    for (const Layer& layer : m_layers)
        if (layer.node)
            layer.node->setPosition(position.x * (layer.ratio.x - 1) + layer.offset.x,
                                    position.y * (layer.ratio.y - 1) + layer.offset.y);
}

// Also sweeps out entries whose node has died in the meantime, since the weak references do not
// remove themselves.
void ParallaxNode::removeChild(Node* child, bool cleanup) {
    auto gone = [&](const Layer& layer) { return !layer.node || layer.node == child; };
    m_layers.erase(std::remove_if(m_layers.begin(), m_layers.end(), gone), m_layers.end());
    Node::removeChild(child, cleanup);
}

void ParallaxNode::removeAllChildren(bool cleanup) {
    m_layers.clear();
    Node::removeAllChildren(cleanup);
}

StripNode* StripNode::create(const std::string& file) {
    return make<StripNode>(file);
}

bool StripNode::init(const std::string& file) {
    m_texture = TextureCache::get().load(file);
    if (!m_texture) return false;
    m_texture->setRepeat(true);
    return Node::init();
}

// From the third point on, each point forms a triangle with the two before it: five points give
// (0, 1, 2), (1, 2, 3) and (2, 3, 4). Fewer than three points draw nothing.
void StripNode::draw(Renderer& renderer) {
    if (m_points.size() < 3) return;
    const Transform& place = getWorldTransform();
    Color4B color = displayedColor(*this);
    std::vector<Vertex> vertices;
    std::vector<uint16_t> triangles;
    for (const Point& point : m_points) {
        Vec2 world = place.apply(point.position);
        vertices.push_back({world.x, world.y, point.uv.x, point.uv.y, color});
        if (vertices.size() < 3) continue;
        for (size_t back = 3; back > 0; --back)
            triangles.push_back(uint16_t(vertices.size() - back));
    }
    renderer.triangles(m_texture, m_blend, vertices.data(), vertices.size(), triangles.data(),
                       triangles.size());
}

CustomDrawNode* CustomDrawNode::create(std::function<void(Renderer&, const Transform&)> function) {
    return make<CustomDrawNode>(std::move(function));
}

bool CustomDrawNode::init(std::function<void(Renderer&, const Transform&)> function) {
    m_function = std::move(function);
    return Node::init();
}

void CustomDrawNode::draw(Renderer& renderer) {
    if (m_function) m_function(renderer, getWorldTransform());
}

RenderTexture* RenderTexture::create(int width, int height) {
    return make<RenderTexture>(width, height);
}

bool RenderTexture::init(int width, int height) {
    m_texture = Texture2D::create(width, height, {});
    return m_texture != nullptr;
}

// Passes no clear colour; the other begin() hands one over.
void RenderTexture::begin() {
    Director::get().renderer().beginTarget(m_texture, nullptr);
}

void RenderTexture::begin(Color4F clear) {
    Director::get().renderer().beginTarget(m_texture, &clear);
}

// Goes through visit(), so the children of the node are drawn too. Call it between begin() and
// end(), as it uses whatever target the renderer has at that moment.
void RenderTexture::draw(Node* node) {
    if (node) node->visit(Director::get().renderer());
}

void RenderTexture::end() {
    Director::get().renderer().endTarget();
}

}  // namespace engine
