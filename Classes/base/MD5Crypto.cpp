#include "base/MD5Crypto.h"

#include "base/FileLoader.h"

namespace vestra_win {

namespace {

// The sine of 1 to 64, as 32-bit fractions.
const std::array<uint32_t, 64>& sines() {
    static const std::array<uint32_t, 64> table = [] {
        std::array<uint32_t, 64> values{};
        for (int i = 0; i < 64; ++i)
            values[i] = uint32_t(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
        return values;
    }();
    return table;
}

constexpr int kShifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

}  // namespace

std::string MD5Crypto::md5(const unsigned char* data, unsigned int length) {
    MD5Crypto digest;
    digest.update(data, length);
    return digest.final();
}

std::string MD5Crypto::md5(const char* path) {
    FileLoader file;
    if (!file.load(path, FileLoader::kRead)) return "";
    MD5Crypto digest;
    std::vector<char> buffer(65536);
    while (unsigned int count = file.read(buffer.data(), static_cast<unsigned int>(buffer.size())))
        digest.update(reinterpret_cast<const unsigned char*>(buffer.data()), count);
    return digest.final();
}

void MD5Crypto::update(const unsigned char* data, unsigned int length) {
    unsigned int filled = m_bits[0] / 8 % sizeof m_block;
    uint32_t bits = m_bits[0] + (length << 3);
    m_bits[1] += (length >> 29) + (bits < m_bits[0] ? 1 : 0);
    m_bits[0] = bits;

    while (length > 0) {
        unsigned int count = std::min<unsigned int>(length, sizeof m_block - filled);
        std::memcpy(m_block + filled, data, count);
        data += count;
        length -= count;
        filled += count;
        if (filled < sizeof m_block) return;
        transform(m_block);
        filled = 0;
    }
}

std::string MD5Crypto::final() {
    unsigned char bits[8];
    dword_to_byte(bits, m_bits, sizeof bits);
    static const unsigned char kPadding[64] = {0x80};
    unsigned int filled = m_bits[0] / 8 % sizeof m_block;
    update(kPadding, filled < 56 ? 56 - filled : 120 - filled);
    update(bits, sizeof bits);

    unsigned char digest[16];
    dword_to_byte(digest, m_state, sizeof digest);
    std::string text;
    for (unsigned char byte : digest) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

void MD5Crypto::transform(const unsigned char* block) {
    uint32_t words[16];
    for (int i = 0; i < 16; ++i) {
        words[i] = uint32_t(block[i * 4]) | uint32_t(block[i * 4 + 1]) << 8 |
                   uint32_t(block[i * 4 + 2]) << 16 | uint32_t(block[i * 4 + 3]) << 24;
    }
    const std::array<uint32_t, 64>& sine = sines();
    uint32_t a = m_state[0], b = m_state[1], c = m_state[2], d = m_state[3];
    for (int i = 0; i < 64; ++i) {
        int round = i / 16;
        uint32_t mixed = 0;
        int word = 0;
        if (round == 0) {
            mixed = (b & c) | (~b & d);
            word = i;
        } else if (round == 1) {
            mixed = (b & d) | (c & ~d);
            word = (5 * i + 1) % 16;
        } else if (round == 2) {
            mixed = b ^ c ^ d;
            word = (3 * i + 5) % 16;
        } else {
            mixed = c ^ (b | ~d);
            word = 7 * i % 16;
        }
        uint32_t sum = a + mixed + words[word] + sine[i];
        int shift = kShifts[round][i % 4];
        a = d;
        d = c;
        c = b;
        b += sum << shift | sum >> (32 - shift);
    }
    m_state[0] += a;
    m_state[1] += b;
    m_state[2] += c;
    m_state[3] += d;
}

void MD5Crypto::dword_to_byte(unsigned char* target, const uint32_t* source, unsigned int length) {
    for (unsigned int i = 0; i < length; ++i)
        target[i] = static_cast<unsigned char>(source[i / 4] >> (i % 4 * 8));
}

}  // namespace vestra_win
