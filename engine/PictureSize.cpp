#include "engine/PictureSize.h"

#include <cstdint>
#include <cstring>

namespace engine {

namespace {

constexpr int kLargest = 1 << 14;  // beyond that the file is damaged

Size checked(int width, int height) {
    bool isGood = width > 0 && height > 0 && width <= kLargest && height <= kLargest;
    return isGood ? Size(float(width), float(height)) : Size();
}

int bigEndian(const uint8_t* bytes, int count) {
    uint32_t value = 0;
    for (int i = 0; i < count; ++i)
        value = value << 8 | bytes[i];
    return int(value);
}

int littleEndian(const uint8_t* bytes, int count) {
    uint32_t value = 0;
    for (int i = count; i-- > 0;)
        value = value << 8 | bytes[i];
    return int(value);
}

// Segments follow each other until the one that describes the frame.
Size ofJpeg(std::FILE* file) {
    long at = 2;
    uint8_t segment[9];
    while (std::fseek(file, at, SEEK_SET) == 0 &&
           std::fread(segment, 1, sizeof segment, file) == sizeof segment) {
        const uint8_t kind = segment[1];
        if (segment[0] != 0xFF) return {};
        if (kind == 0xFF) {  // a byte that only fills
            ++at;
            continue;
        }
        const bool isFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (isFrame) return checked(bigEndian(segment + 7, 2), bigEndian(segment + 5, 2));
        at += 2 + bigEndian(segment + 2, 2);
    }
    return {};
}

Size ofWebp(const uint8_t* head) {
    if (std::memcmp(head + 12, "VP8 ", 4) == 0)
        return checked(littleEndian(head + 26, 2) & 0x3FFF, littleEndian(head + 28, 2) & 0x3FFF);
    if (std::memcmp(head + 12, "VP8L", 4) == 0) {
        const int bits = littleEndian(head + 21, 4);
        return checked((bits & 0x3FFF) + 1, (bits >> 14 & 0x3FFF) + 1);
    }
    if (std::memcmp(head + 12, "VP8X", 4) == 0)
        return checked(littleEndian(head + 24, 3) + 1, littleEndian(head + 27, 3) + 1);
    return {};
}

}  // namespace

Size readPictureSize(std::FILE* file) {
    uint8_t head[30] = {};
    std::rewind(file);
    if (std::fread(head, 1, sizeof head, file) < 24) return {};
    if (std::memcmp(head, "\x89PNG\r\n\x1a\n", 8) == 0 && std::memcmp(head + 12, "IHDR", 4) == 0)
        return checked(bigEndian(head + 16, 4), bigEndian(head + 20, 4));
    if (head[0] == 0xFF && head[1] == 0xD8) return ofJpeg(file);
    if (std::memcmp(head, "RIFF", 4) == 0 && std::memcmp(head + 8, "WEBP", 4) == 0) return ofWebp(head);
    return {};
}

}  // namespace engine
