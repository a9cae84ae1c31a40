/*
 * Finds the player behind a request or a push and works out what goes back. A request leads from
 * its session to a player, then to a stored answer or on to makeReply, which copies the player's
 * panel, lets the handler change the copy and turns it into bytes. A push either ties a connection
 * to a player or passes on what he says. Players, ended sessions and connections are shared
 * between threads, so the public methods that touch them take the mutex, and the private ones
 * count on it being held.
 */
#include "sample/server/Game.h"

#include <google/protobuf/text_format.h>
#include <sys/random.h>

#include "PBLoginMessage_1.pb.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "messages/Chat.pb.h"
#include "messages/Corps.pb.h"
#include "messages/Errors.pb.h"
#include "messages/MarketActivities.pb.h"
#include "messages/Session.pb.h"
#include "protobuf/Opcodes.h"
#include "protobuf/ParseMessage.h"
#include "sample/server/Calendar.h"
#include "sample/server/Player.h"

namespace {

// What the game's own chat can say. Anything else comes from somebody who pretends to be the server.
bool canBeSaid(const PB_ChatMessage& message) {
    switch (message.type()) {
        case chat_channel_world:
        case chat_channel_army_group:
        case chat_channel_clone_team:
            return message.msgtype() == msg_Type_normal;
        case chat_channel_personal:
            return message.msgtype() == msg_Type_personal;
        default:
            return false;
    }
}

// No other server, nor this one before it was started again, has called a session so, and nobody can guess
// it. Without chance there is no session.
std::string newSession() {
    unsigned char chance[16];
    // A failure is -1 and a short read less than 16; both differ from the size and end the
    // program.
    if (getrandom(chance, sizeof chance, 0) != sizeof chance) std::abort();
    std::string name;
    for (unsigned char byte : chance) {
        name += "0123456789abcdef"[byte / 16];
        name += "0123456789abcdef"[byte % 16];
    }
    return name;
}

// Those on his server, his corps there, or who is named. Everybody's friends against a reflection are made
// up: a team's words stay with the speaker.
bool concerns(Player& listener, Player& speaker, const PB_ChatMessage& message) {
    const auto corpsOf = [](Player& player) {
        return player.panel<SC22802>(1).armygroupboard().armygroup().id();
    };
    // First, because what is said in a clone team ends in `default` below and would reach nobody,
    // not even him.
    if (&listener == &speaker) return true;
    if (listener.server != speaker.server) return false;
    switch (message.type()) {
        case chat_channel_world:
            return true;
        case chat_channel_army_group:
            // Zero means no corps. Without the first test, all who have none would hear each
            // other.
            return corpsOf(speaker) != 0 && corpsOf(listener) == corpsOf(speaker);
        case chat_channel_personal:
            return listener.record.playerid() == message.chatreceiverinfo().roleid();
        default:
            return false;
    }
}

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

Game::Game(const std::string& folder, long long playersBefore)
    : m_folder(folder), m_playersBefore(playersBefore) {
    engine::Files::get().alsoReadFrom(folder);
}
// Here and not in the header, where Player is only declared: the map's unique_ptr needs the whole
// type to delete one.
Game::~Game() = default;

Game::Reply Game::answer(unsigned opcode, const std::string& session, const std::string& sequence,
                         const std::string& body) {
    std::lock_guard<std::mutex> guard(m_mutex);
    Player* player = findPlayer(opcode, session, body);
    // A session that was replaced finds no player any more, so it is looked up only then. The
    // client learns why it was cut off instead of just being told to log in again.
    if (!player && m_replaced.count(session))
        return error(opcode, kBackToLogin, "Somebody has logged in with your name on another device.");
    if (!player) return error(opcode, kLogInAgain, "Please log in again.");
    // If the reply to number 5 got lost, the client sends 5 again and gets the stored bytes,
    // without paying twice. Only a login gets here with an empty session, and it is worked out
    // anew each time.
    auto known = player->answered.find(sequence);
    if (!session.empty() && known != player->answered.end())
        return {known->second.first, known->second.second};
    Reply reply = makeReply(*player, opcode, body);
    if (!session.empty()) player->answered[sequence] = {reply.opcode, reply.body};
    return reply;
}

Game::Spoken Game::hear(int connection, unsigned opcode, const std::string& body) {
    std::lock_guard<std::mutex> guard(m_mutex);
    if (opcode == CS21023::PB_PackType) {
        CS21023 login;
        if (parseMessage(body.data(), body.size(), login))
            m_speakers[connection] = findPlayer(opcode, login.sessionid(), "");
        return {};
    }
    CS23201 spoken;
    if (opcode != CS23201::PB_PackType || !parseMessage(body.data(), body.size(), spoken)) return {};
    PB_ChatMessage& message = *spoken.mutable_chatmessage();
    auto known = m_speakers.find(connection);
    if (!canBeSaid(message) || known == m_speakers.end() || !known->second) return {};
    const PB_Player& speaker = known->second->record;
    PB_ChatSenderInfo& sender = *message.mutable_chatsenderinfo();
    sender.set_roletype(speaker.roletype());
    sender.set_roleid(speaker.playerid());
    sender.set_rolename(speaker.name());
    sender.set_rolelevel(int(known->second->amountOf(PB_RoleProperty::level)));
    sender.set_awakelevel(speaker.awakebriefinfo().awakelevel());
    sender.set_viplevel(int(known->second->amountOf(PB_RoleProperty::vip_level)));
    Spoken result;
    message.set_sendtime(engine::Clock::seconds() * 1000LL);
    for (auto& [other, player] : m_speakers)
        if (player && concerns(*player, *known->second, message)) result.listeners.insert(other);
    result.body = spoken.SerializeAsString();
    return result;
}

Game::Reply Game::refuse(unsigned opcode, int code) {
    constexpr char kReason[] = "The harbour master does not know you.";
    // A login has a reply type of its own for errors; all else gets the common one. Code 0 picks
    // the default of each: 2 for a login, 4 otherwise.
    if (opcode != CS11001::PB_PackType) return error(opcode, code ? ErrorKind(code) : kShowTip, kReason);
    constexpr int kAnotherAccount = 2;  // he leaves this one, and may choose
    SC10000 reply;
    reply.set_errorcode(code ? code : kAnotherAccount);
    reply.set_errormsg(kReason);
    return {SC10000::PB_PackType, reply.SerializeAsString()};
}

void Game::replaceSessions() {
    std::lock_guard<std::mutex> guard(m_mutex);
    for (auto& [name, player] : m_players) {
        if (player->sessionId.empty()) continue;
        // The old name is kept before it is overwritten. Nobody is told the new one here, so the
        // client's next request ends in kBackToLogin, while the player keeps all he has.
        m_replaced.insert(player->sessionId);
        player->sessionId = newSession();
    }
}

Player* Game::findPlayer(unsigned opcode, const std::string& session, const std::string& body) {
    if (opcode != CS11001::PB_PackType) {
        for (auto& [account, player] : m_players) {
            // Players who aren't logged in have an empty session too; without the first test an
            // empty one would find the first of them.
            if (session.empty() || player->sessionId != session) continue;
            CS21001 entry;
            const bool isEntry =
                opcode == CS21001::PB_PackType && parseMessage(body.data(), body.size(), entry);
            return isEntry ? &chooseServer(account.first, *player, entry.serverid()) : player.get();
        }
        return nullptr;
    }
    CS11001 login;
    if (!parseMessage(body.data(), body.size(), login)) return nullptr;
    // The platform names every account of this machine alike; its login data tell them apart.
    const std::string account = login.platformaccountid() + "/" + login.authid();
    Player& player = playerOf(account, Player::kGrown);
    // One session per account, over all servers: the one on another server ends as well as the one
    // here.
    for (Player* other : player.elsewhere)
        if (!other->sessionId.empty()) m_replaced.insert(std::exchange(other->sessionId, ""));
    if (!player.sessionId.empty()) m_replaced.insert(player.sessionId);
    player.sessionId = newSession();
    // Answers are kept by sequence number alone; a new session that starts counting again would
    // get the old ones.
    player.answered.clear();
    return &player;
}

Player& Game::playerOf(const std::string& account, int server) {
    std::unique_ptr<Player>& player = m_players[{account, server}];
    if (player) return *player;
    player = std::make_unique<Player>(m_folder);
    // The new slot is counted already: the first player is 1 and, with 1000 before him, has role
    // 1001.
    player->accountId = m_players.size();
    player->roleId = m_playersBefore + player->accountId;
    player->server = server;
    // Both sides are told, so that each player knows his others. The map owns them and no slot is
    // removed here, so the bare pointers stay good.
    for (auto& [key, other] : m_players) {
        if (key.first != account || other == player) continue;
        other->elsewhere.push_back(player.get());
        player->elsewhere.push_back(other.get());
    }
    return *player;
}

// The session goes along. Who names no server, or one that isn't there, stays where he is.
Player& Game::chooseServer(const std::string& account, Player& player, int server) {
    if (server == player.server || (server != Player::kGrown && server != Player::kBeginners)) return player;
    Player& chosen = playerOf(account, server);
    chosen.sessionId = std::exchange(player.sessionId, "");
    // Left from an earlier stay, they could answer a number that comes again now.
    chosen.answered.clear();
    return chosen;
}

Game::Reply Game::makeReply(Player& player, unsigned opcode, const std::string& body) {
    const OpcodeInfo* requestInfo = findOpcode(opcode);
    if (!requestInfo || requestInfo->reply == 0)
        return error(opcode, kShowTip, "No reply to " + opcodeName(opcode) + ".");
    std::unique_ptr<google::protobuf::Message> request(requestInfo->prototype->New());
    if (!parseMessage(body.data(), body.size(), *request))
        return error(opcode, kShowTip, opcodeName(opcode) + " cannot be read.");

    bringWhatIsDue(player);
    std::pair<unsigned, int> answer = {requestInfo->reply, 0};
    // For this request the activity decides both the opcode of the reply and the number of its
    // panel.
    if (opcode == CS23803::PB_PackType) answer = findActivity(player, static_cast<CS23803&>(*request));
    const OpcodeInfo* replyInfo = findOpcode(answer.first);
    const Handler* handler = findHandler(opcode);
    const google::protobuf::Message* panel = player.findPanel(answer.first, answer.second);
    if (!replyInfo || (!panel && !handler)) {
        engine::log("The server has no answer to %s yet", opcodeName(opcode).c_str());
        return error(opcode, kShowTip, "No reply to " + opcodeName(opcode) + " yet.");
    }
    std::unique_ptr<google::protobuf::Message> reply(replyInfo->prototype->New());
    // A copy: what a handler writes into it goes out once and is forgotten. What shall last has to
    // be written to the player.
    if (panel) reply->CopyFrom(*panel);
    // A refusal left from the request before would spoil this one.
    player.refusal.clear();
    if (handler) (*handler)(player, *request, *reply);
    // A refusal drops the reply but takes nothing back, so a handler has to refuse before it
    // changes anything that matters.
    if (!player.refusal.empty()) return error(opcode, kShowTip, player.refusal);
    countDown(*reply);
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
    // Unknown opcodes give an empty text, unreadable bytes a visible one.
    return parseMessage(body.data(), body.size(), *message) ? message->ShortDebugString() : "(damaged)";
}
