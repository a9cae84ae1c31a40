#pragma once

#include "Script.h"

namespace art {

// "sound" and "tune" lines: noises and music as wave files. docs/art.md describes them.
std::vector<float> makeSound(const Line& line);
std::vector<float> makeTune(const Line& line);
void saveWave(const std::vector<float>& samples, const std::string& file);

}  // namespace art
