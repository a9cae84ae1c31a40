#pragma once

#include "base/FileLoader.h"
#include "download/Worker.h"

namespace ferrow {

// Downloads an update archive to "tempvemo.zip", checks its digest and unpacks it into "download/". What came
// before an interruption is kept; beside it lies the digest of the archive it belongs to, so that the next
// run never adds the end of one archive to the beginning of another.
class ZipLoader : public Worker {
public:
    ZipLoader(FerrowManager& manager, const std::string& url, const std::string& md5)
        : Worker(manager), m_url(url), m_md5(md5), m_path(settings().documentDir + "tempvemo.zip") {}

private:
    void work() override;
    int download();  // 0, or why it failed
    bool openForRest();
    bool startAgain();

    const std::string m_url;
    const std::string m_md5;
    const std::string m_path;
    vestra_win::FileLoader m_file;
    long long m_kept = 0;  // bytes that an earlier run has left
};

}  // namespace ferrow
