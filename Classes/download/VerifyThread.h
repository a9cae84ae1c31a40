#pragma once

#include "download/Worker.h"

namespace ferrow {

// Compares the digests of many files, in the order of their paths, up to the first that is wrong.
class VerifyThread : public Worker {
public:
    VerifyThread(FerrowManager& manager, const std::map<std::string, std::string>& md5ByPath)
        : Worker(manager), m_md5ByPath(md5ByPath) {}

private:
    void work() override;

    const std::map<std::string, std::string> m_md5ByPath;
};

}  // namespace ferrow
