#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>

#include "engine/Director.h"
#include "engine/Input.h"
#include "platform/Platform.h"
#include "systems/AppServices.h"
#include "systems/NetSystem.h"
#include "systems/Procedures.h"

class IProcedure;
class LoadingProcedure;
class LoginProcedure;
class LogoProcedure;
class VideoProcedure;

// The game as a program: creates the systems in their order, loads the data on its third frame, then runs the
// active procedure and all systems once per frame. It speaks for the game with the engine below it, with the
// phone's side, and with the floors that know it as AppServices.
class QuillonApp : public engine::Application,
                   public PlatformDelegate,
                   public AppServices,
                   public INetLossHandler {
public:
    QuillonApp();
    ~QuillonApp() override;
    static QuillonApp* get_instance() { return static_cast<QuillonApp*>(Application::get_instance()); }

    // The whole start-up. False when a system cannot start, whose own log lines say why; then nothing runs.
    bool init();
    // Takes everything down again, in its order. On a phone the system ends the process instead.
    void Destroy();

    static const char* GetVersion() { return "1.0.1"; }
    bool isQuillonRun() const { return getRunningFlag(); }
    void setQuillonRun(bool isRunning) { setRunningFlag(isRunning); }

    // The back key asks the phone's side whether to leave, while somebody has asked to hear it.
    void addBackListen();
    void removeBackListhn();

    // Leaves the game. The server hears of it first.
    void onAppExit() override;
    void onGameQuitWithBoxNotify();  // after the player has confirmed it

    // Has the phone call the player back every day, as the notification table says.
    void addLocalNotifyEvent();
    void clearLocalNotifyEvent();

    // engine::Application
    bool applicationDidFinishLaunching() override { return init(); }
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
    void applicationPaused() override;
    void applicationResumed() override;
    void surfaceCreated() override;
    void closeRequested() override;
    void tick(float dt) override;

    // PlatformDelegate
    bool isFirstInstall() override { return m_bFirstInstall; }
    void onGameQuit(bool needPopBox) override;
    void onGetSdkHostSuccess(std::string host, std::string port, std::string updateUrl,
                             std::string serverListUrl) override;
    void onLoginResultHandler(int, int, std::string channelId, std::string sData, std::string adChannelId,
                              std::string, std::string) override;
    void onLogoutResultHandler(int, int, std::string, std::string, std::string, std::string,
                               std::string) override;
    void playVideoEnd() override;
    bool checkNotifyIsOpen(int id) override;

    // AppServices
    void onLoginServerSuccess(const std::string& accountName, const std::string& platformAccountId,
                              const std::string& accessToken) override;
    void Login(const std::string& account, const std::string& password) override;
    void ConnectToGameServer() override;
    void AutoLogin() override;
    void onEntryAnswered(bool accepted) override;
    void onEnterGameSuccess() override;
    void loadingExplore(int subType) override;
    void ForceFreeMemory() override;

    // INetLossHandler
    bool IsNeedResend(vestra_win::MemNode* request) override;
    void OnNetNonConnectedEventHandler() override;

private:
    void Init_Data();  // the third frame
    void Init_Done();  // the fourth
    void createProcedures();
    template <class Class>
    Class* create(Procedure procedure);
    static bool isStarting();  // there is no login screen yet
    void switchProcedure();
    void tickSystems(float dt);
    IProcedure* activeProcedure();  // null before start-up and after Destroy

    std::map<Procedure, std::unique_ptr<IProcedure>> m_procedures;
    LogoProcedure* m_pLogoProcedure = nullptr;
    VideoProcedure* m_pVideoProcedure = nullptr;
    LoadingProcedure* m_pLoadingProcedure = nullptr;
    LoginProcedure* m_pLoginProcedure = nullptr;
    uint64_t m_nFrameCount = 0;
    std::atomic<bool> m_bFirstInstall{false};

    // Requests of the phone's side and the player, carried out by the next tick.
    bool m_bQuitWithBox = false;
    bool m_bQuitWithoutBox = false;
    bool m_bLogoutRequest = false;
    bool m_bLoginRequest = false;

    engine::Ref<engine::KeyListener> m_pBackKeyListener;

    // The phone asks for these on threads of its own, also while the game stands still.
    std::set<int> m_leagueNotifications;  // ids that only matter while the hero league runs
    std::mutex m_notificationMutex;
    std::atomic<bool> m_isLeagueOpen{false};
};
