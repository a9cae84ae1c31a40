#include "windows/lobby/LobbyWindow/LobbyWindow.h"

#include "engine/Clock.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "messages/Session.pb.h"
#include "state/FresherRewardDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RedDots.h"
#include "systems/DeviceGrade.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/Covered.h"
#include "ui/GuideSystem.h"
#include "ui/WindowManager.h"
#include "windows/lobby/LobbyWindow/LobbyGuides.h"

using namespace engine;

// Its reply has the new functions shown.
static void askForState() {
    CS21003 request;
    request.set_reqtype(1);
    send(request);
}

// The world boss's beach has no procedure that would end its scene, and many ways lead from there.
static void leaveBeach() {
    const IScene* scene = SceneManager::m_pMySelf->GetCurrentScene();
    if (scene && scene->getSceneSubType() == IScene::eSceneSubType_WorldBoss)
        SceneManager::m_pMySelf->OnExit();
}

LobbyWindow::LobbyWindow() : IWindow("LobbyWindow") {
    fillScreen();
    comeBackBy(EventId::kShowLobby);  // what lies over it may lead elsewhere
    // Slow devices have the menus some frames later.
    auto whenComplete = [this](std::function<void()> action) {
        return [this, action] {
            if (m_parts.isComplete) action();
        };
    };
    auto showPlayer = whenComplete([this] {
        m_parts.menu.showPlayer();
        if (localPlayer().GetPlayerLevel() != m_level) remind();  // more may be open to him
    });
    auto remindAll = whenComplete([this] { remind(); });
    handle({
        {EventId::kShowLobby, Opens, [this] { bringTargetsBack(); }},
        {EventId::kCloseLobby, WhileOpen, [this] { Destroy(); }},
        {EventId::kLobbyPlayerChanged, WhileOpen, showPlayer},
        {EventId::kPlayerChanged, WhileOpen, showPlayer},
        {EventId::kPlayerRenamed, WhileOpen, showPlayer},
        {EventId::kItemAmountsChanged, WhileOpen, remindAll},
        {EventId::kRemindersChanged, WhileOpen, remindAll},
        {EventId::kLobbyReminders, WhileOpen,
         [this](const Params& params) {
             m_unreadMail = params.number(0) != 0;
             if (params.count() == 2) m_signInReward = params.number(1) != 0;
             if (m_parts.isComplete) showMail();
         }},
        {EventId::kHideLobbyMenus, WhileOpen, whenComplete([this] { m_parts.menu.setVisible(false); })},
        {EventId::kShowLobbyMenus, WhileOpen, whenComplete([this] { m_parts.menu.setVisible(true); })},
        {EventId::kShowNewFunctions, WhileOpen, [this] { m_parts.hasNews = true; }},
        {EventId::kLobbyAdvertClosed, WhileOpen, [] { PushEvent(EventId::kAskForReminders); }},
        {EventId::kAskForReminders, WhileOpen, [] { askForState(); }},
        {EventId::kChatTipsChanged, WhileOpen,
         whenComplete([this] { setDot("lobby/chat/tip", RedDot::Chat); })},
        {EventId::kSaveDayMissions, WhileOpen,
         [this] {
             LinkToSystem::m_pMySelf->saveWindow(LinkToSystem::kDayMissions, GetWindowName(),
                                                 EventId::kShowLobby);
         }},
    });
}

// Fast devices and Android phones build everything at once, the others a part in each frame. Until the last
// one is there, a mask keeps all touches away.
void LobbyWindow::onLoad() {
    leaveBeach();
    PushEvent(EventId::kShowTouchMask);
    m_parts.scene.load(widget(), m_scrollX);
    const int grade = UtilityHelpFunction::getOptimizeGrade();
    if (grade == 1 || grade == 2) {
        after(0, [this] {
            m_parts.scene.addBuildings();
            after(0, [this] {
                addMenus();
                after(0, [this] { m_parts.scene.addEffects(); });
            });
        });
        return;
    }
    m_parts.scene.addBuildings();
    addMenus();
    m_parts.scene.addEffects();
}

