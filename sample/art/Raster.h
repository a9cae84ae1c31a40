#pragma once

#include <string>
#include <vector>

// Shapes as soft masks: outlines are turned into the share of each pixel that they cover. Everything that
// makes a picture look good (shading, rims, shadows, glows) is worked out from such masks, so that it fits
// any shape.
namespace art {

struct Point {
    float x = 0, y = 0;
};
inline Point operator+(Point a, Point b) {
    return {a.x + b.x, a.y + b.y};
}
inline Point operator-(Point a, Point b) {
    return {a.x - b.x, a.y - b.y};
}
inline Point operator*(Point a, float f) {
    return {a.x * f, a.y * f};
}
float length(Point a);

// Where a drawing's own points (y up) lie in the picture (pixels, y down).
struct Matrix {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
    Point operator*(Point p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Matrix operator*(const Matrix& m) const;
    float scale() const;
    static Matrix move(Point by) { return {1, 0, 0, 1, by.x, by.y}; }
    static Matrix stretch(float x, float y) { return {x, 0, 0, y, 0, 0}; }
    static Matrix turn(float degreesClockwise);
};

struct Box {
    int x = 0, y = 0, w = 0, h = 0;
    Box grown(int by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
    Box common(const Box& other) const;
};

// Values for the pixels of a box; 0 outside of it.
struct Mask : Box {
    std::vector<float> values;

    Mask() = default;
    explicit Mask(const Box& box, float value = 0);
    float* row(int line) { return values.data() + size_t(line - y) * w; }
    const float* row(int line) const { return values.data() + size_t(line - y) * w; }
    float at(int column, int line) const {
        return column < x || line < y || column >= x + w || line >= y + h ? 0 : row(line)[column - x];
    }
    // The same values in another box.
    Mask in(const Box& box) const;
};

using Contour = std::vector<Point>;

// Closed curves through the points; a sharp one is a corner.
Contour smooth(const Contour& points, const std::vector<bool>& sharp, bool closed);
Contour ellipse(Point centre, float rx, float ry);
Contour roundedBox(Point centre, float w, float h, float radius);

// What the contours cover within the canvas. Those that overlap count as one.
Mask fill(std::vector<Contour> contours, const Box& canvas);
// A brush stroke; its width goes from the first to the second value.
Mask stroke(const Contour& points, float from, float to, bool closed, const Box& canvas);

Mask blur(const Mask& mask, float radius);
// How far each pixel lies inside the edge; negative outside.
Mask distance(const Mask& mask);

// Smooth noise from 0 to 1 with finer and finer detail.
float noise(float x, float y, int octaves = 4);
// Repeatable numbers from 0 to 1.
float chance(unsigned& seed);

}  // namespace art
