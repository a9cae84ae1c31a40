/*
 * Carries requests from a queue of pooled records through HTTP transfers to the handler of the
 * reply's opcode, and passes pushed messages to the same handlers. Tick drives it all: it starts
 * one waiting request, then takes finished transfers, then pushed frames. A request ends in
 * AnswerRequest or in loseRequest, which may keep its record in m_lost for a later resend;
 * otherwise giveUp tells whoever waits. m_session marks transfers with the session they began in,
 * so that a reply arriving after EndSession is dropped. Init must come before any of this, and
 * records must be released before the pool is destroyed.
 */
#include "systems/NetSystem.h"

#include <chrono>

#include "base/Socket.h"
#include "engine/Config.h"
#include "messages/Chat.pb.h"
#include "messages/Session.pb.h"
#include "systems/AppServices.h"
#include "systems/DebugerSystem.h"
#include "systems/HttpTransfers.h"
#include "systems/LoggerSystem.h"
#include "systems/PacketFactoryManager.h"
#include "systems/Procedures.h"
#include "systems/PushChannel.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"

using vestra_win::MemNode;

namespace {

// Two 4-byte opcodes and the 8-byte number: 4 + 4 + 8 = 16. readHead and SendHTTPPacket must keep
// the same order and sizes.
constexpr unsigned int kRecordHead = 16;  // see RecordHead, before the message
constexpr unsigned int kLogoutNotice = CS21027::PB_PackType;
constexpr int kFramesPerTick = 11;

struct RecordHead {
    unsigned int request = 0, reply = 0;  // opcodes
    long long number = 0;
};

// Leaves the read position at the message.
RecordHead readHead(MemNode& record) {
    RecordHead head;
    record.set_read_pos(0);
    record.pop(reinterpret_cast<char*>(&head.request), sizeof head.request);
    record.pop(reinterpret_cast<char*>(&head.reply), sizeof head.reply);
    record.pop(reinterpret_cast<char*>(&head.number), sizeof head.number);
    return head;
}

// Rewinds after looking, so the record can still be read from its start.
unsigned int requestOpcodeOf(MemNode& record) {
    const unsigned int opcode = readHead(record).request;
    record.set_read_pos(0);
    return opcode;
}

// Needs the manager that Init creates; the result is null for an opcode without a handler.
IPacketFactory* findFactory(unsigned int opcode) {
    return PacketFactoryManager::m_pMySelf->GetPacketFactoryByType(opcode);
}

NetDebuger* findDebuger() {
    return DebugerSystem::m_pMySelf ? DebugerSystem::m_pMySelf->GetNetDebuger() : nullptr;
}

}  // namespace

// Goes through the singleton, so a record may only be released while the NetSystem object is
// registered there.
void NetSystem::Recover::operator()(MemNode* node) const {
    NetSystem::m_pMySelf->RecoverMemNode(node);
}

// Defined here, where the classes held by unique_ptr are complete; the header only declares them.
NetSystem::NetSystem() = default;
NetSystem::~NetSystem() = default;

bool NetSystem::Init() {
    int connectionCache = 1024;
    VariableSystem::m_pMySelf->GetVariable(SettingKey::kMaxConnect, connectionCache);
    m_pool.init_allocator(16);
    m_push = std::make_unique<PushChannel>();
    m_transfers = std::make_unique<HttpTransfers>();
    m_factories = std::make_unique<PacketFactoryManager>();
    // The chain stops at the first failure, so neither the transfers nor the factories are
    // initialised without a network.
    bool good =
        vestra_win::WinNet::init_network() && m_transfers->Init(connectionCache) && m_factories->Init();
    LoggerSystem::LogInfo(good ? "Init NetSystem Success\n" : "Init NetSystem Failed\n");
    return good;
}

void NetSystem::Destroy() {
    if (m_factories) m_factories->Destroy();
    // Transfers own records as well. They and both queues must be gone before the pool is
    // destroyed, since releasing a record hands it back to the pool.
    m_transfers.reset();
    forgetRequests();
    m_push.reset();
    m_waiting.clear();
    m_lost.clear();
    m_pool.destroy_allocator();
    vestra_win::WinNet::destroy_network();
    m_factories.reset();
    m_luaHandler = m_luaExceptionHandler = 0;
    LoggerSystem::LogInfo("Destroy NetSystem Success\n");
}

void NetSystem::Tick() {
    // The wish is used up by this tick even if the other conditions fail, so it doesn't start a
    // login later on.
    if (std::exchange(m_isSessionWanted, false) && m_isBetweenSessions &&
        GetActiveProcedure() != Procedure::Login)
        AppServices::get().AutoLogin();
    if (!m_waiting.empty()) {
        Record record = std::move(m_waiting.front());
        m_waiting.pop_front();
        startTransfer(std::move(record));
    }
    takeReplies();
    takePushes();
}

