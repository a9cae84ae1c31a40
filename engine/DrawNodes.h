#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "engine/Renderer.h"
#include "engine/Sprite.h"

// Nodes that draw something else than a picture, or draw their children in another way.
namespace engine {

// A filled rectangle; fades like any node. Its anchor is the lower-left corner.
class ColorLayer : public Node {
public:
    static ColorLayer* create(Color4B color, float width, float height);
    bool init(Color4B color, float width, float height);
    void draw(Renderer& renderer) override;
};

// Filled polygons and lines, kept until clear().
class DrawNode : public Node {
public:
    static DrawNode* create() { return make<DrawNode>(); }
    void polygon(const std::vector<Vec2>& points, Color4F fill);  // any simple polygon
    void line(Vec2 from, Vec2 to, float width, Color4F color);
    void clear();
    void draw(Renderer& renderer) override;

private:
    struct Shape {
        std::vector<Vec2> points;
        std::vector<uint16_t> triangles;  // of a filled polygon
        float width = 0;                  // of a line
        Color4F color;
    };
    std::vector<Shape> m_shapes;
};

// Shows its children only inside a polygon (or, inverted, only outside), which may change in every frame.
class ClippingNode : public Node {
public:
    static ClippingNode* create() { return make<ClippingNode>(); }
    void setPolygon(const std::vector<Vec2>& points) { m_polygon = points; }
    void setInverted(bool inverted) { m_inverted = inverted; }
    void visit(Renderer& renderer) override;

protected:
    bool letsTouchThrough(Vec2 worldPoint) const override;

private:
    std::vector<Vec2> m_polygon;
    bool m_inverted = false;
};

// A sprite that is shown in part: 0 nothing, 100 everything. A bar that grows from its midpoint.
class ProgressNode : public Node {
public:
    static ProgressNode* create(Sprite* sprite);
    bool init(Sprite* sprite);
    void setPercent(float percent);  // clamped to 0..100
    float getPercent() const { return m_percent; }
    void setMidpoint(Vec2 midpoint) { m_midpoint = midpoint; }  // (0, 0): grows from the lower left
    void setChangeRate(Vec2 rate) { m_changeRate = rate; }      // (1, 0): only the width grows
    Sprite* getSprite() const { return m_sprite; }
    void draw(Renderer& renderer) override;

private:
    Ref<Sprite> m_sprite;
    Vec2 m_midpoint;
    Vec2 m_changeRate{1, 0};
    float m_percent = 0;
};

// Layers of a map that move at different speeds. A layer stands at: position of this node x (ratio - 1) +
// offset, also when points are converted in mid-frame.
class ParallaxNode : public Node {
public:
    static ParallaxNode* create() { return make<ParallaxNode>(); }
    void addLayer(Node* layer, int z, Vec2 ratio, Vec2 offset);
    void setPosition(Vec2 position) override;
    using Node::setPosition;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;

private:
    struct Layer {
        Weak<Node> node;
        Vec2 ratio;
        Vec2 offset;
    };
    std::vector<Layer> m_layers;
};

// A textured strip of triangles: points in this node's space with texture coordinates (0 to 1 and beyond, the
// texture repeats). Lightning and ribbons.
class StripNode : public Node {
public:
    struct Point {
        Vec2 position;
        Vec2 uv;
    };
    static StripNode* create(const std::string& file);
    bool init(const std::string& file);
    void setPoints(std::vector<Point> points) { m_points = std::move(points); }
    void setBlend(Blend blend) { m_blend = blend; }
    Texture2D* getTexture() const { return m_texture; }
    void draw(Renderer& renderer) override;

private:
    Ref<Texture2D> m_texture;
    std::vector<Point> m_points;
    Blend m_blend = Blend::premultiplied();
};

// Calls a function to draw, with the renderer and the node's world transform.
class CustomDrawNode : public Node {
public:
    static CustomDrawNode* create(std::function<void(Renderer&, const Transform&)> function);
    bool init(std::function<void(Renderer&, const Transform&)> function);
    void draw(Renderer& renderer) override;

private:
    std::function<void(Renderer&, const Transform&)> m_function;
};

// Draws nodes into a texture. The texture is upside down: sprites made from it call setFlipY(true).
class RenderTexture : public Object {
public:
    static RenderTexture* create(int width, int height);
    bool init(int width, int height);
    // Draws between begin and end; nodes need no parent and are placed in the texture's space.
    void begin();
    void begin(Color4F clear);
    void draw(Node* node);
    void end();
    Texture2D* getTexture() const { return m_texture; }

private:
    Ref<Texture2D> m_texture;
};

}  // namespace engine
