#include "systems/Requests.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "PBLoginMessage_1.pb.h"
#include "engine/Log.h"
#include "messages/Session.pb.h"
#include "protobuf/Opcodes.h"
#include "systems/EventSystem.h"
#include "systems/NetSystem.h"
#include "systems/events/CommonEvents.h"

namespace {

enum class Kind { Awaited, Quiet, Poll, WindowPoll };

struct OpenRequest {
    unsigned reply = 0;
    bool isPoll = false;
    bool isForWindow = false;
    bool isAwaited = false;  // the waiting window lies over everything
    std::vector<std::function<void(bool)>> listeners;
};

RequestSink g_sink;
std::map<long long, OpenRequest> g_open;  // by number, the oldest first
long long g_next = 1;                     // never starts again while the program runs
long long g_last = 0;
long long g_answered = 0;  // whose answer is being handled
bool g_answersPoll = false;
long long g_latestOwn = 0;  // the latest one that the player has made himself
bool g_isUnsent = false;    // the last one
bool g_isNewsMissing = false;

void pushEvent(int event) {
    if (EventSystem::m_pMySelf) EventSystem::m_pMySelf->PushEvent(event);
}

// A battle goes on while the game logs in anew. The server would take its reports for those of a stranger,
// and nobody waits for them any more: the next session begins in the town.
bool comesTooLate(unsigned opcode) {
    const bool isOfLogin =
        opcode == CS11001::PB_PackType || opcode == CS21001::PB_PackType || opcode == CS21027::PB_PackType;
    return !isOfLogin && NetSystem::m_pMySelf && NetSystem::m_pMySelf->IsBetweenSessions();
}

void deliver(const google::protobuf::Message& request, Kind kind, unsigned replyOpcode = 0) {
    g_last = 0;
    g_isUnsent = false;
    const OpcodeInfo* info = findOpcode(opcodeOf(request));
    if (!info || (!info->reply && !info->overPushChannel)) {
        engine::log("%s is no request and was not sent", request.GetTypeName().c_str());
        return;
    }
    if (info->overPushChannel) {
        if (g_sink)
            g_sink(request, 0);
        else
            NetSystem::m_pMySelf->SendTCPPacket(int(info->opcode), request);
        return;
    }
    if (comesTooLate(info->opcode)) {
        engine::log("%s is not sent: the player's session has ended", request.GetTypeName().c_str());
        g_isUnsent = true;
        if (kind == Kind::Awaited) NetSystem::m_pMySelf->AskForSession();
        return;
    }
    if (!replyOpcode) replyOpcode = info->reply;
    const long long number = g_last = openRequest(replyOpcode);
    g_open[number].isForWindow = kind == Kind::WindowPoll;
    g_open[number].isPoll = kind == Kind::Poll || kind == Kind::WindowPoll;
    g_open[number].isAwaited = kind == Kind::Awaited;
    if (kind == Kind::Awaited && g_answered == 0) g_latestOwn = number;  // others follow from an answer
    if (g_sink)
        g_sink(request, replyOpcode);
    else
        NetSystem::m_pMySelf->SendHTTPPacket(info->opcode, replyOpcode, request, number);
    if (kind == Kind::Awaited) pushEvent(EventId::kRequestSent);
}

std::map<long long, OpenRequest>::iterator findEnded(unsigned replyOpcode) {
    const auto fits = [replyOpcode](const auto& open) { return open.second.reply == replyOpcode; };
    if (g_answered != 0) {
        const auto answered = g_open.find(g_answered);
        return answered != g_open.end() && fits(*answered) ? answered : g_open.end();
    }
    // What nobody has asked for comes at any time, and is no answer to a poll if it can be another's.
    const auto asked = std::find_if(g_open.begin(), g_open.end(),
                                    [&](const auto& open) { return fits(open) && !open.second.isPoll; });
    return asked != g_open.end() ? asked : std::find_if(g_open.begin(), g_open.end(), fits);
}

}  // namespace

void send(const google::protobuf::Message& request) {
    deliver(request, Kind::Awaited);
}

void send(const google::protobuf::Message& request, unsigned replyOpcode) {
    deliver(request, Kind::Awaited, replyOpcode);
}

void sendQuietly(const google::protobuf::Message& request) {
    deliver(request, Kind::Quiet);
}

void poll(const google::protobuf::Message& request) {
    deliver(request, Kind::Poll);
}

void pollHeartbeat() {
    CS21003 heartbeat;
    heartbeat.set_reqtype(0);  // asks for nothing, so that the next one will do if this one is lost
    poll(heartbeat);
}

void pollForWindow(const google::protobuf::Message& request) {
    deliver(request, Kind::WindowPoll);
}

bool isNewsMissing() {
    return std::exchange(g_isNewsMissing, false);
}

bool answersPoll() {
    return g_answersPoll;
}

bool answersHeartbeat() {
    const auto open = g_open.find(g_answered);
    return open != g_open.end() && open->second.reply == SC21004::PB_PackType;
}

void whenAnswered(std::function<void(bool)> ended) {
    const auto last = g_open.find(g_last);
    if (last != g_open.end())
        last->second.listeners.push_back(std::move(ended));
    else if (!g_isUnsent)
        ended(false);
}

long long lastRequest() {
    return g_last;
}

bool isOpen(long long request) {
    return g_open.count(request) > 0;
}

void awaitReply(long long request, int event) {
    const auto open = g_open.find(request);
    if (open != g_open.end()) open->second.isAwaited = true;
    pushEvent(event);
}

bool isReplyAwaited() {
    return std::any_of(g_open.begin(), g_open.end(), [](const auto& open) { return open.second.isAwaited; });
}

long long answeredRequest() {
    return g_answered;
}

AnswerTo::AnswerTo(long long request)
    : m_before(std::exchange(g_answered, request)), m_wasPoll(g_answersPoll) {
    const auto open = g_open.find(request);
    g_answersPoll = open != g_open.end() && open->second.isPoll;
}

AnswerTo::~AnswerTo() {
    g_answered = m_before;
    g_answersPoll = m_wasPoll;
}

bool endRequest(unsigned replyOpcode, bool hasCome, bool isQuiet) {
    const auto ended = findEnded(replyOpcode);
    OpenRequest request;
    if (ended != g_open.end()) {
        request = std::move(ended->second);
        g_open.erase(ended);
    }
    const bool isOvertaken = request.isForWindow && g_answered != 0 && g_answered < g_latestOwn;
    g_isNewsMissing |= isOvertaken;
    if (!isQuiet || request.isAwaited) pushEvent(EventId::kRequestFinished);
    for (const auto& hear : request.listeners)
        hear(hasCome);
    return !isOvertaken;
}

long long openRequest(unsigned replyOpcode) {
    g_open[g_next].reply = replyOpcode;
    return g_next++;
}

void forgetRequests() {
    g_open.clear();
    g_answersPoll = false;  // what comes now is about the session, not about news
}

void setRequestSink(RequestSink sink) {
    forgetRequests();  // nobody answers what went another way
    g_sink = std::move(sink);
}