void NetSystem::SendHTTPPacket(unsigned int requestOpcode, unsigned int replyOpcode,
                               const google::protobuf::Message& message) {
    SendHTTPPacket(requestOpcode, replyOpcode, message, openRequest(replyOpcode));
}

void NetSystem::SendHTTPPacket(unsigned int requestOpcode, unsigned int replyOpcode,
                               const google::protobuf::Message& message, long long number) {
    // ByteSizeLong also caches the sizes that the serialising call below relies on, so the message
    // must not change in between. A message of 100 bytes makes a record of 116.
    unsigned int size = message.ByteSizeLong();
    MemNode* record = QueryMemNode(kRecordHead + size);
    record->push(requestOpcode);
    record->push(replyOpcode);
    record->push(number);
    message.SerializeWithCachedSizesToArray(reinterpret_cast<uint8_t*>(record->get_buff() + kRecordHead));
    // The message was written straight into the buffer, past the node's own bookkeeping, so the
    // end has to be set by hand.
    record->set_write_pos(kRecordHead + size);
    SendHTTPPacket(record);
}

void NetSystem::SendHTTPPacket(MemNode* node) {
    if (!node) return;
    // Owned from here on: the record returns to the pool on whatever path it is dropped.
    Record record(node);
    // The logout notice does not wait its turn: the player's session, by which it travels, is about to end.
    if (requestOpcodeOf(*record) == kLogoutNotice) {
        startTransfer(std::move(record));
    } else {
        m_waiting.push_back(std::move(record));
    }
}

void NetSystem::startTransfer(Record record) {
    auto transfer = std::make_unique<HttpTransfer>();
    const RecordHead head = readHead(*record);
    transfer->requestOpcode = head.request;
    transfer->replyOpcode = head.reply;
    transfer->number = head.number;
    if (m_bHttpRetrying && transfer->requestOpcode == kLogoutNotice) return;  // it would be lost as well

    // Taken before the record moves into the transfer; it counts the head as well as the message.
    int bytes = record->get_write_pos();
    transfer->record = std::move(record);
    // Stamped at the start of the transfer, not when the request was queued. takeReplies compares
    // it later.
    transfer->session = m_session;
    transfer->startTime = TimeSystem::GetCurrentMicroSecond();

    std::string url;
    bool isLogined = VariableSystem::m_pMySelf->GetVariable(SettingKey::kIsLogined);
    VariableSystem::m_pMySelf->GetVariable(
        isLogined ? SettingKey::kGameServerUrl : SettingKey::kLoginServerUrl, url);
    const std::vector<std::string> headers = {
        "IsEncode: 0",
        "opcode: " + std::to_string(transfer->requestOpcode),
        // Before the login it is empty. A header that ends with a colon would be left out.
        GetSessionId().empty() ? "sessionId;" : "sessionId: " + GetSessionId(),
        "roleId: " + std::to_string(m_player ? m_player->GetPlayerRoleId() : 0),
        "sequence: " + std::to_string(head.number),
    };
    const engine::Config& config = engine::Config::get();
    // A transfer that can't even start is treated like one that failed on the way, so its request
    // may still be kept for resending.
    if (!m_transfers->start(transfer, url, headers, config.getInt("ServerConnectTime", 30),
                            config.getInt("ServerTransferTime", 300))) {
        loseRequest(*transfer);
        return;
    }
    if (NetDebuger* debuger = findDebuger()) debuger->SendPacket(bytes);
}

void NetSystem::takeReplies() {
    m_transfers->drive();
    while (std::unique_ptr<HttpTransfer> transfer = m_transfers->takeFinished()) {
        // Tested for each transfer, because a handler run earlier in this loop may have ended the
        // session.
        if (transfer->session != m_session) continue;  // its player has left
        if (transfer->result != CURLE_OK) {
            LoggerSystem::LogError("NET: HTTP Request Failed, ret=%d, error=%s\n", transfer->result,
                                   curl_easy_strerror(transfer->result));
            loseRequest(*transfer);
        } else if (transfer->status != 200) {
            LoggerSystem::LogError("NET: On HTTP Read Event Handler End, get response code=%ld error\n",
                                   transfer->status);
            loseRequest(*transfer);
        } else if (!transfer->hasOpcode) {
            LoggerSystem::LogError("NET: On HTTP Read Event Handler End, can not find opcode\n");
            loseRequest(*transfer);
        } else {
            handleReply(*transfer);
        }
    }
}

