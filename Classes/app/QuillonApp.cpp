/*
 * Drives the game frame by frame. init starts the systems and creates the procedures, two early
 * frames load the data, and after them each tick carries out requests, changes the procedure if
 * another was asked for, and ticks that procedure and the systems. Requests to log in, log out or
 * quit wait as flags until tick reaches them. m_procedures owns the procedures; pointers such as
 * m_pLoginProcedure only look into it. Destroy ends the procedures before the systems, because
 * procedures still use systems while they close.
 */
#include "app/QuillonApp.h"

#include "app/GameData.h"
#include "app/LoadingProcedure.h"
#include "app/LobbyProcedure.h"
#include "app/LoginProcedure.h"
#include "app/LogoProcedure.h"
#include "app/ModeProcedure.h"
#include "app/Systems.h"
#include "app/UpdateProcedure.h"
#include "app/VideoProcedure.h"
#include "download/IFerrowManager.h"
#include "engine/Clock.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "messages/Session.pb.h"
#include "platform/EventRecords.h"
#include "state/LocalPlayerDataManager.h"
#include "state/StateManagers.h"
#include "state/Texts.h"
#include "systems/DebugerSystem.h"
#include "systems/EngineSystem.h"
#include "systems/EventSystem.h"
#include "systems/HeldBack.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "systems/NotifySystem.h"
#include "systems/ProfSystem.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/SkeletonCache.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "tables/DBSystem.h"
#include "ui/GuideSystem.h"
#include "ui/IWindow.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"
#include "windows/FullHour.h"

using engine::Director;

namespace {

// The data is loaded when the logo is on the screen.
constexpr uint64_t kDataFrame = 3;
constexpr uint64_t kDoneFrame = 4;

constexpr int kLeaveGame = 436;  // the text

// What the next screen may show again, or the one after it: the town and the map have 26 MB in common.
constexpr size_t kKeptPictures = 32 << 20;

bool startSystem(const SystemEntry& system) {
    if (!system.chunk) return system.start();
    // Lives until the function returns, so the whole start of the system is measured. Entries
    // without a chunk name start unmeasured.
    ProfChunk measured(system.chunk);
    return system.start();
}

}  // namespace

QuillonApp::QuillonApp() {
    AppServices::set(this);
}

// Both registrations are withdrawn so that nobody calls an object that is gone, also when Destroy
// has not run before.
QuillonApp::~QuillonApp() {
    Platform::get().setDelegate(nullptr);
    AppServices::set(nullptr);
}

// Start-up

bool QuillonApp::init() {
    engine::log("QuillonApp::init begin");
    Platform::get().setDelegate(this);
    srand48(engine::Clock::seconds());
    engine::log("QuillonApp::init something begin init");
    for (const SystemEntry& system : systemsToStart()) {
        if (system.logName) engine::log("QuillonApp::init %s", system.logName);
        // The first system that fails ends the start-up. No procedures exist at that point, which
        // is why activeProcedure and Destroy have to cope with an empty map.
        if (!startSystem(system)) return false;
    }
    engine::Files::get().gather();
    NetSystem::m_pMySelf->SetLossHandler(this);
    {
        ProfChunk measured("Show Top Window");
        bool showsFrameRate = engine::Config::get().getBool(ConfigKey::kShowFrameRate);
        EventSystem::m_pMySelf->PushEvent(EventId::kShowFrameRate, _to_event_param_(showsFrameRate));
    }
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    bool isFirstInstall = true;
    settings.GetVariable(SettingKey::kFirstInstall, isFirstInstall);
    if (isFirstInstall) settings.SetVariable(SettingKey::kFirstInstall, false);
    // Keeps the answer for this run, since the setting itself already says false by now.
    m_bFirstInstall = isFirstInstall;
    EngineSystem::EnableMultiTouch(true);

    createProcedures();
    // Active and running are set to the same procedure, so switchProcedure sees no change and
    // would not call Init. That is why Init is called by hand below.
    SetActiveProcedure(Procedure::Logo);
    SetRunningProcedure(Procedure::Logo);
    m_bFightDisplayAfterLogin = false;
    m_pLogoProcedure->Init();
    settings.SetVariable(SettingKey::kIsAutoLogined, false);
    setQuillonRun(true);
    LoggerSystem::LogInfo("Init QuillonApp Success\n");
    return true;
}

