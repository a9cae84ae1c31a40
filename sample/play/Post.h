#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Node.h"

namespace google::protobuf {
class Message;
}

// Who answers the requests of a script that enters the game.
class PlayServer {
public:
    struct Reply {
        unsigned opcode = 0;
        std::string bytes;
    };
    virtual ~PlayServer() = default;
    // The one that brings the player's data. Servers have the numbers of the stand-in's list.
    virtual Reply enter(const std::string& account, int server) = 0;
    virtual Reply answer(const google::protobuf::Message& request) = 0;
};

// Takes a script's requests to its server, and brings the replies when their time has come.
class Post {
public:
    explicit Post(PlayServer* server);

    void take(const google::protobuf::Message& request, unsigned replyOpcode);
    // At once. A reply to no request in particular ends the oldest that waits for it.
    static void deliver(const PlayServer::Reply& reply, unsigned expected, long long request = 0);

    // Each reply takes up to so many seconds.
    void slowDown(float slowest) { m_slowest = slowest; }
    // The next request of this kind alone: it is answered after so many seconds, or fails with the code of an
    // error.
    void delay(unsigned opcode, float seconds) { m_late[opcode] = seconds; }
    void refuse(unsigned opcode, int errorCode) { m_refusals[opcode] = errorCode; }
    void refuseNext(int errorCode) { m_refusesNext = errorCode; }  // whatever it is; 0 nothing
    bool isLateOnPurpose() const;                                  // one that was delayed hasn't come yet

private:
    struct Due {
        PlayServer::Reply reply;
        unsigned expected;
        long long request;
        bool isLate;    // on purpose
        float seconds;  // until it comes
    };
    PlayServer::Reply answer(const google::protobuf::Message& request);
    float delayOf(unsigned opcode);

    PlayServer* m_server;
    engine::Ref<engine::Node> m_clock;
    std::vector<Due> m_due;
    float m_slowest = 0;
    int m_delays = 0;
    std::map<unsigned, float> m_late;    // seconds, by request
    std::map<unsigned, int> m_refusals;  // codes
    int m_refusesNext = 0;
};
