#include "windows/lobby/LobbyWindow/LobbyWindow.h"

#include "PBGameMessage_1.pb.h"
#include "state/FresherRewardDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RedDots.h"
#include "systems/DeviceGrade.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/WelfareTables.h"
#include "ui/WindowManager.h"

LobbyWindow::LobbyWindow() : IWindow("LobbyWindow") {
    fillScreen();
    auto remind = [this] { Reminding(); };
    auto showPlayerPanel = [this] { showPlayer(); };
    handle({
        {EventId::kShowLobby, Opens},
        {EventId::kCloseLobby, WhileOpen, [this] { Destroy(); }},
        {EventId::kLobbyPlayerChanged, WhileOpen, showPlayerPanel},
        {EventId::kPlayerChanged, WhileOpen, showPlayerPanel},
        {EventId::kPlayerRenamed, WhileOpen, showPlayerPanel},
        {EventId::kItemAmountsChanged, WhileOpen, remind},
        {EventId::kRemindersChanged, WhileOpen, remind},
        {EventId::kLobbyReminders, WhileOpen,
         [this](const Params& params) {
             m_unreadMail = params.number(0) != 0;
             if (params.count() == 2) m_signInReward = params.number(1) != 0;
             if (m_uiReady) showMail();
         }},
        {EventId::kHideLobbyMenus, WhileOpen,
         [this] {
             setShown("lobby/top", false);
             setShown("lobby/menu", false);
         }},
        {EventId::kShowLobbyMenus, WhileOpen,
         [this] {
             setShown("lobby/top", true);
             setShown("lobby/menu", true);
         }},
        {EventId::kShowNewFunctions, WhileOpen, [this] { beginShowOpenFunction(); }},
        {EventId::kLobbyAdvertClosed, WhileOpen, [this] { showAdEnd(); }},
        {EventId::kAskForReminders, WhileOpen, [this] { askForState(); }},
        {EventId::kChatTipsChanged, WhileOpen,
         [this] {
             if (m_uiReady) setDot("lobby/chat/tip", RedDot::Chat);
         }},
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
    PushEvent(EventId::kShowTouchMask);
    initScene();
    int grade = UtilityHelpFunction::getOptimizeGrade();
    if (grade == 1 || grade == 2) {
        after(0, [this] {
            initBuild();
            after(0, [this] { initUi(); });
        });
        return;
    }
    initBuild();
    initUi();
    initSceneEffect();

    // The player comes back from where a target of the new server has led him.
    const FresherRewardDataManager& targets = *FresherRewardDataManager::m_pMySelf;
    if (!targets.isReOpened() || targets.m_nSelectedDay < 0) return;
    const auto* day =
        TDataManager<OpenServiceDaysData>::m_pMySelf->GetDataByPos(unsigned(targets.m_nSelectedDay));
    if (!day) return;
    CS23701 request;
    request.set_day(day->m_nId);
    send(request);
}

void LobbyWindow::onTick() {
    tickScene();
    if (!m_uiReady) return;
    m_sinceLoad += TimeSystem::m_pMySelf->GetLastTickTime();
    if (!m_entered) initEnd();
    if (!IsLoad()) return;
    tickCountdowns();
    tickMenu();
}

void LobbyWindow::onClose() {
    m_buildings = {};
    m_layers = {};
    m_scroll = nullptr;
    m_mailEffect = m_bossEffect = m_lotteryEffect = m_lotterySuitEffect = nullptr;
    m_bossRunsShown = false;
    m_activities.clear();
    m_sparMark = nullptr;
    m_uiReady = false;
    m_entered = false;
    m_sinceLoad = 0;
    m_catFrame = 0;
    m_arenaFrame = -1;
    m_newFunctions.clear();
    m_newFunction = -1;
    m_functionShown = 0;
    m_secondLotteryFree = false;
    PushEvent(EventId::kCloseTouchMask);
}

// On entering

// The advert shows once after each login, unless the player has put it off until tomorrow.
static bool isShowAdEnterGame() {
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    bool isFirst = settings.GetVariable(SettingKey::kPlayerInitialised);
    settings.SetVariable(SettingKey::kPlayerInitialised, false);
    if (!isFirst) return false;
    const std::string player = LocalPlayerDataManager::m_pMySelf->GetPlayerId_String();
    int year = -1, day = -1;
    settings.GetVariable(VariableSystem::ConfigType::Account, player.c_str(),
                         SettingKey::kAdvertIgnoredYearKey, year);
    settings.GetVariable(VariableSystem::ConfigType::Account, player.c_str(),
                         SettingKey::kAdvertIgnoredDayKey, day);
    std::tm today = TimeSystem::GetCurrentLocalDate();
    return year != today.tm_year || day != today.tm_yday;
}

void LobbyWindow::initEnd() {
    m_entered = true;
    if (isShowAdEnterGame() && WindowManager::m_pMySelf->GetWindowByName("AdEnterGameWindow"))
        PushEvent(EventId::kShowLobbyAdvert);
    else
        showAdEnd();
    PushEvent(EventId::kCloseTouchMask);
}

void LobbyWindow::showAdEnd() {
    PushEvent(EventId::kAskForReminders);
}

void LobbyWindow::askForState() {
    CS21003 request;
    request.set_reqtype(1);  // its reply has the new functions shown
    send(request);
}
