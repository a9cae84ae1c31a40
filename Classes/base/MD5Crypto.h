#pragma once

#include <cstdint>
#include <string>

namespace vestra_win {

// MD5 digests as text of 32 lowercase hexadecimal digits. They tell whether a file arrived whole, not who
// sent it.
class MD5Crypto {
public:
    static std::string md5(const unsigned char* data, unsigned int length);
    static std::string md5(const char* path);  // empty when the file cannot be read

    // For data that comes in pieces.
    void update(const unsigned char* data, unsigned int length);
    std::string final();

private:
    void transform(const unsigned char* block);
    static void dword_to_byte(unsigned char* target, const uint32_t* source, unsigned int length);

    unsigned char m_block[64] = {};
    uint32_t m_bits[2] = {0, 0};  // the message's length, low word first
    uint32_t m_state[4] = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
};

}  // namespace vestra_win
