/*
 * Runs the login screen and the beginning and end of a session. The server list is fetched from
 * one address after another: a download that fails or can't be used leads to the next address, and
 * when they are used up a message box starts the round again. Logging in and entering a game
 * server are two requests, and the second needs the account and session ids that the local player
 * holds by then. Logout and automatic login both clear the old session through endSession, and
 * they can be called while another procedure is active.
 */
#include "app/LoginProcedure.h"

#include <utility>

#include "PBLoginMessage_1.pb.h"
#include "app/QuillonApp.h"
#include "app/Steps.h"
#include "base/StringHelpers.h"
#include "engine/Log.h"
#include "messages/Session.pb.h"
#include "platform/EventRecords.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Music.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/EngineSystem.h"
#include "systems/EventSystem.h"
#include "systems/HeldBack.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "systems/ProfSystem.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/ServerList.h"
#include "systems/SettingKeys.h"
#include "systems/SkeletonCache.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/GuideSystem.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"
#include "windows/lobby/LobbyWindow/LobbyWindow.h"
#include "windows/start/CreatePlayerWindow.h"

namespace {

// The tag tells the download handlers who asked. A failure under this one moves on to the next
// address; under the other it passes unseen.
constexpr int kServerListTag = 0;
constexpr int kOpeningTag = 1;  // the same list, for news of a closed server

// Texts
constexpr int kConnectionLost = 1;
constexpr int kNoServer = 613;  // packages may lack it

std::string setting(const SettingKey::Setting& key) {
    std::string text;
    VariableSystem::m_pMySelf->GetVariable(key, text);
    return text;
}

// Null if the window doesn't exist or is of another type, so callers have to check.
LobbyWindow* town() {
    return dynamic_cast<LobbyWindow*>(WindowManager::m_pMySelf->GetWindowByName("LobbyWindow"));
}

}  // namespace

void LoginProcedure::Init() {
    {
        ProfChunk chunk("LoginProcedure::Init()");
        SceneManager::m_pMySelf->OnExit();  // the lobby may have left one running
        ferrow::IFerrowManager& downloads = *ferrow::CreateFerrowManager();
        downloads.Init();
        downloads.SetDocumentDir(EngineSystem::GetDocumentDir());
        downloads.SetCallbackHandler(this);
        downloads.SetAppendDownLoadZip(true);
        downloads.SetLocation(true);
        // The download manager has to be set up by now, because this may start a download at once.
        requestServerList();
        EventSystem::m_pMySelf->PushEvent(EventId::kShowLogin);
        steps::loadAhead({});  // the window holds its pictures now
        SkeletonCache::m_pMySelf->GetReady(CreatePlayerWindow::models());
        QuillonApp::get_instance()->addBackListen();
        ProfChunk measured("LoginProcedure::Play login.mp3");
        music::play("ql_resource/media/login.mp3");
    }
    logEnter();
}

void LoginProcedure::Tick() {
    ferrow::CreateFerrowManager()->Tick();
    lookForOpening();
}

void LoginProcedure::Destroy() {
    {
        ProfChunk chunk("LoginProcedure::Destroy()");
        ferrow::CreateFerrowManager()->destroy();
        ServerList::get().setHistoryAccount({});
        EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
        EventSystem::m_pMySelf->PushEvent(EventId::kCloseLogin);
        // Who has a role already does not see the leads.
        if (GetActiveProcedure() == Procedure::Lobby) SkeletonCache::m_pMySelf->RemoveRedundantData();
        steps::stopMusic("LoginProcedure::Stop login.mp3");
    }
    logLeave();
}

// The server list

void LoginProcedure::requestServerList() {
    m_addresses.start(SettingKey::kServerListUrl);
    // Cleared for each round, so that the message at its end speaks of this round only.
    m_listNamesNobody = false;
    tryNextAddress();
}

