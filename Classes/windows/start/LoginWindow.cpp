/*
 * Takes the player from login to the choice of a server and into the game. Events from outside
 * switch between the login button and the server panel, and the buttons pass their work on to the
 * platform or to AppServices. The visible server panel doubles as the sign that he is logged in.
 * The server shown and the one entered are both read from ServerList at the time, so this window
 * keeps no copy.
 */
#include "windows/start/LoginWindow.h"

#include "engine/Config.h"
#include "engine/EffectFile.h"
#include "engine/Log.h"
#include "engine/Skeleton.h"
#include "engine/TextInput.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/Texts.h"
#include "systems/AppServices.h"
#include "systems/DeviceGrade.h"
#include "systems/ServerList.h"
#include "systems/SettingKeys.h"
#include "systems/events/SocialEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetMessageBox.h"
#include "windows/start/ServerMarks.h"

namespace {

constexpr int kTitle = 57;
constexpr int kArea = 404;  // follows a server's number
constexpr int kClosed = 493;
// Counted in frames, so the real length of the wait follows the frame rate.
constexpr uint64_t kLoginPause = 60;  // frames
constexpr int kSlowDevice = 1;

// Who stands around on the shore.
struct Hero {
    int effect;
    engine::Vec2 position;  // (0, 0): the middle
    const char* speed;      // its key in the packaged configuration
};
const Hero kHeroes[] = {
    {1281, {}, nullptr},
    {1280, {100, 450}, "login.hero.timescal.0"},
    {1279, {1120, 420}, "login.hero.timescal.1"},
    {1278, {1000, 290}, "login.hero.timescal.2"},
    {1277, {800, 330}, "login.hero.timescal.3"},
    {1275, {400, 290}, "login.hero.timescal.4"},
    {1276, {180, -56}, "login.hero.timescal.5"},
    {1282, {}, nullptr},
};

void logEvent(engine::TextField*, engine::TextField::Event event) {
    static const char* const kNames[] = {"TEXTFIELD_EVENT_ATTACH_WITH_IME", "TEXTFIELD_EVENT_DETACH_WITH_IME",
                                         "TEXTFIELD_EVENT_INSERT_TEXT", "TEXTFIELD_EVENT_DELETE_BACKWARD"};
    // The event's number is the index, so the names must keep the order of the enum. Only the kind
    // of event is logged, not the text of the field.
    engine::log("%s", kNames[int(event)]);
}

void openMapEditor() {
    IWindow::PushEvent(EventId::kCloseLogin);
    IWindow::PushEvent(EventId::kShowMapEditor);
}

}  // namespace

LoginWindow::LoginWindow() : IWindow("LoginWindow") {
    handle({
        {EventId::kShowLogin, Opens},
        {EventId::kLoggedOut, Opens, [this] { showLoginPageBt(); }},
        {EventId::kCloseLogin, WhileOpen, [this] { Destroy(); }},
        {EventId::kLoginSucceeded, WhileOpen, [this] { updateInfo(); }},
        {EventId::kServerListReceived, WhileOpen,
         [this] {
             // The phone's side may have logged him in before: he hasn't seen his server yet.
             const bool isLoggedIn = find("Server_bg")->isVisible();
             if (isLoggedIn) showServer();
             setShown("Button_52", !isLoggedIn);
         }},
        {EventId::kServerChosen, WhileOpen, [this] { showServer(); }},
    });
}

// Names the effects from the same table that addHeroes() builds from, so a hero added there is
// listed here as well.
void LoginWindow::addPictures(PictureList& list) {
    list.addWindow("LoginWindow");
    for (const Hero& hero : kHeroes)
        list.addEffect(hero.effect);
}

void LoginWindow::onLoad() {
    // Starts at the full pause, so that the first click on the login button isn't refused.
    m_framesSinceLogin = kLoginPause;
    for (const char* hidden : {"Button_52", "Login_bg", "Server_bg", "mask"})
        setShown(hidden, false);
    setShown("Label_mapconfig", engine::Config::get().getBool("ShowMapEditor"));
    find<engine::TextField>("TextField_34_0_1")->setPasswordMode(true);
    for (const char* field : {"TextField_34_0", "TextField_34_0_1"})
        find<engine::TextField>(field)->setEventHandler(logEvent);
    std::string version;
    VariableSystem::m_pMySelf->GetVariable(SettingKey::kVersion, version);
    setText("latestVersion", version);

    bindClick("Button_52", [this] { startLogin(); });
    bindClick("Server_bg", [] { PushEvent(EventId::kShowServerList); });
    bindClick("Button_enter", [this] { enterGame(); });
    bindClick("Label_mapconfig", openMapEditor);
    bindClick("Button_5", [this] { loginWithPassword(); });
    // A slow device gets a still picture in place of the animated figures.
    if (UtilityHelpFunction::getOptimizeGrade() == kSlowDevice)
        setImage("bg", "ql_resource/image/login_special.png");
    else
        addHeroes();
}

