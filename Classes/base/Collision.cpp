/*
 * Measures vectors and answers whether circles, segments and upright rectangles overlap. The two
 * segment tests work differently: one computes the meeting point, the other looks only at the
 * signs of cross products. The test of a segment against a rectangle is built on the second.
 */
#include "base/Collision.h"

using engine::Vec2;

namespace {

// Products of the straddle test below this are taken for touching.
constexpr float kTouching = 0.0001f;

// Zero for parallel vectors; swapping the arguments swaps the sign, which the straddle test relies
// on.
float cross(Vec2 u, Vec2 v) {
    return u.x * v.y - u.y * v.x;
}

// The ends may come in either order, and both count as between.
bool isBetween(float value, float a, float b) {
    return value >= std::min(a, b) && value <= std::max(a, b);
}

bool hasCornerInside(Vec2 center, float width, float height, Vec2 other, float otherWidth,
                     float otherHeight) {
    for (float x : {other.x - otherWidth / 2, other.x + otherWidth / 2}) {
        for (float y : {other.y - otherHeight / 2, other.y + otherHeight / 2}) {
            if (x > center.x - width / 2 && x < center.x + width / 2 && y > center.y - height / 2 &&
                y < center.y + height / 2)
                return true;
        }
    }
    return false;
}

}  // namespace

float SquaredLength(Vec2 v) {
    return v.x * v.x + v.y * v.y;
}

float Length(Vec2 v) {
    return std::sqrt(SquaredLength(v));
}

float Normalise(Vec2& v) {
    float length = Length(v);
    if (length > 1e-8f) v = v / length;
    return length;
}

bool IsCirlceCollisionRect(float circleX, float circleY, float radius, float x, float y, float width,
                           float height) {
    // Corners come first. If none is within reach, the circle can only touch a side, and for that
    // its centre must lie level with the rectangle in x or y. A circle at (5, 12) with radius 2
    // misses the corners of a 10 by 10 square at the origin, but is 2 away from the upper side and
    // so touches.
    for (float cornerX : {x, x + width}) {
        for (float cornerY : {y, y + height}) {
            if (SquaredLength({cornerX - circleX, cornerY - circleY}) <= radius * radius) return true;
        }
    }
    bool besideX = circleX >= x && circleX <= x + width;
    bool besideY = circleY >= y && circleY <= y + height;
    if (besideX && besideY) return true;
    if (besideY) return std::min(std::abs(circleX - x), std::abs(circleX - x - width)) <= radius;
    if (besideX) return std::min(std::abs(circleY - y), std::abs(circleY - y - height)) <= radius;
    return false;
}

bool IsLineCollisionLine(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4) {
    double x1 = p1.x, y1 = p1.y, x2 = p2.x, y2 = p2.y, x3 = p3.x, y3 = p3.y, x4 = p4.x, y4 = p4.y;
    double d = (x1 - x2) * (y3 - y4) - (y1 - y2) * (x3 - x4);
    // Zero for parallel segments and for one without length; it also guards the divisions below.
    if (d == 0) return false;
    double a = x1 * y2 - y1 * x2;
    double b = x3 * y4 - y3 * x4;
    // Rounded back, the meeting point lies exactly on an upright or level segment, and so within its range.
    float x = float((a * (x3 - x4) - (x1 - x2) * b) / d);
    float y = float((a * (y3 - y4) - (y1 - y2) * b) / d);
    // The point belongs to the endless lines, so it must lie within both segments to count.
    return isBetween(x, p1.x, p2.x) && isBetween(x, p3.x, p4.x) && isBetween(y, p1.y, p2.y) &&
           isBetween(y, p3.y, p4.y);
}

bool IsLineCollisionLine2(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4) {
    // Segments whose bounding boxes are apart cannot meet.
    if (std::max(p1.x, p2.x) < std::min(p3.x, p4.x) || std::max(p1.y, p2.y) < std::min(p3.y, p4.y) ||
        std::max(p3.x, p4.x) < std::min(p1.x, p2.x) || std::max(p3.y, p4.y) < std::min(p1.y, p2.y))
        return false;
    // Positive when p3 and p4 lie on different sides of the line through p1 and p2. For (0, 0) to
    // (2, 0) against (1, -1) to (1, 1) both factors are 2 and the product is 4. An end point on
    // the line gives 0 and fails.
    if (cross(p3 - p1, p2 - p1) * cross(p2 - p1, p4 - p1) < kTouching) return false;
    // The same with the roles exchanged; only both together prove a crossing.
    return cross(p1 - p3, p4 - p3) * cross(p4 - p3, p2 - p3) >= kTouching;
}

bool IsLineCollisionRect(Vec2 p1, Vec2 p2, Vec2 origin, float width, float height) {
    Vec2 upperLeft{origin.x, origin.y + height};
    Vec2 lowerRight{origin.x + width, origin.y};
    Vec2 upperRight{origin.x + width, origin.y + height};
    // The diagonals catch segments that reach no edge: in a 10 by 10 square at the origin, (4, 5)
    // to (6, 5) crosses only them.
    return IsLineCollisionLine2(p1, p2, origin, upperLeft) ||
           IsLineCollisionLine2(p1, p2, lowerRight, upperRight) ||
           IsLineCollisionLine2(p1, p2, upperLeft, upperRight) ||
           IsLineCollisionLine2(p1, p2, origin, lowerRight) ||
           IsLineCollisionLine2(p1, p2, origin, upperRight) ||
           IsLineCollisionLine2(p1, p2, upperLeft, lowerRight);
}

bool IsRectCollisionRect(Vec2 centerA, float widthA, float heightA, Vec2 centerB, float widthB,
                         float heightB) {
    // Asked both ways, since a large rectangle around a small one has no corner inside it.
    return hasCornerInside(centerA, widthA, heightA, centerB, widthB, heightB) ||
           hasCornerInside(centerB, widthB, heightB, centerA, widthA, heightA);
}