// The map takes ownership; the typed pointer that is returned stays valid until the entry is
// replaced or the map is cleared, and must not be deleted.
template <class Class>
Class* QuillonApp::create(Procedure procedure) {
    auto made = std::make_unique<Class>();
    Class* answer = made.get();
    m_procedures[procedure] = std::move(made);
    return answer;
}

void QuillonApp::createProcedures() {
    m_pLogoProcedure = create<LogoProcedure>(Procedure::Logo);
    m_pVideoProcedure = create<VideoProcedure>(Procedure::Video);
    m_pLoadingProcedure = create<LoadingProcedure>(Procedure::Loading);
    m_pLoginProcedure = create<LoginProcedure>(Procedure::Login);
    create<UpdateProcedure>(Procedure::Update);
    create<LobbyProcedure>(Procedure::Lobby);
    // A row must not name one of the procedures created above: the assignment would delete that
    // one and leave the pointer to it dangling.
    for (const ModeProcedure::Mode& mode : ModeProcedure::modes())
        m_procedures[mode.procedure] = std::make_unique<ModeProcedure>(mode);
}

// The frame

void QuillonApp::tick(float dt) {
    // Frames count from 1. Frames 1 to 4 return early, with the loading in 3 and 4, so frame 5 is
    // the first in which procedures and systems tick.
    ++m_nFrameCount;
    if (m_nFrameCount == kDataFrame) Init_Data();
    if (m_nFrameCount == kDoneFrame) Init_Done();
    if (m_nFrameCount <= kDoneFrame) return;

    Platform::get().Tick();
    // During start-up the flags are left as they are, not dropped. Afterwards one request is
    // carried out per frame and the logout goes first: if both are raised, the login follows in
    // the next frame.
    if (isStarting()) {
        // The phone's side may log him in or out already: the login screen takes it from there.
    } else if (m_bLogoutRequest) {
        m_bLogoutRequest = false;
        m_pLoginProcedure->Logout();
    } else if (m_bLoginRequest) {
        m_bLoginRequest = false;
        m_pLoginProcedure->Login();
    }
    // Comes before the procedure's tick, so a new one gets Init and its first Tick in the same
    // frame. If its Init asks for yet another, as ModeProcedure::turnBack does, the comparison
    // below skips the tick and the next frame changes again.
    switchProcedure();
    // One that has asked for another has done its work.
    if (GetActiveProcedure() == GetRunningProcedure()) activeProcedure()->Tick();
    tickSystems(dt);
    showTableErrors();

    if (m_bQuitWithBox) {
        m_bQuitWithBox = false;
        onGameQuitWithBoxNotify();
    } else if (m_bQuitWithoutBox) {
        m_bQuitWithoutBox = false;
        onAppExit();
    }
}

bool QuillonApp::isStarting() {
    switch (GetRunningProcedure()) {
        case Procedure::None:
        case Procedure::Logo:
        case Procedure::Video:
        case Procedure::Update:
        case Procedure::FightDisplay:
            return true;
        case Procedure::Loading:
            // Loading counts as start-up only while the demo fight is marked as running; at other
            // times a login or logout goes through during it.
            return VariableSystem::m_pMySelf->GetVariable(SettingKey::kDemoFightRunning);
        default:
            return false;
    }
}

void QuillonApp::Init_Data() {
    Platform::get().logEventRecord(EventRecord::kDataLoading);
    LoggerSystem::LogInfo("Init_Data QuillonApp Begin\n");
    engine::letPicturesFollow();
    loadGameData();
    LoggerSystem::LogInfo("Init_Data QuillonApp Success\n");
}

