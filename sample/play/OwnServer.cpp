/*
 * Answers requests by calling the game server's code directly in this process. enter() logs in,
 * keeps the session it is given and asks for the player; answer() sends that session and a rising
 * sequence number along with each request.
 */
#include "sample/play/OwnServer.h"

#include "PBLoginMessage_1.pb.h"
#include "messages/Session.pb.h"
#include "protobuf/Opcodes.h"
#include "protobuf/ParseMessage.h"
#include "sample/server/Game.h"

OwnServer::OwnServer(const std::string& folder) : m_game(std::make_unique<Game>(folder)) {}

// Defined here because unique_ptr needs the complete Game to delete it, and the header only
// declares it.
OwnServer::~OwnServer() = default;

PlayServer::Reply OwnServer::answer(const google::protobuf::Message& request) {
    Game::Reply reply = m_game->answer(opcodeOf(request), m_session, std::to_string(++m_sequence),
                                       request.SerializeAsString());
    return {reply.opcode, reply.body};
}

// A new account creates its role first.
PlayServer::Reply OwnServer::enter(const std::string& account, int server) {
    m_session.clear();
    CS11001 login;
    login.set_platformaccountid(account);
    SC11002 loggedIn;
    Reply reply = answer(login);
    if (!parseMessage(reply.bytes.data(), reply.bytes.size(), loggedIn)) return {};
    m_session = loggedIn.sessionid();
    CS21001 entry;
    entry.set_serverid(server);
    SC21002 entered;
    reply = answer(entry);
    if (!parseMessage(reply.bytes.data(), reply.bytes.size(), entered)) return {};
    if (entered.has_player()) return reply;
    CS21009 role;
    role.set_roletype(type1);
    role.set_newname(account);
    answer(role);
    // The first entry came back without a player, so it is asked again.
    return answer(entry);
}
