#pragma once

#include "engine/Geometry.h"

// Lengths of vectors and overlap tests in the plane.

// Agreed with callers elsewhere

float SquaredLength(engine::Vec2 v);
float Length(engine::Vec2 v);

// Scales the vector to length 1 and answers the length it had. One that is almost zero stays as it is.
float Normalise(engine::Vec2& v);

// Touching counts.
bool IsCirlceCollisionRect(float circleX, float circleY, float radius, float x, float y, float width,
                           float height);

// Segments p1p2 and p3p4. The first test counts meeting in an end point, the second does not; for both,
// segments on one line do not meet.
bool IsLineCollisionLine(engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3, engine::Vec2 p4);
bool IsLineCollisionLine2(engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3, engine::Vec2 p4);

// Whether the segment crosses an edge or a diagonal of the rectangle. A short one inside may do neither.
bool IsLineCollisionRect(engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 origin, float width, float height);

// Whether a corner of one lies inside the other, its border excluded. Rectangles are given by their centres.
bool IsRectCollisionRect(engine::Vec2 centerA, float widthA, float heightA, engine::Vec2 centerB,
                         float widthB, float heightB);
