#include "systems/Requests.h"

#include <google/protobuf/message.h>

#include <map>

#include "engine/Log.h"
#include "protobuf/Opcodes.h"
#include "systems/EventSystem.h"
#include "systems/NetSystem.h"
#include "systems/events/CommonEvents.h"

namespace {

RequestSink g_sink;
unsigned g_lastReply = 0;  // that the request before brings
std::multimap<unsigned, std::function<void(bool)>> g_waiting;

// Answers whether a reply will come. Without `replyOpcode` it is the one that the schema names.
bool deliver(const google::protobuf::Message& request, unsigned replyOpcode = 0) {
    g_lastReply = 0;
    const OpcodeInfo* info = findOpcode(opcodeOf(request));
    if (!info || (!info->reply && !info->overPushChannel)) {
        engine::log("%s is no request and was not sent", request.GetTypeName().c_str());
        return false;
    }
    if (info->overPushChannel) {
        replyOpcode = 0;
    } else if (!replyOpcode) {
        replyOpcode = info->reply;
    }

    g_lastReply = replyOpcode;
    if (g_sink) {
        g_sink(request, replyOpcode);
    } else if (info->overPushChannel) {
        NetSystem::m_pMySelf->SendTCPPacket(int(info->opcode), request);
    } else {
        NetSystem::m_pMySelf->SendHTTPPacket(info->opcode, replyOpcode, request);
    }
    return replyOpcode != 0;
}

}  // namespace

void send(const google::protobuf::Message& request) {
    send(request, 0);
}

void send(const google::protobuf::Message& request, unsigned replyOpcode) {
    if (deliver(request, replyOpcode)) EventSystem::m_pMySelf->PushEvent(EventId::kRequestSent);
}

void sendQuietly(const google::protobuf::Message& request) {
    deliver(request);
}

void whenAnswered(std::function<void(bool)> ended) {
    if (g_lastReply)
        g_waiting.emplace(g_lastReply, std::move(ended));
    else
        ended(false);
}

void endRequest(unsigned replyOpcode, bool hasCome) {
    auto first = g_waiting.lower_bound(replyOpcode);
    if (first == g_waiting.end() || first->first != replyOpcode) return;
    const std::function<void(bool)> ended = std::move(first->second);
    g_waiting.erase(first);
    ended(hasCome);
}

void forgetRequests() {
    g_waiting.clear();
}

void setRequestSink(RequestSink sink) {
    g_sink = std::move(sink);
}
