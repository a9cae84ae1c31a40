#pragma once

#include <curl/curl.h>

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "systems/NetSystem.h"

// One request on its way, and what has come back so far.
struct HttpTransfer {
    ~HttpTransfer();

    unsigned int requestOpcode = 0;
    unsigned int replyOpcode = 0;  // what the caller waits for
    long long number = 0;          // see systems/Requests.h
    NetSystem::Record record;
    int session = 0;  // of which player: see NetSystem::EndSession
    uint64_t startTime = 0;

    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    CURLcode result = CURLE_OK;
    long status = 0;
    bool hasOpcode = false;
    unsigned int opcode = 0;  // that of the reply, from its header
    std::string body;
};

// Posts over HTTP, many at once, without ever waiting for one.
class HttpTransfers {
public:
    HttpTransfers() = default;
    HttpTransfers(const HttpTransfers&) = delete;
    HttpTransfers& operator=(const HttpTransfers&) = delete;
    ~HttpTransfers();
    bool Init(int connectionCache);

    // Posts the record's message. Times are in seconds: until connected, and in all. False, and the transfer
    // stays with the caller, when it cannot be started; the log says why.
    bool start(std::unique_ptr<HttpTransfer>& transfer, const std::string& url,
               const std::vector<std::string>& headers, long connectTime, long totalTime);

    void drive();                                  // moves what can be moved now
    std::unique_ptr<HttpTransfer> takeFinished();  // done or failed; null when there is none
    void waitForActivity(int milliseconds);
    bool isUnderWay(unsigned int requestOpcode) const;

private:
    CURLM* m_multi = nullptr;
    std::list<std::unique_ptr<HttpTransfer>> m_transfers;
};
