#pragma once

#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <vector>

// The push channel's far end: takes connections on the loopback address, reports every frame that arrives and
// sends bytes to all who are connected.
class PushServer {
public:
    using FrameHandler = std::function<void(int connection, unsigned opcode, const std::string& body)>;

    // Answers the port it listens on, 0 when that failed. Port 0 takes any free one.
    int listen(int port);
    void run(const FrameHandler& onFrame);  // until the program ends

    static std::string frame(unsigned opcode, const std::string& body);

    // In pieces of that many bytes, each a packet of its own; 0 sends all at once. To everybody, or only to
    // some connections.
    void send(const std::string& bytes, size_t piece = 0, const std::set<int>& only = {});
    void disconnectAll();

private:
    struct Connection {
        int socket;
        std::string received;
    };

    bool receive(Connection& connection, const FrameHandler& onFrame);

    int m_listener = -1;
    std::mutex m_mutex;
    std::vector<Connection> m_connections;
};
