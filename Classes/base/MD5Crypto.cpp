/*
 * Computes MD5 digests with OpenSSL, of memory, of a file or piece by piece. The constructor
 * begins the digest, update may follow any number of times, and final ends it; both md5 functions
 * go through these steps themselves.
 */
#include "base/MD5Crypto.h"

#include <openssl/evp.h>

#include "base/FileLoader.h"

namespace vestra_win {

MD5Crypto::MD5Crypto() : m_digest(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    EVP_DigestInit_ex(m_digest.get(), EVP_md5(), nullptr);
}

std::string MD5Crypto::md5(const unsigned char* data, unsigned int length) {
    MD5Crypto digest;
    digest.update(data, length);
    return digest.final();
}

std::string MD5Crypto::md5(const char* path) {
    FileLoader file;
    if (!file.load(path, FileLoader::kRead)) return "";
    MD5Crypto digest;
    // Read in pieces, so that a large file never has to fit into memory; a count of 0 ends the
    // loop.
    std::vector<char> buffer(65536);
    while (unsigned int count = file.read(buffer.data(), static_cast<unsigned int>(buffer.size())))
        digest.update(reinterpret_cast<const unsigned char*>(buffer.data()), count);
    return digest.final();
}

void MD5Crypto::update(const unsigned char* data, unsigned int length) {
    EVP_DigestUpdate(m_digest.get(), data, length);
}

std::string MD5Crypto::final() {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int length = 0;
    // OpenSSL allows no further update after this without a new initialisation.
    EVP_DigestFinal_ex(m_digest.get(), digest, &length);
    std::string text;
    for (unsigned int i = 0; i < length; ++i) {
        // The high half comes first: 0x3F becomes "3f".
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

}  // namespace vestra_win
