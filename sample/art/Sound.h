#pragma once

#include "Script.h"

namespace art {

// "sound" lines: noises as samples between -1 and 1. docs/art.md describes them.
std::vector<float> makeSound(const Line& line);

constexpr float kSoundRate = 22050;  // samples a second
void saveWave(const std::vector<float>& samples, const std::string& file);

// "volume=0.5" among the words of a line.
float option(const std::vector<Word>& all, const char* key, float otherwise);

}  // namespace art
