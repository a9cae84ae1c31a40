#pragma once

#include <cmath>
#include <cstdint>

// Values that everybody passes around. Units are design points with the origin at the bottom left and y up.
namespace engine {

struct Vec2 {
    float x = 0;
    float y = 0;

    Vec2() = default;
    Vec2(float x, float y) : x(x), y(y) {}

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    Vec2 operator/(float f) const { return {x / f, y / f}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    bool operator==(Vec2 o) const { return x == o.x && y == o.y; }
    bool operator!=(Vec2 o) const { return !(*this == o); }

    float length() const { return std::sqrt(x * x + y * y); }
    float distance(Vec2 o) const { return (*this - o).length(); }
    // The zero vector stays as it is.
    Vec2 normalized() const {
        float l = length();
        return l > 0 ? *this / l : *this;
    }
    // Radians, counted against the clock from the x axis.
    float angle() const { return std::atan2(y, x); }
};

struct Size {
    float width = 0;
    float height = 0;

    Size() = default;
    Size(float width, float height) : width(width), height(height) {}
    bool operator==(Size o) const { return width == o.width && height == o.height; }
    bool operator!=(Size o) const { return !(*this == o); }
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    Rect() = default;
    Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
    Rect(Vec2 origin, Size size) : x(origin.x), y(origin.y), width(size.width), height(size.height) {}
    bool operator==(Rect o) const { return x == o.x && y == o.y && width == o.width && height == o.height; }

    float right() const { return x + width; }
    float top() const { return y + height; }
    Vec2 center() const { return {x + width / 2, y + height / 2}; }
    bool contains(Vec2 p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
    bool intersects(Rect o) const { return x < o.right() && o.x < right() && y < o.top() && o.y < top(); }
};

struct Color3B {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;

    Color3B() = default;
    Color3B(uint8_t r, uint8_t g, uint8_t b) : r(r), g(g), b(b) {}
    bool operator==(Color3B o) const { return r == o.r && g == o.g && b == o.b; }
    bool operator!=(Color3B o) const { return !(*this == o); }
};

struct Color4B {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    uint8_t a = 255;

    Color4B() = default;
    Color4B(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
    Color4B(Color3B c, uint8_t a = 255) : r(c.r), g(c.g), b(c.b), a(a) {}
    bool operator==(Color4B o) const { return r == o.r && g == o.g && b == o.b && a == o.a; }
};

struct Color4F {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    Color4F() = default;
    Color4F(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
};

// Values outside 0 to 1 are taken as the nearest end.
inline Color4B toBytes(Color4F color) {
    auto byte = [](float value) {
        return uint8_t(value > 0 ? (value < 1 ? value * 255 + 0.5f : 255.0f) : 0.0f);
    };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

// A plane transform: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

    // First `inner`, then this: parent * child.
    Transform operator*(const Transform& inner) const {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    // A transform that flattens everything (scale 0) has no inverse: answers the identity.
    Transform inverted() const {
        float det = a * d - b * c;
        if (det == 0) return {};
        float f = 1 / det;
        return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
    }
};

}  // namespace engine
