#include "app/IProcedure.h"

#include "engine/Config.h"
#include "messages/CloneBattle.pb.h"
#include "messages/Session.pb.h"
#include "messages/TeamBoss.pb.h"
#include "messages/WorldBoss.pb.h"
#include "platform/Platform.h"
#include "protobuf/ParseMessage.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "systems/NetSystem.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"

using vestra_win::MemNode;

namespace {

constexpr int kConnectionLost = 1;  // the text

bool g_retry = false;  // lost requests wait to be sent again
int g_tick = 0;        // for how many frames

// Battles report these while the player fights on: nothing is put before his eyes.
bool isReportedQuietly(unsigned int opcode) {
    return opcode == CS22207::PB_PackType || opcode == CS23603::PB_PackType || opcode == CS24203::PB_PackType;
}

void retry() {
    const unsigned int opcode = NetSystem::m_pMySelf->GetLastHttpPacketId();
    if (opcode == 0) return;  // the player has logged out behind the question
    // From now on he waits for it, also if the game has sent it by itself.
    if (!isReportedQuietly(opcode))
        awaitReply(NetSystem::m_pMySelf->GetLastHttpPacketNumber(), EventId::kRequestWillBeResent);
    g_retry = true;
}

void giveUp() {
    IProcedure::StopResending();
    NetSystem& net = *NetSystem::m_pMySelf;
    net.m_bHttpRetrying = false;
    net.m_nHttpFailCount = 0;
    net.ClearLastHttpPacketMemNode();
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
    Platform::get().logout();  // leads to the login
}

}  // namespace

void IProcedure::OnNetNonConnectedEventHandler() {
    NetSystem& net = *NetSystem::m_pMySelf;
    if (net.GetLastHttpPacketId() == 0) return;
    if (net.m_nHttpFailCount <= engine::Config::get().getInt("NetAutoReconnectTimes", 5)) {
        net.m_bHttpRetrying = true;
        retry();
        return;
    }
    g_retry = false;  // until he has decided
    showMessageBox(
        langText(kConnectionLost), MessageBoxType::RetryGiveUp,
        [] {
            NetSystem::m_pMySelf->m_nHttpFailCount = 0;
            retry();
        },
        giveUp);
}

void IProcedure::StopResending() {
    g_retry = false;
}

void IProcedure::Tick_Static() {
    if (!g_retry) {
        g_tick = 0;
        return;
    }
    int seconds = engine::Config::get().getInt("NetAutoReconnectInterval", 1);
    if (++g_tick <= seconds * TimeSystem::GetFPS()) return;
    g_retry = false;
    NetSystem::m_pMySelf->ResendLastHttpPacket();
}

bool IProcedure::IsNeedResend(MemNode* request) {
    unsigned int opcode = 0, replyOpcode = 0;
    long long sequence = 0;
    request->pop(reinterpret_cast<char*>(&opcode), sizeof opcode);
    request->pop(reinterpret_cast<char*>(&replyOpcode), sizeof replyOpcode);
    request->pop(reinterpret_cast<char*>(&sequence), sizeof sequence);
    bool isNeeded = true;
    if (opcode == CS21003::PB_PackType) {
        // The next heartbeat comes anyhow, but for those that ask for something.
        CS21003 heartbeat;
        unsigned int start = request->get_read_pos();
        isNeeded = parseMessage(request->get_buff() + start, request->get_write_pos() - start, heartbeat) &&
                   heartbeat.reqtype() != 0;
    } else if (opcode == CS21011::PB_PackType || opcode == CS21013::PB_PackType ||
               opcode == CS21027::PB_PackType) {
        isNeeded = false;  // progress of tutorial and story is told anew each time; the logout is over
    }
    NetSystem::m_pMySelf->RecoverMemNode(request);
    return isNeeded;
}

void IProcedure::logEnter() const {
    LoggerSystem::LogInfo("%s: Enter\n", m_name);
}

void IProcedure::logLeave() const {
    LoggerSystem::LogInfo("%s: Leave\n", m_name);
}
