#pragma once

#include <cstdio>

#include "engine/Geometry.h"

namespace engine {

// How large a PNG, JPEG or WebP picture is, from the first bytes of its file. Nothing for other files and for
// what is plainly damaged. Where in the file one reads afterwards is open.
Size readPictureSize(std::FILE* file);

}  // namespace engine
