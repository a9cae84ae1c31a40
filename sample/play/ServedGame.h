#pragma once

#include <memory>
#include <string>

#include "sample/play/PlayScript.h"
#include "sample/play/ServerProcess.h"

class QuillonApp;

// A whole game with a server of its own and nobody but the script in front of it. What it writes stays when
// it is started again.
class ServedGame : public WholeGame {
public:
    ServedGame(const std::string& package, const std::string& serverProgram);
    ~ServedGame() override;

    bool start();  // false, with lines in the log, when the game cannot start
    bool restart() override;
    void startServer() override { m_server.start(m_httpPort, m_pushPort); }
    void stopServer() override { m_server.stop(); }
    void serve(const std::string& file, const std::string& content) override {
        m_server.serve(file, content);
    }
    void order(const std::string& order) override { m_server.order(order); }

private:
    void end();

    ServerProcess m_server;
    const int m_httpPort;  // kept when the server is started again
    const int m_pushPort;
    std::unique_ptr<QuillonApp> m_app;
};
