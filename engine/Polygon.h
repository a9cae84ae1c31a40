#pragma once

#include <cstdint>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

// Cuts a simple polygon (convex or not, either direction) into triangles: three indices each. Fewer than
// three points give none; a polygon that crosses itself is filled somehow.
std::vector<uint16_t> triangulate(const std::vector<Vec2>& polygon);

}  // namespace engine
