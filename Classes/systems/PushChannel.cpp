/*
 * Runs one TCP connection from tick: a connector thread opens the socket, later ticks read and
 * then write, and takeFrame cuts the received bytes into frames. The send methods only queue.
 * Ordinary frames sit in m_outgoing and are lost when the connection closes; lasting ones also
 * stay in m_lasting until the buffer that carried them is empty, and otherwise start again on the
 * next connection.
 */
#include "systems/PushChannel.h"

#include <netinet/in.h>
#include <netinet/tcp.h>

#include <chrono>
#include <thread>
#include <utility>

#include "base/Socket.h"
#include "systems/LoggerSystem.h"
#include "systems/TCPConnectorThread.h"
#include "systems/TimeSystem.h"

using vestra_win::Socket;

namespace {

constexpr uint32_t kLargestFrame = 1024 * 1024;
constexpr int kMaxRetries = 5;
constexpr uint64_t kSteadyMicroSeconds = 2000000;

// The length counts the opcode but not itself: a message of 10 bytes gets the length 14 and takes
// 18 bytes on the wire. Both numbers are copied as they lie in memory, which gives the wire's
// order on a little-endian machine.
std::string makeFrame(uint32_t opcode, const std::string& message) {
    uint32_t head[2] = {uint32_t(sizeof opcode + message.size()), opcode};
    return std::string(reinterpret_cast<const char*>(head), sizeof head) + message;
}

}  // namespace

PushChannel::PushChannel() = default;

