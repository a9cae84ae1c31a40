#pragma once

#include "Sound.h"

namespace art {

// "tune" lines: music that goes round. What still sounds at its end is heard at its beginning. docs/art.md
// describes them.
std::vector<float> makeTune(const Line& line);

}  // namespace art
