#include "download/URLLoader.h"

#include "download/Transfer.h"
#include "engine/Log.h"

namespace ferrow {

void URLLoader::work() {
    std::string content;
    int code = download(content);
    if (code == 0) {
        tell(&IFerrowCallbackHandler::OnURLFileDownLoadSucceededHandler, m_tag, std::move(content));
    } else {
        tell(&IFerrowCallbackHandler::OnURLFileDownLoadFailedHandler, m_tag, code);
    }
}

int URLLoader::download(std::string& content) {
    constexpr size_t kLargest = 4 << 20;  // beyond that it is no list, and perhaps never ends
    content.reserve(4096);
    double reported = -1;
    Transfer transfer(
        [&](long, const char* bytes, size_t count) {
            content.append(bytes, count);
            return content.size() <= kLargest;
        },
        [&](double total, double downloaded) {
            if (downloaded != reported)
                tell(&IFerrowCallbackHandler::OnURLFileDownLoadProgressHandler, total, downloaded);
            reported = downloaded;
            return !isStopped();
        });
    // By the steps of Transfer::setUp.
    static constexpr int kCodes[] = {-1, -2, -3, -4, -5, -6, -7, -8, -11, -12, -13, -12, -13, -14, -15};
    Transfer::Step failed = transfer.setUp(m_url, settings());
    if (failed != Transfer::kNone) return kCodes[failed];
    if (CURLcode code = transfer.perform()) return code;
    auto refuse = [this](int code, const char* reason) {
        engine::log("%s: the answer is not taken, %s", m_url.c_str(), reason);
        return code;
    };
    if (transfer.status() != 200) return refuse(-18, "its status is not 200");
    if (content.empty()) return refuse(-19, "it is empty");
    // Without a length nobody can tell whether all of it has come.
    if (transfer.contentLength() < 0) return refuse(-19, "it has no Content-Length");
    if (transfer.contentLength() != static_cast<long long>(content.size()))
        return refuse(-19, "it is not as long as it says");
    return 0;
}

}  // namespace ferrow