PushChannel::~PushChannel() {
    forgetServer();
    // The program ends. Who asks a dead name service is left behind instead of holding it up.
    for (auto& connector : m_abandoned) {
        // Waits about 100 ms at most for each one, 20 times 5. One that is still resolving after
        // that is released, so its destructor does not run.
        for (int i = 0; i < 20 && connector->IsResolving(); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        if (connector->IsResolving()) (void)connector.release();
    }
}

void PushChannel::connect(const std::string& host, const std::string& address, int port) {
    if (m_connector) return;
    m_host = host;
    m_address = address;
    m_port = port;
    reconnect();
}

void PushChannel::reconnect() {
    if (m_connector || (m_host.empty() && m_address.empty())) return;
    close();
    startConnector();
}

void PushChannel::startConnector() {
    m_connector = std::make_unique<TCPConnectorThread>(m_host, m_address, m_port);
    if (m_connector->create_thread()) return;
    LoggerSystem::LogError("NetSystem:\tno thread for a connection\n");
    m_connector.reset();
}

void PushChannel::close() {
    Socket::close_socket(m_socket);
    m_socket = -1;
    m_outgoing.clear();
    m_isLastingUnderWay = false;  // it begins again
}

void PushChannel::forgetServer() {
    close();
    m_lasting.clear();
    m_incoming.clear();
    m_taken = 0;
    m_host.clear();
    m_address.clear();
    m_retries = 0;
    if (!m_connector) return;
    m_connector->post_close_message();
    // The attempt may still be running, so the object is parked here, and tick destroys it once
    // its thread has ended. m_connector is empty at once, which lets a new connect begin without
    // waiting.
    m_abandoned.push_back(std::move(m_connector));
}

PushChannel::Event PushChannel::tick() {
    auto hasEnded = [](const auto& connector) {
        return connector->GetThreadState() != TCPConnectorThread::kUnderWay;
    };
    m_abandoned.erase(std::remove_if(m_abandoned.begin(), m_abandoned.end(), hasEnded), m_abandoned.end());
    if (m_connector) return hasEnded(m_connector) ? finishConnector() : Event::kNothing;
    if (!isOpen()) return Event::kNothing;
    // Anything but 0 ends the connection, and so does a failed transmit, which is tried only after
    // receiving went well.
    int state = m_isDamaged ? -1 : receive();
    if (state == 0 && transmit()) return Event::kNothing;
    // Whole frames that came before the end can still be taken.
    close();
    // A server that restarts is soon back. One that turns us away at once is left alone until the next
    // heartbeat.
    if (state == Socket::kClosed && TimeSystem::GetCurrentMicroSecond() - m_openedAt > kSteadyMicroSeconds)
        startConnector();
    return Event::kLost;
}

PushChannel::Event PushChannel::finishConnector() {
    // Moved out first, because startConnector below may put a new attempt into m_connector. The
    // old one is destroyed on return.
    std::unique_ptr<TCPConnectorThread> connector = std::move(m_connector);
    if (connector->GetThreadState() == TCPConnectorThread::kFailed) {
        LoggerSystem::LogFatal(
            "NetSystem:\tConnect Server Failed, FailedType=%d, DNSTime=%f, ConnectTime=%f\n",
            connector->GetFailure(), connector->GetResolveTime(), connector->GetConnectTime());
        // A first failure is followed by up to five more attempts, six in all. Only a success or
        // forgetServer resets the counter, so once it is used up, each later reconnect gets a
        // single attempt.
        if (m_retries < kMaxRetries) {
            ++m_retries;
            startConnector();
        }
        return Event::kNothing;
    }
    LoggerSystem::LogFatal("NetSystem:\tConnect Server Succeed, DNSTime=%f, ConnectTime=%f\n",
                           connector->GetResolveTime(), connector->GetConnectTime());
    m_socket = connector->TakeSocket();
    Socket::set_socket_reuse(m_socket);
    Socket::set_socket_recv_buffer_size(m_socket, 131072);
    Socket::set_socket_send_buffer_size(m_socket, 131072);
    // A phone that has changed its network hears nothing of the old connection's end.
    unsigned int unanswered = 30000;
    setsockopt(m_socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &unanswered, sizeof unanswered);
    m_openedAt = TimeSystem::GetCurrentMicroSecond();
    m_retries = 0;
    // Leftover bytes of the old connection would shift the frame boundaries of the new one. Frames
    // that nobody has taken by now are dropped with them.
    m_incoming.clear();
    m_taken = 0;
    m_isDamaged = false;
    return Event::kOpened;
}

void PushChannel::send(unsigned int opcode, const std::string& message) {
    m_outgoing += makeFrame(opcode, message);
}

void PushChannel::sendWithoutFail(unsigned int opcode, const std::string& message) {
    m_lasting.push_back(makeFrame(opcode, message));
}

void PushChannel::sendFirst(unsigned int opcode, const std::string& message) {
    m_outgoing.insert(0, makeFrame(opcode, message));
}

bool PushChannel::transmit() {
    for (;;) {
        if (m_outgoing.empty()) {
            // send may have appended more behind the lasting frame, so it counts as gone only when
            // the whole buffer is out. If the connection ends before that, the frame is sent again
            // from its first byte.
            if (std::exchange(m_isLastingUnderWay, false)) m_lasting.pop_front();
            if (m_lasting.empty()) return true;
            m_outgoing = m_lasting.front();
            m_isLastingUnderWay = true;
        }
        int count = Socket::send(m_socket, m_outgoing.data(), int(m_outgoing.size()), 0);
        if (count < 0) return false;
        if (count == 0) return true;  // the system's buffer is full
        m_outgoing.erase(0, count);
    }
}

int PushChannel::receive() {
    // Frames already handed out are cut off here in one go; takeFrame itself only moves m_taken
    // forward.
    m_incoming.erase(0, m_taken);
    m_taken = 0;
    char buffer[16384];
    // Stops reading once more than 1048580 bytes are held, the largest frame with its length. A
    // permitted frame can thus always be completed, while the buffer exceeds that by one read at
    // most; the rest waits in the socket.
    while (m_incoming.size() <= kLargestFrame + sizeof(uint32_t)) {
        int count = Socket::recv(m_socket, buffer, sizeof buffer, 0);
        if (count < 0) return count;
        if (count == 0) break;
        m_incoming.append(buffer, count);
    }
    return 0;
}

bool PushChannel::takeFrame(unsigned int& opcode, std::string& message) {
    uint32_t length = 0;
    if (m_incoming.size() - m_taken < 2 * sizeof length) return false;
    const char* frame = m_incoming.data() + m_taken;
    std::memcpy(&length, frame, sizeof length);
    // Checked before waiting for the rest, so that an impossible length does not keep the channel
    // waiting for bytes. After it no frame boundary can be found, and the next tick closes the
    // connection.
    if (length < sizeof opcode || length > kLargestFrame) {
        LoggerSystem::LogError("NetSystem:\ta frame of %u bytes cannot be, the push channel is closed\n",
                               length);
        m_incoming.clear();
        m_taken = 0;
        m_isDamaged = true;
        return false;
    }
    // With a length of 14, 18 bytes must be there: the opcode starts at byte 4 and a message of 10
    // bytes at byte 8. Until then nothing is consumed, and a later call looks at the same frame
    // again.
    if (m_incoming.size() - m_taken < sizeof length + length) return false;
    std::memcpy(&opcode, frame + sizeof length, sizeof opcode);
    message.assign(frame + 2 * sizeof length, length - sizeof opcode);
    m_taken += sizeof length + length;
    return true;
}
