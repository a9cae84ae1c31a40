#pragma once

#include <string>
#include <vector>

// A stand-in server that runs as long as this object, on free ports. sample/server/main.cpp tells what it can
// be ordered to do.
class ServerProcess {
public:
    explicit ServerProcess(const std::string& program);
    ~ServerProcess() { stop(); }
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    void start(int httpPort = 0, int pushPort = 0);
    void stop();

    std::string url(const std::string& path) const;
    int httpPort() const { return m_httpPort; }
    int pushPort() const { return m_pushPort; }

    // "fault?kind=late&value=100"
    void order(const std::string& order, const std::string& body = "");
    void serve(const std::string& name, const std::string& content);
    std::vector<std::string> log();  // what has arrived since the last call

private:
    const std::string m_program;
    int m_process = -1;
    int m_httpPort = 0;
    int m_pushPort = 0;
};
