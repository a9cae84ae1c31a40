#pragma once

#include <string>

// Agreed with callers elsewhere

std::string base64_encode(const unsigned char* data, unsigned int length);

// Stops at the first "=" or foreign character; what came before it is decoded.
std::string base64_decode(const std::string& text);

// Reserved for another alphabet, which nobody has asked for yet: answers the empty text.
class ZBase64 {
public:
    static std::string Encode(const unsigned char*, int) { return ""; }
    static std::string Decode(const char*, int, int& length) {
        length = 0;
        return "";
    }
};
