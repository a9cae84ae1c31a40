#pragma once

#include <deque>
#include <memory>
#include <string>

#include "base/MemNode.h"
#include "base/Singleton.h"

namespace google::protobuf {
class Message;
}
class HttpTransfers;
class PacketFactoryManager;
class PushChannel;
struct HttpTransfer;

// What requests say about the player. The local player's state implements it.
class INetPlayer {
public:
    virtual ~INetPlayer() = default;
    virtual std::string GetPlayerSessionId() = 0;  // empty before the login
    virtual long long GetPlayerRoleId() = 0;       // 0 before a role is known
    virtual long long GetPlayerAccountId() = 0;
};

// Decides what becomes of requests that did not get through. The application implements it and asks the
// current procedure.
class INetLossHandler {
public:
    virtual ~INetLossHandler() = default;

    // Whether the request is worth sending again. `request` is a copy, to be given back with RecoverMemNode.
    virtual bool IsNeedResend(vestra_win::MemNode* request) = 0;

    // Something got lost. GetLastHttpPacket tells what is worth sending again, if anything is.
    virtual void OnNetNonConnectedEventHandler() = 0;
};

// The way to the servers. Requests leave as HTTP posts, at most one a frame, and every reply goes to the
// handler of its opcode; beside that a TCP connection, the push channel, carries short messages both ways
// while the player is in the game. Nothing here waits or runs on another thread, except that a helper thread
// opens the push channel.
class NetSystem : public vestra_win::Singleton<NetSystem> {
public:
    NetSystem();
    ~NetSystem();

    bool Init();  // also creates the PacketFactoryManager
    void Tick();
    void Destroy();

    // The floors above introduce themselves; null takes it back. Without a player, requests carry no session;
    // without a loss handler, lost requests are only logged.
    void SetPlayer(INetPlayer* player) { m_player = player; }
    std::string GetSessionId() const { return m_player ? m_player->GetPlayerSessionId() : ""; }
    void SetLossHandler(INetLossHandler* handler) { m_lossHandler = handler; }

    // Queues a request; `replyOpcode` is what the caller waits for. Never fails and never waits: what goes
    // wrong later reaches the reply's handler or the loss handler. systems/Requests.h, which callers use, has
    // the request's number already.
    void SendHTTPPacket(unsigned int requestOpcode, unsigned int replyOpcode,
                        const google::protobuf::Message& message);
    void SendHTTPPacket(unsigned int requestOpcode, unsigned int replyOpcode,
                        const google::protobuf::Message& message, long long number);
    // Queues a complete record: both opcodes, the 64-bit sequence number, the message. Takes it over.
    void SendHTTPPacket(vestra_win::MemNode* record);

    // For the procedures: the requests that were lost and are worth sending again. Resending queues all of
    // them, in the order in which they were lost; clearing gives them up, and whoever waits for them hears of
    // it.
    void ResendLastHttpPacket();
    void ClearLastHttpPacketMemNode();
    unsigned int GetLastHttpPacketId();   // the opcode of the latest, 0 when there is none
    long long GetLastHttpPacketNumber();  // and its number, see systems/Requests.h
    int m_nHttpFailCount = 0;             // failures since a reply was last handled
    bool m_bHttpRetrying = false;         // set by who will resend, cleared when a reply is handled

    // Hands the answer to a request to its handler, and tells who waits how it has ended. `opcode` is that of
    // the answer: an error, for example, when it isn't the expected one. False when it can't be read, which
    // counts as lost.
    bool AnswerRequest(long long number, unsigned int replyOpcode, unsigned int opcode,
                       const std::string& bytes);
    // For a reply's handler that cannot read the message.
    void RejectReply() { m_replyRejected = true; }

    // The player leaves. The logout notice, if there is one, is sent before this; afterwards nothing that was
    // meant for him is sent, resent or handled any more, and the push channel is closed.
    void EndSession();
    // He has entered again. Until then only the requests of the login and the logout leave: see Requests.cpp.
    void BeginSession() { m_isBetweenSessions = false; }
    bool IsBetweenSessions() const { return m_isBetweenSessions; }
    // He wants to go on. If no login is under way, since one has failed and the phone's side has not led him
    // to the login screen, the next tick begins one.
    void AskForSession() { m_isSessionWanted = true; }
    // Before the program ends: waits until the logout notice has been answered, at most `seconds`.
    void FinishLogout(float seconds = 2);

    // The push channel. Connecting while an attempt is under way changes nothing; an open channel is closed
    // first. A failed attempt is repeated up to five times.
    void ConnectServerByURL(const std::string& host, int port);
    void ConnectServerByIP(const std::string& address, int port);
    void ReConnectTcp();  // to the server of the last call
    // Without a connection a new one is tried. What the player says to others then waits for it, until his
    // session ends; every other message is dropped.
    void SendTCPPacket(int opcode, const google::protobuf::Message& message);

    // Buffers for requests, taken from a pool: see vestra_win::Allocator.
    vestra_win::MemNode* QueryMemNode(unsigned int size) { return m_pool.query_node(size); }
    void RecoverMemNode(vestra_win::MemNode* node) { m_pool.recover_node(node); }

    // Owns a request's buffer and gives it back to the pool.
    struct Recover {
        void operator()(vestra_win::MemNode* node) const;
    };
    using Record = std::unique_ptr<vestra_win::MemNode, Recover>;

    // Agreed with callers elsewhere

    // The latest lost request, null when there is none; set its read position back to 0 after use.
    vestra_win::MemNode* GetLastHttpPacket();
    // Places kept for scripts.
    void RegisterLuaPacketHandler(int opcode);
    void RegisterLuaPacketScriptHandler(int handler) { m_luaHandler = handler; }
    void RegisterLuaPacketExceptionScriptHandler(int handler) { m_luaExceptionHandler = handler; }
    int GetLuaPacketScriptHandler() const { return m_luaHandler; }
    int GetLuaPacketExceptionScriptHandler() const { return m_luaExceptionHandler; }

private:
    void startTransfer(Record record);
    void takeReplies();
    void takePushes();
    void handleReply(HttpTransfer& transfer);
    void handleMessage(unsigned int opcode, const std::string& bytes);
    void loseRequest(HttpTransfer& transfer);
    // Whoever waits for a reply that will not come has to know.
    void giveUp(long long number, unsigned int replyOpcode);

    vestra_win::Allocator<512u, 4u> m_pool;  // outlives every record below
    std::unique_ptr<HttpTransfers> m_transfers;
    std::unique_ptr<PushChannel> m_push;
    std::unique_ptr<PacketFactoryManager> m_factories;
    INetPlayer* m_player = nullptr;
    INetLossHandler* m_lossHandler = nullptr;

    std::deque<Record> m_waiting;
    std::deque<Record> m_lost;
    int m_session = 0;  // counts the players who have left: replies to their requests are not handled
    bool m_isBetweenSessions = false;
    bool m_isSessionWanted = false;
    bool m_replyRejected = false;
    int m_luaHandler = 0;
    int m_luaExceptionHandler = 0;
};
