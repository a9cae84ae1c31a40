#pragma once

#include <curl/curl.h>

#include <functional>
#include <string>
#include <vector>

#include "download/FerrowManager.h"

namespace ferrow {

// One download over HTTP on a worker's thread: set up, then performed, which lasts until it is over. Gives up
// after 60 seconds without a connection and after 5 without a byte.
class Transfer {
public:
    // Either ends the transfer by answering false. `status` is the HTTP status of the answer.
    using DataHandler = std::function<bool(long status, const char* bytes, size_t count)>;
    using ProgressHandler = std::function<bool(double total, double downloaded)>;

    Transfer(DataHandler onData, ProgressHandler onProgress);
    ~Transfer();
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    // The steps of setting up, by which failures are reported. kNone: all went well.
    enum Step {
        kHandle,
        kAddress,
        kCertificates,
        kSignals,
        kDataHandler,
        kDataTarget,
        kProgress,
        kProgressHandler,
        kProgressTarget,
        kTrace,
        kTraceHandler,
        kConnectTime,
        kLowSpeedLimit,
        kLowSpeedTime,
        kRedirects,
        kHeaders,
        kNone,
    };
    Step setUp(const std::string& url, const Settings& settings,
               const std::vector<std::string>& headers = {});

    CURLcode perform() { return curl_easy_perform(m_easy); }
    long status() const;              // 0 without an answer
    long long contentLength() const;  // as announced by the server; -1 when it was not

private:
    static size_t receive(char* bytes, size_t size, size_t count, void* transfer);
    static int report(void* transfer, curl_off_t total, curl_off_t downloaded, curl_off_t, curl_off_t);

    CURL* m_easy = curl_easy_init();
    curl_slist* m_headers = nullptr;
    DataHandler m_onData;
    ProgressHandler m_onProgress;
};

}  // namespace ferrow
