#include "download/ZipLoader.h"

#include <filesystem>

#include "base/CWString.h"
#include "download/Transfer.h"
#include "download/Unzip.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace ferrow {

namespace {

constexpr long long kLargestArchive = 2LL * 1024 * 1024 * 1024;

long long sizeOf(const std::string& path) {
    std::error_code error;
    auto size = std::filesystem::file_size(path, error);
    return error ? 0 : static_cast<long long>(size);
}

}  // namespace

void ZipLoader::work() {
    engine::Files::finishWriting();  // the archive before this one may still have to be emptied
    bool isThere = settings().resume && hasDigest(m_path, m_md5);
    int code = isThere ? 0 : download();
    m_file.unload();
    if (code != 0) {
        tell(&IFerrowCallbackHandler::OnZipFileDownLoadFailedHandler, code);
        return;
    }
    tell(&IFerrowCallbackHandler::OnZipFileDownLoadSucceededHandler, double(sizeOf(m_path)));
    const std::string digest = isThere ? m_md5 : digestOf(m_path);
    if (!isDigest(digest, m_md5)) {
        if (!isStopped())
            engine::log("update archive %s: its digest is %s, not %s", m_url.c_str(), digest.c_str(),
                        m_md5.c_str());
        tell(&IFerrowCallbackHandler::OnVerifyZipFileFailedHandler);
        return;
    }
    tell(&IFerrowCallbackHandler::OnVerifyZipFileSucceededHandler);
    tell(&IFerrowCallbackHandler::OnUnZipStartHandler);
    code = UnzipDownloadedZip(m_path, settings().documentDir, [this] { return isStopped(); });
    if (code == 0) {
        tell(&IFerrowCallbackHandler::OnUnZipSucceededHandler);
    } else {
        tell(&IFerrowCallbackHandler::OnUnZipFailedHandler, code);
    }
}

// Opens the file behind what an earlier run has left of the same archive.
bool ZipLoader::openForRest() {
    auto owner = engine::Files::get().read(m_path + ".md5");
    bool isHis = owner && vestra_win::CWString::compare(owner->c_str(), m_md5.c_str(), false);
    if (!settings().resume || !isHis) return startAgain();
    m_kept = sizeOf(m_path);
    return m_file.load(m_path.c_str(), vestra_win::FileLoader::kAppend);
}

bool ZipLoader::startAgain() {
    m_kept = 0;
    m_file.unload();
    return m_file.load(m_path.c_str(), vestra_win::FileLoader::kWrite) &&
           engine::Files::write(m_path + ".md5", m_md5);
}

int ZipLoader::download() {
    if (!openForRest()) return -21;

    long long received = 0;
    double reported = -1;
    bool isPage = false;  // of a Wi-Fi that wants a login first
    Transfer transfer(
        [&](long status, const char* bytes, size_t count) {
            if (status != 200 && status != 206) return true;  // a page about an error
            if (received == 0 && m_kept > 0 && status == 200) {
                isPage = isPage || (count > 0 && *bytes == '<');
                if (isPage) return true;
                // The server sends the whole archive instead of the rest.
                if (!startAgain()) return false;
            }
            received += count;
            return m_kept + received <= kLargestArchive && m_file.write(bytes, count) == count;
        },
        [&](double total, double downloaded) {
            if (downloaded != reported)
                tell(&IFerrowCallbackHandler::OnZipFileDownLoadProgressHandler, total + m_kept,
                     downloaded + m_kept);
            reported = downloaded;
            return !isStopped();
        });

    std::vector<std::string> headers = {
        "Accept: text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8",
        "Accept-Language: zh-cn,zh;q=0.8,en-us;q=0.5,en;q=0.3",
        "Accept-Encoding: identity",  // the digest is that of the file itself
        "Connection: keep-alive",
        "Pragma: no-cache",
        "Cache-Control: no-cache",
        "User-Agent: Mozilla/5.0 (Windows NT 5.1; rv:28.0) Gecko/20100101 Firefox/28.0",
    };
    if (settings().resume) headers.push_back("Range: bytes=" + std::to_string(m_kept) + "-");

    // By the steps of Transfer::setUp.
    static constexpr int kCodes[] = {-1, -2, -3, -4, -6, -7, -8, -9, -10, -11, -12, -13, -14, -15, -16, -17};
    Transfer::Step failed = transfer.setUp(m_url, settings(), headers);
    if (failed != Transfer::kNone) return kCodes[failed];
    if (CURLcode code = transfer.perform()) return code;
    // The kept part is as long as the archive, or longer, and yet not the archive.
    if (transfer.status() == 416 && m_kept > 0) return startAgain() ? download() : -21;
    if (isPage || (transfer.status() != 200 && transfer.status() != 206)) return -19;
    m_file.unload();
    if (sizeOf(m_path) == 0) return -21;
    if (sizeOf(m_path) < transfer.contentLength()) return -22;
    return 0;
}

}  // namespace ferrow
