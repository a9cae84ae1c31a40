#include "download/Worker.h"

#include "base/CWString.h"
#include "base/FileLoader.h"
#include "base/MD5Crypto.h"

namespace ferrow {

std::string Worker::digestOf(const std::string& path) const {
    vestra_win::FileLoader file;
    if (!file.load(path.c_str(), vestra_win::FileLoader::kRead) || file.length() == 0) return "";
    vestra_win::MD5Crypto digest;
    std::vector<char> buffer(65536);
    while (unsigned int count = file.read(buffer.data(), buffer.size())) {
        if (isStopped()) return "";
        digest.update(reinterpret_cast<const unsigned char*>(buffer.data()), count);
    }
    return digest.final();
}

bool Worker::isDigest(const std::string& digest, const std::string& md5) {
    return !digest.empty() && vestra_win::CWString::compare(digest.c_str(), md5.c_str(), false);
}

}  // namespace ferrow
