#pragma once

#include <atomic>
#include <string>

#include "base/Thread.h"

// Opens one connection, so that neither the name service nor a slow network holds up a frame. Its fields but
// the state may be read once it is no longer under way.
class TCPConnectorThread : public vestra_win::IThread {
public:
    enum State { kUnderWay = 0, kFailed = 1, kConnected = 2 };
    enum Failure {
        kNone = 0,
        kUnknownHost = -1,
        kNoIPv4Address = -2,
        kNoAddressText = -3,
        kNoSocket = -4,
        kNotConnected = -5,
    };

    // Without a host name the address is used as it is: four numbers with dots between them.
    TCPConnectorThread(const std::string& host, const std::string& address, int port)
        : m_host(host), m_address(address), m_port(port), m_resolving(!host.empty()) {}
    ~TCPConnectorThread() override;

    void run() override;
    void post_close_message() override { m_stopped = true; }  // the state then turns to kFailed before long

    int GetThreadState() const { return m_state; }
    bool IsResolving() const { return m_resolving; }  // nothing can end that but the name service
    int TakeSocket();                                 // the open connection, to be closed by the taker
    int GetFailure() const { return m_failure; }
    float GetResolveTime() const { return m_resolveTime; }  // seconds
    float GetConnectTime() const { return m_connectTime; }

private:
    int connect();
    int resolve();

    const std::string m_host;
    std::string m_address;
    const int m_port;
    int m_socket = -1;
    int m_failure = kNone;
    float m_resolveTime = 0;
    float m_connectTime = 0;
    std::atomic<bool> m_resolving;
    std::atomic<bool> m_stopped{false};
    std::atomic<int> m_state{kUnderWay};
};
