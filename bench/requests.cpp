// Requests a second over loopback, one after the other: through the network system, and the same transfers
// made by libcurl alone. The first should reach nine tenths of the second.
#include <benchmark/benchmark.h>
#include <curl/curl.h>

#include "messages/Errors.pb.h"
#include "messages/Session.pb.h"
#include "systems/LoggerSystem.h"
#include "systems/NetPacketFactory.h"
#include "systems/NetSystem.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "tests/StandIn.h"

namespace {

// Requests clears it before each send and waits until onReply sets it again.
bool replied = false;

void onReply(const SC20000&) {  // the server knows nobody here
    replied = true;
}

StandIn& server() {
    // Made at the first call and kept until the program ends, so both benchmarks talk to the same
    // server.
    static StandIn server;
    return server;
}

size_t append(char* bytes, size_t size, size_t count, void* text) {
    // libcurl passes back the pointer given as HEADERDATA or WRITEDATA, here a std::string. The
    // piece isn't terminated by a zero, so its length must be given.
    static_cast<std::string*>(text)->append(bytes, size * count);
    // Any other number than that of the bytes received would make libcurl break off the transfer.
    return size * count;
}

void LibcurlAlone(benchmark::State& state) {
    const std::string url = server().url("/ql_game_server/r");
    CURLM* multi = curl_multi_init();
    for (auto _ : state) {
        std::string header, body;
        curl_slist* lines = nullptr;
        for (const char* line :
             {"IsEncode: 0", "opcode: 21003", "sessionId: nobody", "roleId: 0", "sequence: 1"})
            lines = curl_slist_append(lines, line);
        CURL* easy = curl_easy_init();
        curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
        // libcurl keeps only the pointer, so the list is freed after the handle is done with it.
        curl_easy_setopt(easy, CURLOPT_HTTPHEADER, lines);
        curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &append);
        curl_easy_setopt(easy, CURLOPT_HEADERDATA, &header);
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &append);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, &body);
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, "\x08\x01");
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, 2L);
        // Together with FORBID_REUSE this gives every transfer a connection of its own, so the
        // cost of connecting counts in each turn.
        curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
        curl_multi_add_handle(multi, easy);
        int left = 0;
        // Asks again without sleeping, so no wait of a poll adds to the time. The handle carries
        // one transfer, so the first message is the end of that one.
        do {
            int running = 0;
            curl_multi_perform(multi, &running);
        } while (!curl_multi_info_read(multi, &left));
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
        curl_slist_free_all(lines);
        // The message also comes when a transfer fails; an empty body shows that.
        if (body.empty()) state.SkipWithError("no reply");
    }
    curl_multi_cleanup(multi);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(LibcurlAlone)->UseRealTime()->MinTime(2);

void Requests(benchmark::State& state) {
    VariableSystem variables;
    LoggerSystem logger;
    EventSystem events;
    NetSystem net;
    logger.Init();
    net.Init();
    // The handler must be known before the first send, as nothing else here ends the wait.
    PacketFactoryManager::m_pMySelf->AddFactoryTable({handledBy<onReply>});
    events.PushEvent(EventId::kVersionUpdated, "0");
    variables.SetVariable(SettingKey::kIsLogined, true);
    variables.SetVariable(SettingKey::kGameServerUrl, server().url("/ql_game_server/r"));
    CS21003 request;
    request.set_reqtype(1);
    for (auto _ : state) {
        // Cleared before sending: if it were done afterwards, a reply handled in between would be
        // lost and the loop would wait forever.
        replied = false;
        net.SendHTTPPacket(21003, 21004, request);
        while (!replied)
            net.Tick();
    }
    net.Destroy();
    state.SetItemsProcessed(state.iterations());
}
// Wall clock, as in LibcurlAlone: time of the processor would leave out waiting for the other
// side.
BENCHMARK(Requests)->UseRealTime()->MinTime(2);

}  // namespace
