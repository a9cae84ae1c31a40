/*
 * Runs a small TCP server in one thread: run() polls the listener and the connections, collects
 * the bytes of each connection until whole frames are there, and hands those to a handler.
 * listen() has to succeed first, as run() polls the socket it opens. The list of connections is
 * shared with send() and disconnectAll(), which may be called from other threads, so m_mutex is
 * held wherever it is touched. Frames are gathered under that lock but reported after it is
 * released, so a handler can call send() without locking itself out.
 */
#include "sample/server/PushServer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <thread>

int PushServer::listen(int port) {
    m_listener = socket(AF_INET, SOCK_STREAM, 0);
    int yes = 1;
    // Lets a restarted server bind its port again while old connections still linger in the
    // system.
    setsockopt(m_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    socklen_t length = sizeof address;
    if (bind(m_listener, reinterpret_cast<sockaddr*>(&address), length) != 0) return 0;
    if (::listen(m_listener, 16) != 0) return 0;
    // For port 0 the system has chosen one by now, and this reads back which.
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &length);
    return ntohs(address.sin_port);
}

void PushServer::run(const FrameHandler& onFrame) {
    for (;;) {
        // Built anew each round, since connections come and go. The listener is first, so
        // waiting[0] below is always its entry.
        std::vector<pollfd> waiting = {{m_listener, POLLIN, 0}};
        {
            std::lock_guard<std::mutex> guard(m_mutex);
            for (const Connection& connection : m_connections)
                waiting.push_back({connection.socket, POLLIN, 0});
        }
        // Connections may be closed meanwhile from another thread: look again soon.
        if (poll(waiting.data(), waiting.size(), 100) <= 0) continue;
        if (waiting[0].revents) {
            int socket = accept(m_listener, nullptr, nullptr);
            int yes = 1;
            // Small packets go out at once instead of being held back and joined, which the pieces
            // of send() rely on.
            setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
            std::lock_guard<std::mutex> guard(m_mutex);
            if (socket >= 0) m_connections.push_back({socket, ""});
        }
        struct Frame {
            int connection;
            unsigned opcode;
            std::string body;
        };
        std::vector<Frame> frames;
        {
            std::lock_guard<std::mutex> guard(m_mutex);
            // Drops a connection that has ended. Whole frames it delivered before that are in the
            // list already and still get reported.
            auto isOver = [&](Connection& connection) {
                bool over = !receive(connection, [&](int socket, unsigned opcode, const std::string& body) {
                    frames.push_back({socket, opcode, body});
                });
                if (over) close(connection.socket);
                return over;
            };
            m_connections.erase(std::remove_if(m_connections.begin(), m_connections.end(), isOver),
                                m_connections.end());
        }
        for (const Frame& frame : frames)
            onFrame(frame.connection, frame.opcode, frame.body);
    }
}

bool PushServer::receive(Connection& connection, const FrameHandler& onFrame) {
    char buffer[4096];
    // All connections are tried, not just those poll() named, so a read must not block while the
    // mutex is held.
    ssize_t count = recv(connection.socket, buffer, sizeof buffer, MSG_DONTWAIT);
    if (count == 0) return false;
    // EAGAIN means that nothing has arrived, and the connection stays.
    if (count < 0) return errno == EAGAIN;
    std::string& bytes = connection.received;
    bytes.append(buffer, count);
    // A read may bring half a frame or several. Whole ones are taken off the front and the rest
    // waits for more bytes.
    while (bytes.size() >= 8) {
        uint32_t length, opcode;
        std::memcpy(&length, bytes.data(), 4);
        std::memcpy(&opcode, bytes.data() + 4, 4);
        // The length counts the opcode and the body but not itself, so 4 is an empty body.
        // Anything outside the range ends the connection.
        if (length < 4 || length > (1 << 20)) return false;
        if (bytes.size() < 4 + length) break;
        onFrame(connection.socket, opcode, bytes.substr(8, length - 4));
        bytes.erase(0, 4 + length);
    }
    return true;
}

std::string PushServer::frame(unsigned opcode, const std::string& body) {
    // A body of 3 bytes gets the length 7 and makes 11 bytes in all, in the machine's own byte
    // order, as receive() reads it.
    uint32_t head[2] = {uint32_t(body.size() + 4), opcode};
    return std::string(reinterpret_cast<char*>(head), sizeof head) + body;
}

void PushServer::send(const std::string& bytes, size_t piece, const std::set<int>& only) {
    if (piece == 0) piece = bytes.size();
    std::lock_guard<std::mutex> guard(m_mutex);
    for (size_t i = 0; i < bytes.size(); i += piece) {
        // The pause keeps pieces apart: 10 bytes in pieces of 4 leave as 4, 4 and 2. The lock is
        // held throughout, so run() waits meanwhile.
        if (i > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        for (const Connection& connection : m_connections)
            if (only.empty() || only.count(connection.socket))
                ::send(connection.socket, bytes.data() + i, std::min(piece, bytes.size() - i), MSG_NOSIGNAL);
    }
}

void PushServer::disconnectAll() {
    std::lock_guard<std::mutex> guard(m_mutex);
    for (const Connection& connection : m_connections) {
        shutdown(connection.socket, SHUT_RDWR);  // at once, though run() may be looking at it
        close(connection.socket);
    }
    m_connections.clear();
}
