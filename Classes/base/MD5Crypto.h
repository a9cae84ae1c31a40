#pragma once

#include <memory>
#include <string>

struct evp_md_ctx_st;

namespace vestra_win {

// MD5 digests as text of 32 lowercase hexadecimal digits. They tell whether a file arrived whole, not who
// sent it.
class MD5Crypto {
public:
    MD5Crypto();

    static std::string md5(const unsigned char* data, unsigned int length);
    static std::string md5(const char* path);  // empty when the file cannot be read

    // For data that comes in pieces.
    void update(const unsigned char* data, unsigned int length);
    std::string final();

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> m_digest;
};

}  // namespace vestra_win
