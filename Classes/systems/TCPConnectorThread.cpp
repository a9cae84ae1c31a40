#include "systems/TCPConnectorThread.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <cerrno>

#include "base/Socket.h"
#include "systems/TimeSystem.h"

using vestra_win::Socket;

namespace {

float secondsSince(uint64_t start) {
    return float(TimeSystem::GetCurrentMicroSecond() - start) / 1000000.0f;
}

}  // namespace

TCPConnectorThread::~TCPConnectorThread() {
    post_close_message();
    wait_thread_close();
    Socket::close_socket(m_socket);
}

int TCPConnectorThread::TakeSocket() {
    return std::exchange(m_socket, -1);
}

void TCPConnectorThread::run() {
    m_failure = m_host.empty() ? kNone : resolve();
    m_resolving = false;
    if (m_failure == kNone) m_failure = connect();
    m_state =
        m_failure == kNone ? kConnected : kFailed;  // the last thing: the main thread now reads the rest
}

int TCPConnectorThread::resolve() {
    uint64_t start = TimeSystem::GetCurrentMicroSecond();
    addrinfo wanted = {};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    int code = getaddrinfo(m_host.c_str(), nullptr, &wanted, &found);
    m_resolveTime = secondsSince(start);
    if (code == EAI_ADDRFAMILY || code == EAI_NODATA) return kNoIPv4Address;
    if (code != 0) return kUnknownHost;
    char text[INET_ADDRSTRLEN];
    auto* address = reinterpret_cast<sockaddr_in*>(found->ai_addr);
    bool good = inet_ntop(AF_INET, &address->sin_addr, text, sizeof text) != nullptr;
    freeaddrinfo(found);
    if (!good) return kNoAddressText;
    m_address = text;
    return kNone;
}

int TCPConnectorThread::connect() {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(m_port));
    if (inet_pton(AF_INET, m_address.c_str(), &address.sin_addr) != 1) return kNoIPv4Address;
    m_socket = Socket::create_tcp_socket();
    if (m_socket < 0) return kNoSocket;
    // Not blocking, so that a player who leaves does not have to wait for a dead network.
    Socket::set_socket_unblock(m_socket);
    uint64_t start = TimeSystem::GetCurrentMicroSecond();
    int code = Socket::connect(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
    if (code != 0 && errno == EINPROGRESS) {
        while (!m_stopped && Socket::wait_socket(m_socket, true, 50) == 0) {
        }
        socklen_t length = sizeof code;
        if (getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &code, &length) != 0) code = -1;
    }
    m_connectTime = secondsSince(start);
    if (code == 0 && !m_stopped) return kNone;
    Socket::close_socket(TakeSocket());
    return kNotConnected;
}