void QuillonApp::Init_Done() {
    Platform::get().logEventRecord(EventRecord::kDataLoaded);
    LoggerSystem::LogInfo("Init_Done QuillonApp Begin\n");
    // The phone's side is told before the logos start to count, so its answer with the hosts can
    // arrive while they are still shown.
    Platform::get().initAppEnd();
    m_pLogoProcedure->AppInitEnd();
    decodeSounds();
    LoggerSystem::LogInfo("Init_Done QuillonApp Success\n");
    addLocalNotifyEvent();
}

void QuillonApp::switchProcedure() {
    const Procedure wanted = GetActiveProcedure();
    const Procedure running = GetRunningProcedure();
    if (wanted == running) return;
    // The old procedure closes before pictures are freed, and the new one opens only afterwards,
    // so its own are not among those freed. The limit is 32 << 20, or 33,554,432 bytes. Both
    // procedures need an entry in the map: operator[] would add a null one and the call would go
    // through it.
    m_procedures[running]->Destroy();
    // The pictures that were just loaded are for the next one.
    if (running != Procedure::Loading) EngineSystem::m_pMySelf->FreeMemory(kKeptPictures);
    SetRunningProcedure(wanted);
    m_procedures[wanted]->Init();
}

void QuillonApp::tickSystems(float dt) {
    // The time moves on before anything else ticks, so the systems after it work with this frame's
    // time.
    TimeSystem::m_pMySelf->Tick(dt);
    VariableSystem::m_pMySelf->Tick();
    LoggerSystem::m_pMySelf->Tick();
    ProfSystem::m_pMySelf->Tick();
    NetSystem::m_pMySelf->Tick();
    EventSystem::m_pMySelf->Tick();
    DBSystem::m_pMySelf->Tick();
    EngineSystem::m_pMySelf->Tick();
    SoundSystem::m_pMySelf->Tick();
    UISystem::m_pMySelf->Tick();
    SceneManager::m_pMySelf->Tick();
    GuideSystem::m_pMySelf->Tick();
    NotifySystem::m_pMySelf->Tick();
    DebugerSystem::m_pMySelf->Tick();
    objects().Tick();
    SkeletonCache::m_pMySelf->Tick();
    LinkToSystem::m_pMySelf->Tick();
    renewAtFullHour();
    IProcedure::Tick_Static();
    tickHeldBack([](const std::string& name) {
        // Looked up by name each time, so a window that has gone in the meantime counts as not
        // loaded.
        const IWindow* window = WindowManager::m_pMySelf->GetWindowByName(name);
        return window && window->IsLoad();
    });
    // Copied into an atomic once per frame, so that the phone's threads can ask for it without
    // touching the player's data.
    m_isLeagueOpen = localPlayer().getHeartUpdateTag().leagueOpenAndNormal;
}

IProcedure* QuillonApp::activeProcedure() {
    // find adds nothing to the map, unlike operator[]. The engine may notify the application while
    // the map is still empty, and callers check for null.
    auto procedure = m_procedures.find(GetActiveProcedure());
    return procedure == m_procedures.end() ? nullptr : procedure->second.get();
}

void QuillonApp::ForceFreeMemory() {
    EngineSystem::m_pMySelf->FreeMemory();
}

// The end

void QuillonApp::addBackListen() {
    // Takes out a listener that is already there, so calling this twice doesn't make one key press
    // ask twice.
    removeBackListhn();
    m_pBackKeyListener = engine::KeyListener::create([](engine::Key key) {
        if (key == engine::Key::Back) Platform::get().quitPlatform();
    });
    engine::Keyboard::get().addListener(m_pBackKeyListener, 9999);
}

void QuillonApp::removeBackListhn() {
    if (m_pBackKeyListener) engine::Keyboard::get().removeListener(m_pBackKeyListener);
    m_pBackKeyListener = nullptr;
}

void QuillonApp::closeRequested() {
    // While the game runs, the request waits for the tick, which leaves through onAppExit and so
    // tells the server. Otherwise the engine is ended directly.
    if (isQuillonRun())
        m_bQuitWithoutBox = true;
    else
        Director::get().end();
}

