/*
 * Builds a mono 16-bit WAV file in memory, a sine at about a quarter of full volume, and writes it
 * out whole.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <string>

#include "engine/Files.h"

// Writes a sound file to play in a test.
inline void writeTone(const std::string& path, int milliseconds) {
    std::string samples;
    for (int i = 0; i < 22050 * milliseconds / 1000; ++i) {
        int16_t value = int16_t(8000 * std::sin(i * 0.1));
        samples.append(reinterpret_cast<const char*>(&value), 2);
    }
    auto number = [](uint32_t value, int bytes) {
        return std::string(reinterpret_cast<char*>(&value), size_t(bytes));
    };
    // The RIFF size adds the 36 header bytes that follow it: 60 ms make 1323 samples or 2646
    // bytes, so 2682.
    uint32_t size = uint32_t(samples.size());
    engine::Files::write(path, "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
                                   number(1, 2) + number(22050, 4) + number(44100, 4) + number(2, 2) +
                                   number(16, 2) + "data" + number(size, 4) + samples);
}