void NetSystem::handleReply(HttpTransfer& transfer) {
    // Microseconds become seconds: a reply after 250000 shows as 0.25.
    if (NetDebuger* debuger = findDebuger())
        debuger->SetNetDelayTime(float(TimeSystem::GetCurrentMicroSecond() - transfer.startTime) /
                                 1000000.0f);

    // False means that the handler rejected the bytes; the request then counts as lost although
    // the server answered.
    if (!AnswerRequest(transfer.number, transfer.replyOpcode, transfer.opcode, transfer.body))
        loseRequest(transfer);
}

// Runs the handler of the opcode that came, then checks whether that was the awaited one. If a
// caller waits for 21202 and another opcode arrives, that opcode's handler runs first, and giveUp
// then tells the handler of 21202 that its reply won't come.
bool NetSystem::AnswerRequest(long long number, unsigned int replyOpcode, unsigned int opcode,
                              const std::string& bytes) {
    const int session = m_session;
    // Reset before each answer, since a handler reports an unreadable message only through
    // RejectReply during the call below.
    m_replyRejected = false;
    {
        // The inner block ends this marker before giveUp sets up its own for the same number.
        const AnswerTo answered(number);
        handleMessage(opcode, bytes);
    }
    if (m_replyRejected) return false;
    // Any answer that isn't rejected proves the connection works, even an error or one without a
    // registered handler.
    m_bHttpRetrying = false;
    m_nHttpFailCount = 0;
    // An error may have ended the session. What waited in it is forgotten, and has no business in the new
    // one.
    if (session != m_session || (opcode == replyOpcode && findFactory(opcode))) return true;
    giveUp(number, replyOpcode);
    return true;
}

// Without a registered handler nobody else would end the request, so it is ended here directly as
// failed.
void NetSystem::giveUp(long long number, unsigned int replyOpcode) {
    const AnswerTo answered(number);
    if (IPacketFactory* factory = findFactory(replyOpcode)) {
        LoggerSystem::LogInfo("NET:\tPacket Factory Exception Handler, Packet Type=%u\n", replyOpcode);
        factory->OnExceptionHandler();
    } else {
        LoggerSystem::LogError("NET:\tUnRegister Packet Factory, Packet Type=%u\n", replyOpcode);
        ::endRequest(replyOpcode, false);
    }
}

// Serves replies and pushed frames alike. An unknown opcode is logged and otherwise ignored.
void NetSystem::handleMessage(unsigned int opcode, const std::string& bytes) {
    IPacketFactory* factory = findFactory(opcode);
    if (!factory) {
        LoggerSystem::LogError("NET:\tUnRegister Packet Factory, Packet Type=%u\n", opcode);
        return;
    }
    LoggerSystem::LogInfo("NET:\tPacket Factory Handler, Packet Type=%u\n", opcode);
    factory->OnPacketHandler(bytes.data(), bytes.size());
}

// The reply's handler has the first say. If it deals with the loss, that is the end, except when
// no connection could be made: then the request may still be kept for resending, but neither
// giveUp nor the loss handler's event follows. Otherwise an unneeded request is given up, and the
// loss handler is told in both cases.
void NetSystem::loseRequest(HttpTransfer& transfer) {
    ++m_nHttpFailCount;
    IPacketFactory* factory = findFactory(transfer.replyOpcode);
    bool isDealtWith = factory && factory->OnConnectExceptionHandler();
    if (isDealtWith && transfer.result != CURLE_COULDNT_CONNECT) return;

    bool isNeeded = false;
    if (m_lossHandler) {
        unsigned int size = transfer.record->get_write_pos();
        // The loss handler gets a copy that it must give back, while the original stays owned by
        // the transfer and can move to m_lost.
        MemNode* copy = QueryMemNode(size);
        copy->push(transfer.record->get_buff(), size);
        isNeeded = m_lossHandler->IsNeedResend(copy);
    }
    if (isNeeded) {
        // The transfer has read from the record; whoever looks at it next expects to begin at the
        // head.
        transfer.record->set_read_pos(0);
        m_lost.push_back(std::move(transfer.record));
    }
    if (isDealtWith) return;
    if (!isNeeded) giveUp(transfer.number, transfer.replyOpcode);
    if (m_lossHandler) m_lossHandler->OnNetNonConnectedEventHandler();
}

// The records keep their opcodes and number, so a resent request goes out under its old sequence
// number. They join the end of the queue and leave one per tick.
void NetSystem::ResendLastHttpPacket() {
    if (m_lost.empty()) {
        LoggerSystem::LogFatal("NetSystem::ResendLastPacket  m_pTheLastPacketMemNode=NULL");
        return;
    }
    for (Record& record : m_lost)
        m_waiting.push_back(std::move(record));
    m_lost.clear();
}

void NetSystem::ClearLastHttpPacketMemNode() {
    std::deque<Record> lost;
    // giveUp runs handlers that may add to m_lost or clear it, so the loop walks a list of its
    // own.
    lost.swap(m_lost);
    const int session = m_session;
    for (Record& record : lost) {
        // Once a handler has ended the session, the remaining records are only released, without
        // telling their handlers.
        if (session != m_session) break;
        const RecordHead head = readHead(*record);
        giveUp(head.number, head.reply);
    }
}

