#include "download/Transfer.h"

#include "engine/Log.h"

namespace ferrow {

namespace {

int trace(CURL*, curl_infotype kind, char* text, size_t length, void*) {
    if (kind == CURLINFO_TEXT) engine::log("download: %.*s", int(length), text);
    return 0;
}

}  // namespace

Transfer::Transfer(DataHandler onData, ProgressHandler onProgress)
    : m_onData(std::move(onData)), m_onProgress(std::move(onProgress)) {}

Transfer::~Transfer() {
    curl_slist_free_all(m_headers);
    curl_easy_cleanup(m_easy);
}

Transfer::Step Transfer::setUp(const std::string& url, const Settings& settings,
                               const std::vector<std::string>& headers) {
    if (!m_easy) return kHandle;
    Step failed = kNone;
    auto set = [&](Step step, CURLoption option, auto value) {
        if (failed == kNone && curl_easy_setopt(m_easy, option, value) != CURLE_OK) failed = step;
    };
    set(kAddress, CURLOPT_URL, url.c_str());
    set(kAddress, CURLOPT_PROTOCOLS_STR, "http,https");  // an address from outside must not read local files
    set(kCertificates, CURLOPT_SSL_VERIFYPEER, 1L);
    set(kCertificates, CURLOPT_SSL_VERIFYHOST, 2L);
    set(kSignals, CURLOPT_NOSIGNAL, 1L);
    set(kSignals, CURLOPT_QUICK_EXIT, 1L);  // who stops does not wait for a dead name service
    set(kDataHandler, CURLOPT_WRITEFUNCTION, &Transfer::receive);
    set(kDataTarget, CURLOPT_WRITEDATA, this);
    set(kProgress, CURLOPT_NOPROGRESS, 0L);
    set(kProgressHandler, CURLOPT_XFERINFOFUNCTION, &Transfer::report);
    set(kProgressTarget, CURLOPT_XFERINFODATA, this);
    if (settings.debug) {
        set(kTrace, CURLOPT_VERBOSE, 1L);
        set(kTraceHandler, CURLOPT_DEBUGFUNCTION, &trace);
    }
    set(kConnectTime, CURLOPT_CONNECTTIMEOUT, 60L);
    set(kLowSpeedLimit, CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(kLowSpeedTime, CURLOPT_LOW_SPEED_TIME, 5L);
    if (settings.followRedirects) set(kRedirects, CURLOPT_FOLLOWLOCATION, 1L);
    for (const std::string& line : headers)
        m_headers = curl_slist_append(m_headers, line.c_str());
    if (m_headers) set(kHeaders, CURLOPT_HTTPHEADER, m_headers);
    return failed;
}

long Transfer::status() const {
    long status = 0;
    curl_easy_getinfo(m_easy, CURLINFO_RESPONSE_CODE, &status);
    return status;
}

long long Transfer::contentLength() const {
    curl_off_t length = -1;
    curl_easy_getinfo(m_easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length;
}

size_t Transfer::receive(char* bytes, size_t size, size_t count, void* object) {
    auto* transfer = static_cast<Transfer*>(object);
    return transfer->m_onData(transfer->status(), bytes, size * count) ? size * count : 0;
}

int Transfer::report(void* transfer, curl_off_t total, curl_off_t downloaded, curl_off_t, curl_off_t) {
    return static_cast<Transfer*>(transfer)->m_onProgress(double(total), double(downloaded)) ? 0 : 1;
}

}  // namespace ferrow
