#pragma once

#include <cstdio>
#include <string>

#include "engine/Geometry.h"

namespace engine {

// What the first bytes of a file say about the picture in it. Only these kinds are ever decoded, and only up
// to a size that phones can draw: whatever is refused here is no picture to anybody.
struct PictureHead {
    enum class Kind { None, Png, Jpeg, Webp } kind = Kind::None;
    Size size;  // nothing for None
};
PictureHead readPictureHead(const std::string& bytes);

// The size alone. Where in the file one reads afterwards is open.
Size readPictureSize(std::FILE* file);

// Whether a PNG goes on to its end mark. Decoders wait for ever for what a cut one lacks.
bool isWholePng(const std::string& bytes);

}  // namespace engine
