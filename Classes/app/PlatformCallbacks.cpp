// What the application says to the phone's side, and what it does with the answers.
#include <fmt/format.h>

#include "app/LoadingProcedure.h"
#include "app/LoginProcedure.h"
#include "app/LogoProcedure.h"
#include "app/QuillonApp.h"
#include "app/VideoProcedure.h"
#include "base/StringHelpers.h"
#include "engine/Log.h"
#include "platform/EventRecords.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/ServerList.h"
#include "systems/SettingKeys.h"
#include "systems/events/StartEvents.h"
#include "tables/ScreenTables.h"

namespace {

constexpr int kGameName = 492;  // the text; also what a player without a name is called

}  // namespace

// Only raises a flag, which QuillonApp::tick reads at the end of a frame. If both are raised, the
// box comes first and the exit without one follows in the next tick.
void QuillonApp::onGameQuit(bool needPopBox) {
    engine::log("QuillonApp::onGameQuit %s needPopBox", needPopBox ? "need" : "not");
    (needPopBox ? m_bQuitWithBox : m_bQuitWithoutBox) = true;
}

void QuillonApp::onGetSdkHostSuccess(std::string host, std::string port, std::string updateUrl,
                                     std::string serverListUrl) {
    // Both the login and the announcement address are built on this one, while the update and list
    // addresses are stored as they came.
    const std::string server = serverAddress(host, port);
    const std::string login = server + "/ql_login_server/r";
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    settings.SetVariable(SettingKey::kLoginServerUrl, login);
    settings.SetVariable(SettingKey::kAnnounceServerUrl, server + "/ql_login_server/announce/announce.xml");
    settings.SetVariable(SettingKey::kUpdateServerUrl, updateUrl);
    settings.SetVariable(SettingKey::kServerListUrl, serverListUrl);
    engine::log(
        "QuillonApp::onGetSdkHostSuccess:\tLoginServer_url:%s\tAnnounceServer_url:%s"
        "\tUpdateServer_url:%s\tserverlist_url:%s",
        login.c_str(), (server + "/ql_login_server/announce/announce.xml").c_str(), updateUrl.c_str(),
        serverListUrl.c_str());
    // Comes after the settings are stored, because from this flag on the logo procedure may hand
    // over to the next one. The hosts can arrive more than once, as the logo procedure asks again
    // after a long wait; a later answer overwrites the earlier settings.
    m_pLogoProcedure->getHostSuccess();
    Platform::get().logEventRecord(EventRecord::kHostsReceived);
}

void QuillonApp::onLoginResultHandler(int, int, std::string channelId, std::string sData,
                                      std::string adChannelId, std::string, std::string) {
    Platform::get().logEventRecord(EventRecord::kPlatformLoginReceived);
    engine::log("android QuillonApp::onLoginResultHandler");
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    settings.SetVariable(SettingKey::kChannelId, channelId);
    settings.SetVariable(SettingKey::kLoginData, sData);
    settings.SetVariable(SettingKey::kAdChannelId, adChannelId);
    localPlayer().setChannelId(channelId);
    // Raised last, when channel and login data are stored, since the login that tick starts from
    // it goes by what the phone's side has reported. During start-up the flag stays raised until
    // the login can be carried out.
    m_bLoginRequest = true;
}

void QuillonApp::onLogoutResultHandler(int, int, std::string, std::string, std::string, std::string,
                                       std::string) {
    engine::log("QuillonApp::onLogoutResultHandler");
    Platform::get().showSDkSuspendWindow(false);
    m_bLogoutRequest = true;
}

void QuillonApp::playVideoEnd() {
    m_pVideoProcedure->videoPlayEnd();
}

// The way into the game

void QuillonApp::onLoginServerSuccess(const std::string& accountName, const std::string& platformAccountId,
                                      const std::string& accessToken) {
    Platform::get().loginServerSuccess(accountName, platformAccountId, accessToken);
    EventSystem::m_pMySelf->PushEvent(EventId::kLoginSucceeded);
}

// The password is handed over as the proof, and both channel ids keep their default of "-1".
void QuillonApp::Login(const std::string& account, const std::string& password) {
    m_pLoginProcedure->Login(account, password);
}

void QuillonApp::ConnectToGameServer() {
    m_pLoginProcedure->ConnectToGameServer();
}

