#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

class TCPConnectorThread;

// The TCP connection to the game server, under NetSystem. A frame on the wire, all numbers little-endian:
//     4 bytes   how many follow
//     4 bytes   opcode
//     the rest  the message
// It may arrive in pieces, and several at once. Main thread only; nothing here waits.
class PushChannel {
public:
    PushChannel();
    ~PushChannel();

    // Closes an open connection first. Does nothing while an attempt is under way.
    void connect(const std::string& host, const std::string& address, int port);
    void reconnect();
    void close();         // drops what was to be sent
    void forgetServer();  // closes, gives up an attempt, and does not come back by itself

    enum class Event { kNothing, kOpened, kLost };
    Event tick();

    bool isOpen() const { return m_socket >= 0; }
    bool isConnecting() const { return m_connector != nullptr; }

    // Goes out with one of the next ticks, while connecting as soon as there is a connection.
    void send(unsigned int opcode, const std::string& message);
    // Survives the end of a connection, and an attempt that fails: until it has gone out or forgetServer.
    void sendWithoutFail(unsigned int opcode, const std::string& message);
    // Goes out before everything that waits.
    void sendFirst(unsigned int opcode, const std::string& message);

    // The next complete frame that has arrived; false when there is none.
    bool takeFrame(unsigned int& opcode, std::string& message);

private:
    void startConnector();
    Event finishConnector();
    int receive();    // below 0 when the connection is over, as Socket::recv says it
    bool transmit();  // false when it is over

    std::string m_host;  // of the last connect
    std::string m_address;
    int m_port = 0;
    int m_retries = 0;  // attempts made again since the last connection
    std::unique_ptr<TCPConnectorThread> m_connector;
    std::vector<std::unique_ptr<TCPConnectorThread>> m_abandoned;  // may still hang in the name service

    int m_socket = -1;
    uint64_t m_openedAt = 0;
    std::string m_outgoing;
    std::deque<std::string> m_lasting;  // frames of sendWithoutFail
    bool m_isLastingUnderWay = false;   // m_outgoing began with the first of them
    std::string m_incoming;
    size_t m_taken = 0;        // bytes of m_incoming that takeFrame has handed out
    bool m_isDamaged = false;  // what comes next cannot be told apart any more
};
