/*
 * Sends POST requests through one libcurl multi handle, after Init has made it. start sets up an
 * easy handle and takes the transfer into the list; drive moves the data, while the callbacks put
 * the reply's opcode and body into the transfer; takeFinished hands it back to the caller. The
 * callbacks get a plain pointer to the transfer, which stays valid because moving the unique_ptr
 * does not move the object.
 */
#include "systems/HttpTransfers.h"

#include <strings.h>

#include "protobuf/ParseMessage.h"
#include "systems/DebugerSystem.h"
#include "systems/LoggerSystem.h"

namespace {

void countReceived(size_t bytes) {
    if (DebugerSystem::m_pMySelf && DebugerSystem::m_pMySelf->GetNetDebuger())
        DebugerSystem::m_pMySelf->GetNetDebuger()->RecvPacket(static_cast<int>(bytes));
}

// libcurl hands over one whole header line per call, without a closing zero, hence the copy. For
// "Opcode: 1203\r\n" the first seven letters match, strtoul skips the space and stops at the
// line's end, and the opcode is 1203.
size_t OnHTTPHeaderWriter(char* bytes, size_t size, size_t count, void* target) {
    auto* transfer = static_cast<HttpTransfer*>(target);
    countReceived(size * count);
    // Servers between us and the game server may change the letter case of a name.
    const char name[] = "opcode:";
    std::string line(bytes, size * count);
    if (strncasecmp(line.c_str(), name, sizeof name - 1) == 0) {
        transfer->hasOpcode = true;
        transfer->opcode = std::strtoul(line.c_str() + sizeof name - 1, nullptr, 10);
    }
    return size * count;
}

// The body comes in pieces, which are joined here. Returning another number than was offered makes
// libcurl end the transfer with a write error, and takeFinished then delivers it with that result.
size_t OnHTTPDataWriter(char* bytes, size_t size, size_t count, void* target) {
    auto* transfer = static_cast<HttpTransfer*>(target);
    countReceived(size * count);
    if (transfer->body.size() + size * count > kLargestMessage) return 0;  // ends the transfer
    transfer->body.append(bytes, size * count);
    return size * count;
}

void logFigures(CURL* easy) {
    static constexpr std::pair<CURLINFO, const char*> kFigures[] = {
        {CURLINFO_NAMELOOKUP_TIME, "name lookup time"},  {CURLINFO_CONNECT_TIME, "connect time"},
        {CURLINFO_PRETRANSFER_TIME, "pretransfer time"}, {CURLINFO_STARTTRANSFER_TIME, "starttransfer time"},
        {CURLINFO_SIZE_UPLOAD_T, "upload size"},         {CURLINFO_SPEED_UPLOAD_T, "upload speed"},
        {CURLINFO_SIZE_DOWNLOAD_T, "download size"},     {CURLINFO_SPEED_DOWNLOAD_T, "download speed"},
    };
    for (auto& [figure, name] : kFigures) {
        double seconds = 0;
        curl_off_t bytes = 0;
        // libcurl writes through the pointer by the figure's own type: times are doubles, sizes
        // and speeds curl_off_t. The variable that is not asked for stays 0, so the sum below is
        // the figure itself.
        bool isTime = (figure & CURLINFO_TYPEMASK) == CURLINFO_DOUBLE;
        if (isTime) curl_easy_getinfo(easy, figure, &seconds);
        if (!isTime) curl_easy_getinfo(easy, figure, &bytes);
        LoggerSystem::LogDebug("NET: On HTTP Read Event Handler End, %s=%f\n", name, seconds + double(bytes));
    }
}

}  // namespace

// The handle goes before the header list, which it uses without a copy. Both calls accept null, so
// a transfer that was never started can be destroyed too.
HttpTransfer::~HttpTransfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
}

bool HttpTransfers::Init(int connectionCache) {
    if (curl_global_init(CURL_GLOBAL_ALL) != CURLE_OK) return false;
    m_multi = curl_multi_init();
    return m_multi && curl_multi_setopt(m_multi, CURLMOPT_MAXCONNECTS, long(connectionCache)) == CURLM_OK;
}

// Each easy handle leaves the multi handle before it is cleaned up, and the multi handle goes
// after them all, as libcurl asks for.
HttpTransfers::~HttpTransfers() {
    for (auto& transfer : m_transfers)
        curl_multi_remove_handle(m_multi, transfer->easy);
    m_transfers.clear();
    if (!m_multi) return;
    curl_multi_cleanup(m_multi);
    curl_global_cleanup();
}

