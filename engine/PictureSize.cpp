#include "engine/PictureSize.h"

#include <cstdint>
#include <cstring>

namespace engine {

namespace {

using Kind = PictureHead::Kind;

constexpr int kLargest = 4096;        // what phones can draw, and 64 MB of memory
constexpr int kMostSegments = 10000;  // of a JPEG before its frame

// Copies up to `count` bytes that lie at `at`, and answers how many there were.
using Read = std::function<size_t(size_t at, void* bytes, size_t count)>;

PictureHead checked(Kind kind, int width, int height) {
    const bool isGood = width > 0 && height > 0 && width <= kLargest && height <= kLargest;
    return isGood ? PictureHead{kind, Size(float(width), float(height))} : PictureHead();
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
PictureHead ofJpeg(const Read& read) {
    size_t at = 2;
    uint8_t segment[9];
    for (int i = 0; i < kMostSegments && read(at, segment, sizeof segment) == sizeof segment; ++i) {
        const uint8_t kind = segment[1];
        if (segment[0] != 0xFF) return {};
        if (kind == 0xFF) {  // a byte that only fills
            ++at;
            continue;
        }
        const bool isFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (isFrame) return checked(Kind::Jpeg, bigEndian(segment + 7, 2), bigEndian(segment + 5, 2));
        at += 2 + size_t(bigEndian(segment + 2, 2));
    }
    return {};
}

PictureHead ofWebp(const uint8_t* head) {
    if (std::memcmp(head + 12, "VP8 ", 4) == 0)
        return checked(Kind::Webp, littleEndian(head + 26, 2) & 0x3FFF, littleEndian(head + 28, 2) & 0x3FFF);
    if (std::memcmp(head + 12, "VP8L", 4) == 0) {
        const int bits = littleEndian(head + 21, 4);
        return checked(Kind::Webp, (bits & 0x3FFF) + 1, (bits >> 14 & 0x3FFF) + 1);
    }
    if (std::memcmp(head + 12, "VP8X", 4) == 0)
        return checked(Kind::Webp, littleEndian(head + 24, 3) + 1, littleEndian(head + 27, 3) + 1);
    return {};
}

PictureHead readHead(const Read& read) {
    uint8_t head[30] = {};
    if (read(0, head, sizeof head) < 24) return {};
    if (std::memcmp(head, "\x89PNG\r\n\x1a\n", 8) == 0 && std::memcmp(head + 12, "IHDR", 4) == 0)
        return checked(Kind::Png, bigEndian(head + 16, 4), bigEndian(head + 20, 4));
    if (head[0] == 0xFF && head[1] == 0xD8) return ofJpeg(read);
    if (std::memcmp(head, "RIFF", 4) == 0 && std::memcmp(head + 8, "WEBP", 4) == 0) return ofWebp(head);
    return {};
}

}  // namespace

PictureHead readPictureHead(const std::string& bytes) {
    return readHead([&bytes](size_t at, void* target, size_t count) {
        return at < bytes.size() ? bytes.copy(static_cast<char*>(target), count, at) : 0;
    });
}

Size readPictureSize(std::FILE* file) {
    return readHead([file](size_t at, void* target, size_t count) -> size_t {
               return std::fseek(file, long(at), SEEK_SET) == 0 ? std::fread(target, 1, count, file) : 0;
           })
        .size;
}

bool isWholePng(const std::string& bytes) {
    // Around what a chunk holds are its length, its name and a checksum. Positions have 64 bits everywhere: a
    // damaged length must not lead back to where it was read.
    constexpr uint64_t kHead = 8, kAroundContent = 12;
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    for (uint64_t at = kHead; at + kAroundContent <= bytes.size();) {
        if (std::memcmp(data + at + 4, "IEND", 4) == 0) return true;
        at += kAroundContent + uint32_t(bigEndian(data + at, 4));
    }
    return false;
}

}  // namespace engine