void QuillonApp::onGameQuitWithBoxNotify() {
    engine::log("QuillonApp::onGameQuit must needPopBox");
    askInBetween(langText(kLeaveGame), [this] { onAppExit(); });
}

void QuillonApp::onAppExit() {
    // An id of 0 or less means that nobody is in the game, so there is no logout to send. The
    // message goes out before FinishLogout, and both come before the phone's side closes the
    // activity.
    if (long long player = localPlayer().GetPlayerId(); player > 0) {
        sendQuietly(CS21027());
        engine::log("onAppExit: send logout msg to server, %lld", player);
        NetSystem::m_pMySelf->FinishLogout();
    }
    setQuillonRun(false);
    engine::Files::finishWriting();
    Platform::get().closeByAndroidActvity();
}

void QuillonApp::Destroy() {
    setQuillonRun(false);
    engine::letPicturesFollow(false);
    Platform::get().setDelegate(nullptr);
    removeBackListhn();
    // Systems may be null when start-up stopped half-way, hence the checks here and below.
    if (EngineSystem::m_pMySelf) EngineSystem::m_pMySelf->UnLoadSysResource();
    // Runs while the event system still exists, because procedures push their closing events from
    // Destroy. The check keeps operator[] from making a null entry in an empty map.
    if (!m_procedures.empty()) m_procedures[GetRunningProcedure()]->Destroy();
    // From here on the typed procedure pointers dangle. The delegate was withdrawn above, so the
    // phone's side no longer reaches them through its callbacks.
    m_procedures.clear();
    // Windows that close may still have something to tidy up in the player's state.
    if (WindowManager::m_pMySelf) WindowManager::m_pMySelf->HideAllWindow();
    ferrow::DestroyFerrowManager();  // waits for downloads under way, which stop
    delete StateManagers::m_pMySelf;
    endSystems();
    Director::get().end();
}

// The engine's notifications

void QuillonApp::applicationDidEnterBackground() {
    Director::get().stopAnimation();
    // The engine can send this before init has created the systems, so each one is checked.
    if (SoundSystem::m_pMySelf) SoundSystem::m_pMySelf->OnEnterBackgroundEventHandler();
    if (IProcedure* procedure = activeProcedure()) procedure->OnSystemEnterBackEventHandler();
    Platform::get().appEnterBackGround();
    if (NotifySystem::m_pMySelf) NotifySystem::m_pMySelf->OnSystemEnterBackEventHandler();
    engine::Files::finishWriting();  // the system may end the process without a word
}

void QuillonApp::applicationWillEnterForeground() {
    Director::get().startAnimation();
    if (SoundSystem::m_pMySelf) SoundSystem::m_pMySelf->OnEnterForegroundEventHandler();
    if (IProcedure* procedure = activeProcedure()) procedure->OnSystemEnterFrontEventHandler();
    Platform::get().appEnterFrontGround();
    if (NotifySystem::m_pMySelf) NotifySystem::m_pMySelf->OnSystemEnterFrontEventHandler();
}

void QuillonApp::applicationPaused() {
    // The procedure hears of the pause before the director stops, and of the resumption before it
    // goes on.
    if (IProcedure* procedure = activeProcedure()) procedure->OnSystemPauseEventHandler();
    Director::get().pause();
}

void QuillonApp::applicationResumed() {
    if (IProcedure* procedure = activeProcedure()) procedure->OnSystemResumeEventHandler();
    Director::get().resume();
}

void QuillonApp::surfaceCreated() {
    // A surface that is created before the event system exists is not reported.
    if (EventSystem::m_pMySelf) EventSystem::m_pMySelf->PushEvent(EventId::kSurfaceCreated);
}

// Lost requests

bool QuillonApp::IsNeedResend(vestra_win::MemNode* request) {
    return IProcedure::IsNeedResend(request);
}

void QuillonApp::OnNetNonConnectedEventHandler() {
    // Goes to the active procedure, which is the one asked for and may not be running yet. Each
    // decides for itself what a lost connection means; LogoProcedure ignores it.
    if (IProcedure* procedure = activeProcedure()) procedure->OnNetNonConnectedEventHandler();
}
