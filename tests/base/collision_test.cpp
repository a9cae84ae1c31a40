/*
 * Checks the geometry that decides about hits: the length of vectors, and whether circles, lines
 * and rectangles meet. The cases stand for themselves and share nothing; they mainly fix the
 * borders, where a touch may or may not count.
 */
#include "base/Collision.h"

#include <gtest/gtest.h>

using engine::Vec2;

// The length is returned and the vector itself is changed. A zero vector stays as it is instead of
// being divided by zero.
TEST(Collision, Normalise) {
    Vec2 v{3, 4};
    EXPECT_EQ(Normalise(v), 5);
    EXPECT_EQ(v, Vec2(0.6f, 0.8f));
    Vec2 zero;
    EXPECT_EQ(Normalise(zero), 0);
    EXPECT_EQ(zero, Vec2());
}

// From {-2, -2} the corner is about 2.83 away, so a radius of 2.5 misses it and 2.9 reaches it.
TEST(Collision, CircleAndRectangle) {
    struct {
        float x, y, radius;
        bool hit;
    } const cases[] = {
        {5, 5, 1, true},                              // inside, touching nothing
        {-2, 5, 2, true},                             // touches an edge
        {5, 12.1f, 2, false},                         // above
        {5, 11.9f, 2, true},  {-2, -2, 2.5f, false},  // beside a corner, out of its reach
        {-2, -2, 2.9f, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(IsCirlceCollisionRect(c.x, c.y, c.radius, 0, 0, 10, 10), c.hit) << c.x << " " << c.y;
}

// The second function is the stricter one: a shared end counts as meeting but not as crossing.
TEST(Collision, Lines) {
    struct {
        Vec2 a, b, c, d;
        bool meet, cross;
    } const cases[] = {
        {{0, 0}, {10, 10}, {0, 10}, {10, 0}, true, true},
        {{0, 0}, {1, 0}, {1, 0}, {1, 1}, true, false},     // share an end
        {{0, 0}, {10, 0}, {5, 0}, {15, 0}, false, false},  // on one line
        {{0, 0}, {4, 4}, {0, 10}, {10, 0}, false, false},  // would meet farther on
    };
    for (const auto& c : cases) {
        EXPECT_EQ(IsLineCollisionLine(c.a, c.b, c.c, c.d), c.meet);
        EXPECT_EQ(IsLineCollisionLine2(c.a, c.b, c.c, c.d), c.cross);
    }
}

// The slanted line crosses each wall near y = 119. Only x grows, up to about 1129, so rounding
// must not lose the hit.
TEST(Collision, AWallIsHitWhereverItStands) {
    for (int i = 0; i < 1000; ++i) {
        float x = 0.1f + float(i) * 1.13f;
        EXPECT_TRUE(IsLineCollisionLine({x, 0.3f}, {x, 600.7f}, {x - 3.3f, 7.1f}, {x + 5.7f, 311.9f})) << x;
    }
}

TEST(Collision, LineAndRectangle) {
    EXPECT_TRUE(IsLineCollisionRect({-5, 5}, {5, 5}, {0, 0}, 10, 20));   // through the left edge
    EXPECT_TRUE(IsLineCollisionRect({4, 8}, {6, 11}, {0, 0}, 10, 20));   // inside, over the diagonals
    // At x = 1 the diagonals pass at y = 2 and y = 18, and this line runs between them.
    EXPECT_FALSE(IsLineCollisionRect({1, 9}, {1, 11}, {0, 0}, 10, 20));  // inside, over nothing
    EXPECT_FALSE(IsLineCollisionRect({-5, 25}, {15, 25}, {0, 0}, 10, 20));
}

TEST(Collision, Rectangles) {
    EXPECT_TRUE(IsRectCollisionRect({0, 0}, 10, 10, {4, 4}, 10, 10));
    EXPECT_TRUE(IsRectCollisionRect({0, 0}, 2, 2, {0, 0}, 10, 10));      // one inside the other
    EXPECT_FALSE(IsRectCollisionRect({0, 0}, 10, 10, {0, 0}, 10, 10));   // equal
    EXPECT_FALSE(IsRectCollisionRect({0, 0}, 10, 10, {10, 0}, 10, 10));  // side by side
}