void LoginProcedure::tryNextAddress() {
    const std::string address = m_addresses.next();
    // An empty address means that the series is used up or that it had none to begin with. Only
    // the first counts as over. With two addresses, two calls record a request and download, and
    // the third goes on to the message; without addresses the first call records a request and
    // shows the message too.
    const bool isOver = address.empty() && m_addresses.hasAddresses();
    if (!isOver) Platform::get().logEventRecord(EventRecord::kServerListRequested);
    if (!address.empty()) {
        engine::log("LoginProcedure::requestServerList begin get serverlist from %s", address.c_str());
        ferrow::IFerrowManager& downloads = *ferrow::CreateFerrowManager();
        downloads.SetCallbackHandler(this);  // the announcements may have asked for theirs meanwhile
        downloads.DownLoadURLFile(kServerListTag, address);
        return;
    }
    // If some list arrived in this round but could not be used, the player is told so rather than
    // that the connection failed. Where that text is missing, the general one steps in.
    std::string reason = m_listNamesNobody ? langText(kNoServer) : "";
    if (reason.empty()) reason = langText(kConnectionLost);
    showMessageBox(reason, MessageBoxType::Confirm, [this] {
        // He may answer when the game has moved on; then no new round starts.
        if (GetRunningProcedure() == Procedure::Login) requestServerList();
    });
}

// While the player stands before a closed server, the list is fetched again from time to time, unseen.
void LoginProcedure::lookForOpening() {
    constexpr int kInterval = 30;  // seconds
    const ServerList::StruServerInfo* server = ServerList::get().getCurrentSelectServerInfo();
    // The count comes last in the condition, so it grows only in frames where a closed server is
    // chosen. At 60 frames a second the 1800th such frame gets past this line.
    if (!server || server->isOpen() || ++m_ticksClosed < kInterval * TimeSystem::GetFPS()) return;
    m_ticksClosed = 0;
    // A series of its own, so that the round in m_addresses keeps its position. Only the first
    // address is tried; the next attempt comes after another interval.
    AddressSeries addresses;
    addresses.start(SettingKey::kServerListUrl);
    const std::string address = addresses.next();
    ferrow::IFerrowManager& downloads = *ferrow::CreateFerrowManager();
    downloads.SetCallbackHandler(this);
    if (!address.empty()) downloads.DownLoadURLFile(kOpeningTag, address);
}

void LoginProcedure::OnURLFileDownLoadSucceededHandler(int tag, const std::string& content) {
    // The event makes the screen look at the chosen server again. A list that can't be used is
    // dropped without a word.
    if (tag == kOpeningTag && ServerList::get().parseServerList(content))
        EventSystem::m_pMySelf->PushEvent(EventId::kServerChosen);
    if (tag != kServerListTag) return;
    if (!ServerList::get().parseServerList(content)) {
        // Remembered for the message, in case the remaining addresses don't help either.
        m_listNamesNobody = true;
        tryNextAddress();
        return;
    }
    Platform::get().logEventRecord(EventRecord::kServerListVerified);
    EventSystem::m_pMySelf->PushEvent(EventId::kServerListReceived);
}

void LoginProcedure::OnURLFileDownLoadFailedHandler(int tag, int code) {
    if (tag != kServerListTag) return;
    LoggerSystem::LogInfo("URL File DownLoad Failed, errorCode=%d", code);
    tryNextAddress();
}

// The login

void LoginProcedure::Login() {
    Platform::get().logEventRecord(EventRecord::kLoginSent);
    Login_android();
}

// Takes what it needs from the stored settings, so endSession can log in again without asking the
// player.
void LoginProcedure::Login_android() {
    Login("1", setting(SettingKey::kLoginData), setting(SettingKey::kChannelId),
          setting(SettingKey::kAdChannelId));
}

void LoginProcedure::Login(const std::string& accountId, const std::string& proof,
                           const std::string& channelId, const std::string& adChannelId) {
    CS11001 request;
    request.set_platformtype(CS11001::vemo_login);
    request.set_platformaccountid(accountId);
    request.set_authid(proof);
    request.set_channelid(utility::to_int(channelId));
    request.set_adchannelid(utility::to_longlong(adChannelId));
    request.set_clienttype("ANDROID");
    request.set_mac(Platform::get().getDeviceMacAddr());
    request.set_uuid(Platform::get().getDeviceUUID());
    send(request);
    engine::log("LoginProcedure::Login channel %s, advertising channel %s, device %s, account %s",
                channelId.c_str(), adChannelId.c_str(), request.uuid().c_str(), accountId.c_str());
}