void LoginWindow::addHeroes() {
    engine::Widget* background = find("bg");
    for (const Hero& hero : kHeroes) {
        engine::Node* body = CreateEffectNode(hero.effect, 100, background, hero.position);
        // The first and last entries have no key and keep their own speed. For the others, 1 is
        // the fallback when the configuration lacks the key.
        if (!hero.speed) continue;
        const float speed = engine::Config::get().getFloat(hero.speed, 1);
        // An effect number can give either kind of node, and each has its own setter, so both
        // casts are tried. A null body fails both and is passed over.
        if (auto* effect = dynamic_cast<engine::EffectNode*>(body)) effect->setTimeScale(speed);
        if (auto* figure = dynamic_cast<engine::Skeleton*>(body)) figure->setTimeScale(speed);
    }
}

void LoginWindow::showLoginPageBt() {
    setShown("Button_52", true);
    setShown("Login_bg", false);
    setShown("Server_bg", false);
}

void LoginWindow::updateInfo() {
    showServer();
    setShown("Button_52", false);
    setShown("Login_bg", false);
    setShown("Server_bg", true);
    const std::string account = find<engine::TextField>("TextField_34_0")->getString();
    // The name is saved only after a successful login, and only if one was typed. A login through
    // the platform with an empty field leaves the saved one as it was.
    if (!account.empty()) VariableSystem::m_pMySelf->SetVariable(SettingKey::kAccountName, account);
    PushEvent(EventId::kShowAnnouncements);
}

void LoginWindow::showServer() {
    const ServerList::StruServerInfo* server = ServerList::get().getCurrentSelectServerInfo();
    // Without a selected server the labels keep what they showed before.
    if (!server) return;
    setText("Label_Server_Area", utility::to_string(server->boNo) + langText(kArea));
    setText("Label_Server_Name", server->serverName);
    showServerState(part("Server_bg"), server->status);
}

void LoginWindow::startLogin() {
    // Clicks that come too soon are dropped, not queued: at 59 frames nothing happens, at 60 the
    // platform is asked and the count starts again.
    if (m_framesSinceLogin < kLoginPause) {
        engine::log("LoginWindow::OnShowLoginView login so fast please waiting 1s");
        return;
    }
    engine::log("LoginWindow::OnShowLoginView begin login");
    m_framesSinceLogin = 0;
    Platform::get().loginPlatform();
    Platform::get().logEventRecord(EventRecord::kLoginShown);
}

// What he doesn't type stays as it was the last time.
void LoginWindow::loginWithPassword() {
    std::string account = find<engine::TextField>("TextField_34_0")->getString();
    // This is the name that updateInfo() saved. The password, in contrast, is kept only in
    // m_password, so the fallback for it lasts no longer than this window object.
    if (account.empty()) VariableSystem::m_pMySelf->GetVariable(SettingKey::kAccountName, account);
    const std::string password = find<engine::TextField>("TextField_34_0_1")->getString();
    if (!password.empty()) m_password = password;
    AppServices::get().Login(account, m_password);
}

void LoginWindow::enterGame() {
    const ServerList::StruServerInfo* server = ServerList::get().getCurrentSelectServerInfo();
    if (!server) return;
    // A closed server is answered with a message before the mask goes up, so he can choose another
    // at once.
    if (!server->isOpen()) {
        WidgetMessageBox::DoModal(kTitle, kClosed);
        return;
    }
    // The mask covers the window for a second after the click, then lifts by itself whether or not
    // the connection has succeeded.
    setMask("mask", true);
    after(1, [this] { setMask("mask", false); });
    // The stored flag decides the way in: when set, AutoLogin() is called, otherwise the game
    // server is connected to directly.
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kIsAutoLogined))
        AppServices::get().AutoLogin();
    else
        AppServices::get().ConnectToGameServer();
}
