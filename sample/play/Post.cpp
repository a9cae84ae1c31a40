/*
 * Gets each reply from the server as soon as the request arrives, and holds it back until its
 * seconds have run out on the clock of a node. take() fills the queue, and the scheduled callback
 * counts it down and delivers. Planned delays and refusals are kept by opcode, and the request
 * that meets one uses it up.
 */
#include "sample/play/Post.h"

#include <google/protobuf/message.h>

#include <algorithm>

#include "messages/Errors.pb.h"
#include "protobuf/Opcodes.h"
#include "systems/NetSystem.h"
#include "systems/Requests.h"

Post::Post(PlayServer* server) : m_server(server), m_clock(engine::Node::create()) {
    m_clock->setRunning(true);
    m_clock->schedule("replies", [this](float seconds) {
        // The queue is emptied before the loop, so a request taken during a delivery goes into the
        // new list and not into the one being walked.
        for (Due& due : std::exchange(m_due, {})) {
            due.seconds -= seconds;
            if (due.seconds > 0)
                m_due.push_back(std::move(due));
            else if (isOpen(due.request))  // else its player has left
                deliver(due.reply, due.expected, due.request);
        }
    });
}

void Post::take(const google::protobuf::Message& request, unsigned replyOpcode) {
    const unsigned opcode = opcodeOf(request);
    // Has to be asked before delayOf(), which removes the entry.
    const bool isLate = m_late.count(opcode) > 0;
    m_due.push_back({answer(request), replyOpcode, lastRequest(), isLate, delayOf(opcode)});
}

void Post::deliver(const PlayServer::Reply& reply, unsigned expected, long long request) {
    NetSystem::m_pMySelf->AnswerRequest(request, expected, reply.opcode, reply.bytes);
}

bool Post::isLateOnPurpose() const {
    return !m_late.empty() ||
           std::any_of(m_due.begin(), m_due.end(), [](const Due& due) { return due.isLate; });
}

// Whoever asks twice is answered in turn, mostly.
float Post::delayOf(unsigned opcode) {
    constexpr int kSteps = 7;
    if (const auto late = m_late.extract(opcode)) return late.mapped();
    // With m_slowest at 7, the replies take 4, 7, 3, 6, 2, 5 and 1 seconds in turn, so a later one
    // can overtake an earlier one.
    m_delays = (m_delays + 3) % kSteps;
    return m_slowest * float(m_delays + 1) / kSteps;
}

// The server does not even look at a request that is to fail.
PlayServer::Reply Post::answer(const google::protobuf::Message& request) {
    if (m_refusesNext) refuse(opcodeOf(request), std::exchange(m_refusesNext, 0));
    const auto refusal = m_refusals.find(opcodeOf(request));
    if (refusal == m_refusals.end()) return m_server->answer(request);
    SC20000 error;
    error.set_errormsg("The server says no.");
    error.set_csopcode(int(refusal->first));
    error.set_errorcode(refusal->second);
    m_refusals.erase(refusal);
    return {SC20000::PB_PackType, error.SerializeAsString()};
}
