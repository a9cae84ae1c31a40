/*
 * Cuts polygons into triangles by taking off ears. The direction is found first and the points are
 * listed counterclockwise, so that one sign tells outward corners from inward ones. Each round
 * then removes one point, which ends the loop for crossing edges too: n points give n - 2
 * triangles.
 */
#include "engine/Polygon.h"

namespace engine {

namespace {

// Twice the signed area of the triangle, positive when a, b, c turn left: (0,0), (1,0), (0,1)
// gives 1.
float cross(Vec2 a, Vec2 b, Vec2 c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

// Holds for a triangle that turns left; points on its edge count as inside.
bool inside(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
    return cross(a, b, p) >= 0 && cross(b, c, p) >= 0 && cross(c, a, p) >= 0;
}

}  // namespace

// Cuts off one corner after the other whose triangle holds no other point.
std::vector<uint16_t> triangulate(const std::vector<Vec2>& polygon) {
    std::vector<uint16_t> triangles;
    if (polygon.size() < 3 || polygon.size() > 65535) return triangles;
    float area = 0;
    for (size_t i = 0; i < polygon.size(); ++i) {
        Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
        area += a.x * b.y - b.x * a.y;
    }
    std::vector<uint16_t> left(polygon.size());
    for (size_t i = 0; i < left.size(); ++i)
        left[i] = uint16_t(area >= 0 ? i : left.size() - 1 - i);

    auto point = [&](size_t i) { return polygon[left[i % left.size()]]; };
    // Adding the size first keeps i - 1 from going below zero at corner 0.
    auto turn = [&](size_t i) { return cross(point(i + left.size() - 1), point(i), point(i + 1)); };
    auto isEar = [&](size_t i) {
        if (turn(i) <= 0) return false;
        Vec2 a = point(i + left.size() - 1), b = point(i), c = point(i + 1);
        for (uint16_t other : left) {
            Vec2 p = polygon[other];
            // A second point at the same place as a corner does not block the ear.
            if (p == a || p == b || p == c) continue;
            if (inside(p, a, b, c)) return false;
        }
        return true;
    };
    while (left.size() > 2) {
        size_t ear = 0;
        while (ear < left.size() && !isEar(ear))
            ++ear;
        if (ear == left.size()) {  // only flat corners, or crossing edges, are left
            // A flat corner is taken first, since its triangle has no area; without one the last
            // corner goes.
            ear = 0;
            while (ear + 1 < left.size() && turn(ear) != 0)
                ++ear;
        }
        triangles.push_back(left[(ear + left.size() - 1) % left.size()]);
        triangles.push_back(left[ear]);
        triangles.push_back(left[(ear + 1) % left.size()]);
        left.erase(left.begin() + long(ear));
    }
    return triangles;
}

}  // namespace engine
