#pragma once

#include "download/Worker.h"

namespace ferrow {

// Downloads a small file into memory: the server list, the version file, announcements.
class URLLoader : public Worker {
public:
    URLLoader(FerrowManager& manager, int tag, const std::string& url)
        : Worker(manager), m_tag(tag), m_url(url) {}

private:
    void work() override;
    int download(std::string& content);  // 0, or why it failed

    const int m_tag;
    const std::string m_url;
};

}  // namespace ferrow