void QuillonApp::AutoLogin() {
    m_pLoginProcedure->AutoLogin();
}

void QuillonApp::onEntryAnswered(bool accepted) {
    m_pLoginProcedure->endAutoLogin(accepted);
}

void QuillonApp::onEnterGameSuccess() {
    const LocalPlayerDataManager& player = localPlayer();
    const ServerList::StruServerInfo* chosen = ServerList::get().getCurrentSelectServerInfo();
    // Without a chosen server a default-made entry takes its place, so the report to the phone's
    // side goes out in either case.
    const ServerList::StruServerInfo server = chosen ? *chosen : ServerList::StruServerInfo();
    const std::string& name = player.GetPlayerName();
    // The gold is a 64-bit number but the phone's side gets an int, so it is capped before the
    // cast: 3,000,000,000 is reported as 2,147,483,647.
    Platform::get().enterGameSuccess(player.GetPlayerId_String(), name.empty() ? langText(kGameName) : name,
                                     std::to_string(player.GetPlayerLevel()), player.GetPlayerVIP(),
                                     int(std::min<int64_t>(player.GetPlayerGoldIngot(), INT32_MAX)),
                                     player.getArmyName(), player.getRoleCreateTime(), server.serverId,
                                     server.serverName, server.expand);
    engine::log("QuillonApp::onEnterGameSuccess");
}

void QuillonApp::loadingExplore(int subType) {
    m_pLoadingProcedure->loadingExplore(subType);
}

// Notifications

void QuillonApp::clearLocalNotifyEvent() {
    const LocalNotificationDataManager& table = *LocalNotificationDataManager::m_pMySelf;
    std::string ids;
    // The colon goes before each id but the first: ids 3, 5 and 8 give "3:5:8". An empty table
    // gives an empty string, which is still handed on.
    for (unsigned i = 0; i < table.GetLocalNotifyNumber(); ++i)
        ids += (i ? ":" : "") + std::to_string(table.GetLocalNotifyByPos(i)->m_nId);
    Platform::get().cleanAllNotify(ids);
    engine::log("QuillonApp::cleanAllNotify time %s", ids.c_str());
}

void QuillonApp::addLocalNotifyEvent() {
    // The ids of the table are cancelled before they are registered again, so this can be called
    // repeatedly.
    clearLocalNotifyEvent();
    const LocalNotificationDataManager& table = *LocalNotificationDataManager::m_pMySelf;
    // Gathered outside the lock, which then only covers the move, so a thread of the phone that
    // asks in between hardly waits.
    std::set<int> ofLeague;
    for (unsigned i = 0; i < table.GetLocalNotifyNumber(); ++i)
        if (table.GetLocalNotifyByPos(i)->m_bHeroLeague) ofLeague.insert(table.GetLocalNotifyByPos(i)->m_nId);
    {  // before the phone is told of the first one: it may ask back at once
        // checkNotifyIsOpen takes the same mutex. The block has to end before notifyCenter is
        // called: if that asked back on this thread with the lock still held, a std::mutex would
        // block for good.
        std::lock_guard<std::mutex> guard(m_notificationMutex);
        m_leagueNotifications = std::move(ofLeague);
    }
    for (unsigned i = 0; i < table.GetLocalNotifyNumber(); ++i) {
        const LocalNotificationItemData& row = *table.GetLocalNotifyByPos(i);
        // Lead, hour, minute and a fixed 0, without padding: lead 1, hour 12 and minute 5 give
        // "1:12:5:0".
        const std::string time = fmt::format("{}:{}:{}:0", row.m_nLead, row.m_nHour, row.m_nMinute);
        Platform::get().notifyCenter(row.m_nId, time, langText(kGameName), row.m_strText,
                                     langText(kGameName));
        engine::log("QuillonApp::notifyCenter time %s", time.c_str());
    }
}

bool QuillonApp::checkNotifyIsOpen(int id) {
    engine::log("QuillonApp::checkNotifyIsOpen");
    std::lock_guard<std::mutex> guard(m_notificationMutex);
    // An id outside the league's set is open at any time; one inside it only while the league
    // runs. The flag is atomic and is renewed by tickSystems, so while the game stands still the
    // answer rests on the last frame.
    return !m_leagueNotifications.count(id) || m_isLeagueOpen;
}
