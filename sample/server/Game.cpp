#include "sample/server/Game.h"

#include <google/protobuf/text_format.h>

#include "PBGameMessage_1.pb.h"
#include "PBLoginMessage_1.pb.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "protobuf/Opcodes.h"
#include "protobuf/ParseMessage.h"
#include "sample/server/Player.h"

namespace {

// What the client does with an error reply.
enum ErrorKind { kBackToLogin = 3, kShowTip = 4, kLogInAgain = 5 };

Game::Reply error(unsigned opcode, ErrorKind kind, const std::string& text) {
    SC20000 reply;
    reply.set_errormsg(text);
    reply.set_csopcode(opcode);
    reply.set_errorcode(kind);
    return {SC20000::PB_PackType, reply.SerializeAsString()};
}

}  // namespace

Game::Game(const std::string& folder) : m_folder(folder) {}
Game::~Game() = default;

Game::Reply Game::answer(unsigned opcode, const std::string& session, const std::string& sequence,
                         const std::string& body) {
    std::lock_guard<std::mutex> guard(m_mutex);
    Player* player = findPlayer(opcode, session, body);
    if (!player && m_replaced.count(session))
        return error(opcode, kBackToLogin, "Somebody has logged in with your name on another device.");
    if (!player) return error(opcode, kLogInAgain, "Please log in again.");
    auto known = player->answered.find(sequence);
    if (!session.empty() && known != player->answered.end())
        return {known->second.first, known->second.second};
    Reply reply = makeReply(*player, opcode, body);
    if (!session.empty()) player->answered[sequence] = {reply.opcode, reply.body};
    return reply;
}

Game::Reply Game::refuse(unsigned opcode) {
    constexpr char kReason[] = "The harbour master does not know you.";
    if (opcode != CS11001::PB_PackType) return error(opcode, kShowTip, kReason);
    SC10000 reply;
    reply.set_errormsg(kReason);
    return {SC10000::PB_PackType, reply.SerializeAsString()};
}

void Game::replaceSessions() {
    std::lock_guard<std::mutex> guard(m_mutex);
    for (auto& [name, player] : m_players) {
        m_replaced.insert(player->sessionId);
        player->sessionId = "session-" + std::to_string(++m_logins);
    }
}

Player* Game::findPlayer(unsigned opcode, const std::string& session, const std::string& body) {
    if (opcode != CS11001::PB_PackType) {
        for (auto& [name, player] : m_players) {
            if (player->sessionId == session) return player.get();
        }
        return nullptr;
    }
    CS11001 login;
    if (!parseMessage(body.data(), body.size(), login)) return nullptr;
    // The platform names every account of this machine alike; its login data tell them apart.
    std::unique_ptr<Player>& player = m_players[login.platformaccountid() + "/" + login.authid()];
    if (!player) {
        player = std::make_unique<Player>();
        player->accountId = m_players.size();
    }
    if (!player->sessionId.empty()) m_replaced.insert(player->sessionId);
    player->sessionId = "session-" + std::to_string(++m_logins);
    player->answered.clear();
    return player.get();
}

Game::Reply Game::makeReply(Player& player, unsigned opcode, const std::string& body) {
    const OpcodeInfo* requestInfo = findOpcode(opcode);
    const OpcodeInfo* replyInfo = requestInfo ? findOpcode(requestInfo->reply) : nullptr;
    if (!replyInfo) return error(opcode, kShowTip, "No reply to " + opcodeName(opcode) + ".");

    std::string file = m_folder + "replies/" + std::to_string(replyInfo->opcode) + ".txt";
    auto text = engine::Files::get().read(file);
    const Handler* handler = findHandler(opcode);
    if (!text && !handler) return error(opcode, kShowTip, "No reply to " + opcodeName(opcode) + " yet.");

    std::unique_ptr<google::protobuf::Message> request(requestInfo->prototype->New());
    std::unique_ptr<google::protobuf::Message> reply(replyInfo->prototype->New());
    if (!parseMessage(body.data(), body.size(), *request))
        return error(opcode, kShowTip, opcodeName(opcode) + " cannot be read.");
    if (text && !google::protobuf::TextFormat::ParseFromString(*text, reply.get())) {
        engine::log("%s is damaged", file.c_str());
        return error(opcode, kShowTip, file + " is damaged.");
    }
    player.refusal.clear();
    if (handler) (*handler)(player, *request, *reply);
    if (!player.refusal.empty()) return error(opcode, kShowTip, player.refusal);
    return {replyInfo->opcode, reply->SerializeAsString()};
}

std::string Game::encode(unsigned opcode, const std::string& text) {
    const OpcodeInfo* info = findOpcode(opcode);
    if (!info) return "";
    std::unique_ptr<google::protobuf::Message> message(info->prototype->New());
    google::protobuf::TextFormat::ParseFromString(text, message.get());
    return message->SerializeAsString();
}

std::string Game::describe(unsigned opcode, const std::string& body) {
    const OpcodeInfo* info = findOpcode(opcode);
    if (!info) return "";
    std::unique_ptr<google::protobuf::Message> message(info->prototype->New());
    return parseMessage(body.data(), body.size(), *message) ? message->ShortDebugString() : "(damaged)";
}