MemNode* NetSystem::GetLastHttpPacket() {
    return m_lost.empty() ? nullptr : m_lost.back().get();
}

unsigned int NetSystem::GetLastHttpPacketId() {
    return m_lost.empty() ? 0 : requestOpcodeOf(*m_lost.back());
}

long long NetSystem::GetLastHttpPacketNumber() {
    if (m_lost.empty()) return 0;
    const long long number = readHead(*m_lost.back()).number;
    // Reading the head moved the position to 16; GetLastHttpPacket hands out the same record and
    // needs it at 0.
    m_lost.back()->set_read_pos(0);
    return number;
}

void NetSystem::EndSession() {
    if (!m_waiting.empty() || !m_lost.empty())
        LoggerSystem::LogInfo("NET: the player leaves, requests not sent any more: %zu\n",
                              m_waiting.size() + m_lost.size());
    // Transfers under way are not stopped. The new count makes takeReplies drop their results,
    // which lets a logout notice still travel to its end.
    ++m_session;
    m_isBetweenSessions = true;
    m_waiting.clear();
    m_lost.clear();
    forgetRequests();
    m_nHttpFailCount = 0;
    m_bHttpRetrying = false;
    m_push->forgetServer();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTcpConnect, false);
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);  // no reply will say so
}

// Drives the transfers without Tick, so nothing still queued is started. The steady clock keeps a
// change of the system time from stretching or cutting the wait.
void NetSystem::FinishLogout(float seconds) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<float>(seconds);
    takeReplies();
    while (m_transfers->isUnderWay(kLogoutNotice) && Clock::now() < end) {
        m_transfers->waitForActivity(20);
        takeReplies();
    }
}

void NetSystem::ConnectServerByURL(const std::string& host, int port) {
    // A second call during an attempt is ignored, even if it names another server.
    if (m_push->isConnecting()) return;
    LoggerSystem::LogFatal("NetSystem:\tStart Connect Server, url=%s, port=%d\n", host.c_str(), port);
    m_push->connect(host, "", port);
}

void NetSystem::ConnectServerByIP(const std::string& address, int port) {
    if (m_push->isConnecting()) return;
    LoggerSystem::LogFatal("NetSystem:\tStart Connect Server, ip=%s, port=%d\n", address.c_str(), port);
    m_push->connect("", address, port);
}

void NetSystem::ReConnectTcp() {
    m_push->reconnect();
}

void NetSystem::SendTCPPacket(int opcode, const google::protobuf::Message& message) {
    // Read once before sending, so the choice to drop a message and the choice to reconnect rest
    // on the same state. Chat is handed over before the reconnect begins.
    const bool isClosed = !m_push->isOpen() && !m_push->isConnecting();
    if (opcode == CS23201::PB_PackType)  // the player's words to others
        m_push->sendWithoutFail(opcode, message.SerializeAsString());
    else if (!isClosed)
        m_push->send(opcode, message.SerializeAsString());
    if (isClosed) m_push->reconnect();
}

void NetSystem::takePushes() {
    switch (m_push->tick()) {
        case PushChannel::Event::kOpened: {
            // The server wants to know who this is before it hears anything else.
            CS21023 login;
            login.set_accountid(m_player ? m_player->GetPlayerAccountId() : 0);
            login.set_sessionid(GetSessionId());
            m_push->sendFirst(CS21023::PB_PackType, login.SerializeAsString());
            VariableSystem::m_pMySelf->SetVariable(SettingKey::kTcpConnect, true);
            break;
        }
        case PushChannel::Event::kLost:
            VariableSystem::m_pMySelf->SetVariable(SettingKey::kTcpConnect, false);
            break;
        case PushChannel::Event::kNothing:
            break;
    }
    // A handler may end the session, and with it what else has come. After the end of a connection nothing
    // holds back the rest.
    const int session = m_session;
    unsigned int opcode = 0;
    std::string message;
    // An open channel gives up at most 11 frames a tick: 30 waiting ones take three ticks, with
    // 11, 11 and 8. On a closed channel the limit falls away and the loop runs until takeFrame has
    // no more.
    for (int i = 0; i < kFramesPerTick || !m_push->isOpen(); ++i) {
        // The session is tested before a frame is taken, so nothing is handled after a handler has
        // ended it.
        if (session != m_session || !m_push->takeFrame(opcode, message)) break;
        handleMessage(opcode, message);
    }
}

void NetSystem::RegisterLuaPacketHandler(int opcode) {
    m_factories->RegisterLuaFactory(opcode);
}