void LoginProcedure::ConnectToGameServer() {
    Platform::get().logEventRecord(EventRecord::kGameServerChosen);
    const ServerList::StruServerInfo* server = ServerList::get().getCurrentSelectServerInfo();
    CS21001 request;
    request.set_accountid(localPlayer().GetPlayerAccountId());
    request.set_sessionid(localPlayer().GetPlayerSessionId());
    // Without a chosen server the request carries 0.
    request.set_serverid(server ? server->boNo : 0);
    send(request);
}

void LoginProcedure::AutoLogin() {
    // The flag stays up until endAutoLogin or Logout takes it down.
    if (m_isAutoLoginUnderWay) return;  // the second one would throw the first out
    m_isAutoLoginUnderWay = true;
    endSession(SessionState::Lapsed);
}

// At the login screen the session stays lapsed: his next try logs in anew.
void LoginProcedure::endAutoLogin(bool succeeded) {
    // The exchange lowers the flag whatever the outcome and tells whether it was up. A call with
    // no automatic login under way therefore does nothing.
    if (!std::exchange(m_isAutoLoginUnderWay, false) || succeeded) return;
    if (GetActiveProcedure() != Procedure::Login) Platform::get().logout();
}

void LoginProcedure::Logout() {
    LoggerSystem::LogInfo("LoginProcedure: Logout begin %s\n", std::string(70, '-').c_str());
    // Asked before the switch below, which changes the answer; the farewell to the server depends
    // on it as well.
    const bool isInGame = GetActiveProcedure() != Procedure::Login;
    if (isInGame) {
        SetActiveProcedure(Procedure::Login);
        Screen::get().HideAllWindow();
        if (LobbyWindow* lobby = town()) lobby->forgetPlace();
    } else {
        EventSystem::m_pMySelf->PushEvent(EventId::kLoggedOut);
    }
    // Has to happen before endSession ends the network session and before the local player forgets
    // his id.
    if (long long player = localPlayer().GetPlayerId(); isInGame && player > 0) {
        sendQuietly(CS21027());
        engine::log("Logout_outLoginProcedure: send logout msg to server, %lld", player);
    }
    endSession(SessionState::None);
    // Logging out may interrupt an automatic login. If the flag stayed up, the next one would be
    // refused.
    m_isAutoLoginUnderWay = false;
    localPlayer().Logout();
    LoggerSystem::LogInfo("LoginProcedure: Logout end %s\n", std::string(70, '-').c_str());
}

// Clears what belongs to the old session, in the network, the windows and the pending jumps. With
// Lapsed it also logs in again straight away; with another state it leaves it at that.
void LoginProcedure::endSession(SessionState next) {
    // What he is told on his way into the game isn't about this session.
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kConnectGameServer))
        UISystem::m_pMySelf->closeQuestions();
    if (next != SessionState::Lapsed) GuideSystem::m_pMySelf->Stop();
    // Otherwise a request of the old session that is waiting for its resend could still go out
    // from Tick_Static.
    StopResending();
    NetSystem::m_pMySelf->EndSession();
    forgetHeldBack();
    UISystem::m_pMySelf->closeBoxes();
    if (LobbyWindow* lobby = town()) lobby->stopNews();
    LinkToSystem::m_pMySelf->resetAllData();
    endSessionMarks();
    setSessionState(next);
    // The new login comes after all the clearing, which would otherwise hit the fresh request too.
    // The state is set before the event, so that whoever handles it finds the session lapsed.
    if (next == SessionState::Lapsed) {
        EventSystem::m_pMySelf->PushEvent(EventId::kAutoLoginStarted);
        Login_android();
        GuideSystem::m_pMySelf->Stop();
    }
}
