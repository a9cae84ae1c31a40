#pragma once

#include <map>
#include <memory>
#include <string>

#include "sample/play/PlayScript.h"

class Game;

// The stand-in server, asked without a network.
class OwnServer : public PlayServer {
public:
    explicit OwnServer(const std::string& folder);  // of its replies; ends with "/"
    ~OwnServer() override;

    Reply enter(const std::string& account, int server) override;
    Reply answer(const google::protobuf::Message& request) override;

private:
    std::unique_ptr<Game> m_game;
    std::string m_session;
    int m_sequence = 0;
};
