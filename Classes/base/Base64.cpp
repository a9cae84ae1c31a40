/*
 * Turns bytes into Base64 text and back by shifting bits: three bytes form a group of 24 bits,
 * read as four letters of six bits.
 */
#include "base/Base64.h"

namespace {

constexpr char kAlphabet[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string base64_encode(const unsigned char* data, unsigned int length) {
    std::string text;
    text.reserve((size_t(length) + 2) / 3 * 4);
    for (size_t i = 0; i < length; i += 3) {
        size_t count = std::min<size_t>(length - i, 3);
        uint32_t group = uint32_t(data[i]) << 16;
        if (count > 1) group |= uint32_t(data[i + 1]) << 8;
        if (count > 2) group |= data[i + 2];
        for (size_t n = 0; n < 4; ++n)
            text += n <= count ? kAlphabet[group >> (18 - 6 * n) & 63] : '=';
    }
    return text;
}

std::string base64_decode(const std::string& text) {
    std::string bytes;
    uint32_t group = 0;
    int bits = 0;
    for (char c : text) {
        // strchr would find a zero byte at the alphabet's end, as index 64.
        const char* letter = c ? std::strchr(kAlphabet, c) : nullptr;
        if (!letter) break;
        group = group << 6 | uint32_t(letter - kAlphabet);
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        bytes += char(group >> bits & 0xFF);
    }
    return bytes;
}