void LobbyWindow::stopNews() {
    m_parts.hasAdvert = m_parts.hasNews = false;
    if (IsLoad() && m_parts.isComplete) m_parts.news.stop();
}

// The player returns from where a target of the new server has led him.
void LobbyWindow::bringTargetsBack() {
    if (!newServerTargets().isReOpened() || isWaiting()) return;
    LobbyActivities::askForTargets(newServerTargets().m_nSelectedDay);
    waitForReply([] { newServerTargets().setReOpend(false); });
}

void LobbyWindow::addMenus() {
    const char* const file = "ql_resource/ui/lobby_UI.LayoutJson";
    const int64_t start = Clock::microseconds();
    Widget* layer = layout::load(file);
    log("load and analysis json file: %s cost time: %f", "UI", double(Clock::microseconds() - start) / 1e6);
    if (!layer) return;
    widget()->addChild(layer);

    m_parts.menu.load(widget());
    m_parts.activities.load(widget());
    m_parts.news.load(widget(), [this] { beginLobbyGuides(m_parts.scene); });
    m_parts.isComplete = true;
    PushEvent(EventId::kLobbyPlayerChanged);
    remind();
}

void LobbyWindow::onTick() {
    m_parts.scene.tick();
    m_scrollX = m_parts.scene.scrollX();
    if (!m_parts.isComplete) return;
    if (!m_parts.isEntered) enterTown();
    if (!IsLoad()) return;
    m_parts.scene.tickBuildings();
    m_parts.activities.tick();
    m_parts.menu.tick();
    const bool isInView = !GuideSystem::m_pMySelf->IsGuiding() && !isCovered(widget());
    if (isInView) greet();
    m_parts.news.tick(isInView);
}

void LobbyWindow::onClose() {
    m_parts = {};
    PushEvent(EventId::kCloseTouchMask);
}

// Red dots, and the buttons and effects that come and go with what the server says. All of it is read from
// the player's state: showing it twice changes nothing.
void LobbyWindow::remind() {
    m_level = localPlayer().GetPlayerLevel();
    m_parts.menu.remind();
    m_parts.scene.remind();
    m_parts.activities.remind();
    showMail();
}

void LobbyWindow::showMail() {
    m_parts.scene.showMail(m_unreadMail);
    m_parts.activities.showSignIn(m_signInReward);
}

// The advert shows once after each login, unless the player has put it off until tomorrow.
static bool wantsAdvert() {
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    const bool isFirst = settings.GetVariable(SettingKey::kPlayerInitialised);
    settings.SetVariable(SettingKey::kPlayerInitialised, false);
    if (!isFirst) return false;
    const std::string player = localPlayer().GetPlayerId_String();
    int year = -1, day = -1;
    settings.GetVariable(VariableSystem::ConfigType::Account, player.c_str(),
                         SettingKey::kAdvertIgnoredYearKey, year);
    settings.GetVariable(VariableSystem::ConfigType::Account, player.c_str(),
                         SettingKey::kAdvertIgnoredDayKey, day);
    const std::tm today = TimeSystem::GetCurrentLocalDate();
    return year != today.tm_year || day != today.tm_yday;
}

void LobbyWindow::enterTown() {
    m_parts.isEntered = true;
    PushEvent(EventId::kCloseTouchMask);
    m_parts.hasAdvert = wantsAdvert() && WindowManager::m_pMySelf->GetWindowByName("AdEnterGameWindow");
    if (!m_parts.hasAdvert) PushEvent(EventId::kAskForReminders);
}

// The player looks at his town: first the advert, then what is new, and then the tutorials begin.
void LobbyWindow::greet() {
    if (std::exchange(m_parts.hasAdvert, false)) return PushEvent(EventId::kShowLobbyAdvert);
    if (std::exchange(m_parts.hasNews, false)) m_parts.news.begin();
}