// The record must be set. The new handle is stored in the transfer at once, so when a later step
// fails, it is freed along with the transfer that the caller still owns.
bool HttpTransfers::start(std::unique_ptr<HttpTransfer>& transfer, const std::string& url,
                          const std::vector<std::string>& headers, long connectTime, long totalTime) {
    CURL* easy = transfer->easy = curl_easy_init();
    if (!easy) {
        LoggerSystem::LogInfo("NET: Starting Send Failed, init easy curl error\n");
        return false;
    }
    for (const std::string& line : headers) {
        // On failure curl_slist_append gives null and leaves the list as it was; assigning that
        // would lose the lines collected so far.
        curl_slist* longer = curl_slist_append(transfer->headers, line.c_str());
        if (longer) transfer->headers = longer;
    }

    bool good = true;
    // After the first failure the remaining options are skipped, so the log names the one that
    // failed. curl_easy_setopt takes variable arguments and cannot convert them: numbers have to
    // be passed as long, hence 1L and the casts.
    auto set = [&](const char* what, CURLoption option, auto value) {
        if (!good) return;
        CURLcode code = curl_easy_setopt(easy, option, value);
        good = code == CURLE_OK;
        if (!good)
            LoggerSystem::LogInfo("NET: Starting Send Failed, set easy curl %s error=%d\n", what, code);
    };
    // libcurl does not copy the posted bytes, so the transfer holds the record until it is over.
    // The size is given because a message may contain zero bytes; with read position 4 and write
    // position 60, 56 bytes are sent.
    vestra_win::MemNode& record = *transfer->record;
    set("http header", CURLOPT_HTTPHEADER, transfer->headers);
    set("url", CURLOPT_URL, url.c_str());
    set("header function", CURLOPT_HEADERFUNCTION, &OnHTTPHeaderWriter);
    set("write function", CURLOPT_WRITEFUNCTION, &OnHTTPDataWriter);
    set("write header buffer", CURLOPT_HEADERDATA, transfer.get());
    set("write data buffer", CURLOPT_WRITEDATA, transfer.get());
    set("post", CURLOPT_SSL_VERIFYPEER, 1L);
    set("post", CURLOPT_SSL_VERIFYHOST, 2L);
    set("post", CURLOPT_NOSIGNAL, 1L);
    set("post", CURLOPT_QUICK_EXIT, 1L);  // giving up does not wait for a dead name service
    set("post", CURLOPT_POST, 1L);
    set("post data", CURLOPT_POSTFIELDS, record.get_buff() + record.get_read_pos());
    set("post data", CURLOPT_POSTFIELDSIZE, long(record.get_write_pos() - record.get_read_pos()));
    set("conenct time", CURLOPT_CONNECTTIMEOUT, connectTime);
    set("transfer time", CURLOPT_TIMEOUT, totalTime);
    set("reuse", CURLOPT_FRESH_CONNECT, 1L);
    set("reuse", CURLOPT_FORBID_REUSE, 1L);
    if (!good) return false;

    transfer->body.reserve(2048);
    if (CURLMcode code = curl_multi_add_handle(m_multi, easy)) {
        LoggerSystem::LogInfo("NET: Starting Send Failed, add multi handler error=%d\n", code);
        return false;
    }
    // Moved only after libcurl has accepted the handle; from here on the caller's pointer is null.
    m_transfers.push_back(std::move(transfer));
    return true;
}

void HttpTransfers::drive() {
    int running = 0;
    curl_multi_perform(m_multi, &running);
}

// Gives one transfer per call, so the caller repeats it until null comes back.
std::unique_ptr<HttpTransfer> HttpTransfers::takeFinished() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        CURL* easy = message->easy_handle;
        CURLcode result = message->data.result;
        curl_multi_remove_handle(m_multi, easy);  // takes the message with it
        auto isIt = [easy](const std::unique_ptr<HttpTransfer>& transfer) { return transfer->easy == easy; };
        auto found = std::find_if(m_transfers.begin(), m_transfers.end(), isIt);
        if (found == m_transfers.end()) continue;
        std::unique_ptr<HttpTransfer> transfer = std::move(*found);
        m_transfers.erase(found);
        transfer->result = result;
        // Stays 0 when no response has come. CURLE_OK speaks only of the transfer: a reply with
        // status 404 or 500 ends with it too.
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &transfer->status);
        if (result == CURLE_OK) logFigures(easy);
        return transfer;
    }
    return nullptr;
}

// Returns early when a socket has something to do. Unlike curl_multi_wait, this call also waits
// when there are no transfers, so a loop around it does not spin.
void HttpTransfers::waitForActivity(int milliseconds) {
    curl_multi_poll(m_multi, nullptr, 0, milliseconds, nullptr);
}

// A transfer that is finished but not yet taken still counts.
bool HttpTransfers::isUnderWay(unsigned int requestOpcode) const {
    for (auto& transfer : m_transfers) {
        if (transfer->requestOpcode == requestOpcode) return true;
    }
    return false;
}
