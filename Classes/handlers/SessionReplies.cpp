/*
 * Turns the login and game servers' answers about a player's session into local state, events and
 * changes of procedure. A login leads from onLogin to the game server, whose answer reaches
 * onEnterGame; from there the player either starts playing or goes to create his role first.
 * onCreatePlayer joins the same path through enterGame and startPlaying, which run in that order.
 * Player data lands in localPlayer(), and windows hear of it by events. onError stands beside this
 * path and decides from the error code and the present procedure whether to log, show a tip, log
 * in again or open a box.
 */
#include "PBLoginMessage_1.pb.h"
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Errors.pb.h"
#include "messages/Session.pb.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/EnergyPurchases.h"
#include "state/StateManagers.h"
#include "systems/AppServices.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/ServerList.h"
#include "systems/Session.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/WidgetMessageBox.h"

// A plain function without parameters, so that it can serve as a box's action both for a login
// error and for error code 3.
static void logoutPlatform() {
    Platform::get().logout();
}

// The login server

static void onLoginError(const SC10000& reply) {
    // Only code 2 gives the box an action, the platform logout; with another code the player just
    // reads the message and stays logged in on the platform.
    showMessageBox(reply.errormsg(), MessageBoxType::Confirm,
                   reply.errorcode() == 2 ? logoutPlatform : nullptr);
}

// Stores who the player is, then takes one of two ways. After an automatic login the game server
// is connected to at once; after a manual one the account name, id and token go to
// onLoginServerSuccess, and this handler doesn't connect by itself.
static void onLogin(const SC11002& reply) {
    Platform::get().logEventRecord(EventRecord::kLoginReplied);
    localPlayer().SetPlayerSessionId(reply.sessionid());
    localPlayer().SetPlayerAccountId(reply.accountid());
    localPlayer().SetPlatformAccountId(reply.platformaccountid());
    localPlayer().SetPlayerUUID(reply.platformaccountid());
    ServerList::get().setHistoryAccount(reply.loginhistories());
    // Read into a local before the state changes, so that nothing set off by the new state can
    // alter which way is taken below.
    const bool isAutomatic = VariableSystem::m_pMySelf->GetVariable(SettingKey::kIsAutoLogined);
    setSessionState(SessionState::LoggedIn);
    if (isAutomatic)
        AppServices::get().ConnectToGameServer();
    else
        AppServices::get().onLoginServerSuccess(reply.platformaccountname(), reply.platformaccountid(),
                                                reply.accesstoken());
}

// Shared by the login and the game server entries of the table: a failure at either step gives the
// same negative answer, the counterpart of the positive one in onEnterGame.
static void onEntryRefused() {
    AppServices::get().onEntryAnswered(false);
}

// The list of servers is downloaded from elsewhere.
static void onServerList(const SC11004&) {}

// Any request may be answered with an error. What the player can do about it depends on its code, and on
// whether he is already where the box would lead him.
static void onError(const SC20000& reply) {
    bool isAtLogin = GetActiveProcedure() == Procedure::Login;
    // Cleared first, because the logged poll and the tip return early without an action. The later
    // calls overwrite it when the error does lead somewhere.
    noteError(false);
    // What is asked every few seconds may be refused as often: he only has to know what is about his session.
    // A heartbeat's refusal doesn't take the place of a question: the next one will say the same.
    const bool isUnseen = answersPoll() && (!answersHeartbeat() || MessageLayer::isAnyOpen());
    // Codes 2, 3 and 5 get through even for a poll, as they concern the session. A poll refused
    // with code 4 is therefore logged here and never reaches the tip below, while code 5 still
    // leads to a new login.
    if (isUnseen && (reply.errorcode() < 2 || reply.errorcode() == 4 || reply.errorcode() > 5)) {
        LoggerSystem::LogInfo("A poll was refused: %s\n", reply.errormsg().c_str());
        return;
    }
    // Stays empty unless a case fills it, and an empty action means that the box offers no way out
    // beyond its text.
    MessageBoxAction action;
    switch (reply.errorcode()) {
        case 2:
            if (!isAtLogin) action = [] { AppServices::get().AutoLogin(); };
            break;
        case 3:
            if (!isAtLogin) action = logoutPlatform;
            break;
        case 4:
            Screen::get().ShowTip(reply.errormsg());
            return;
        case 5:  // the session has ended
            // Away from the login, an ended session is renewed without asking, so there is no box.
            // At the login a new automatic attempt could go round in circles, so the state becomes
            // Lapsed and the message is shown instead.
            if (!isAtLogin) {
                AppServices::get().AutoLogin();
                noteError(true);
                return;
            }
            setSessionState(SessionState::Lapsed);
            break;
        case 6:
            // A player already in the lobby gets the same message without an action, since the box
            // would lead him to where he is.
            if (GetActiveProcedure() != Procedure::Lobby)
                action = [] { SetActiveProcedure(Procedure::Lobby); };
            break;
        default:
            break;
    }
    noteError(action != nullptr);
    showMessageBox(reply.errormsg(), MessageBoxType::Confirm, action);
}

// Into the game

static void enterGame(const PB_Player& player) {
    // Used by both ways into the game. The event goes out before InitPlayerData, so a listener
    // that runs at once still sees the data from before; whoever needs the new player must wait
    // for a later signal.
    Screen::get().HideAllWindow();
    pushEvent(EventId::kPlayerArrived);
    localPlayer().InitPlayerData(player);
}

// Runs after enterGame in both callers. The second connection is optional here: without a selected
// server or a NetSystem it is skipped, and onEnterGameSuccess is still called. The port is kept as
// text, and atoi turns text that isn't a number into 0.
static void startPlaying() {
    const ServerList::StruServerInfo* server = ServerList::get().getCurrentSelectServerInfo();
    if (server && NetSystem::m_pMySelf)
        NetSystem::m_pMySelf->ConnectServerByURL(server->ip1, std::atoi(server->port2.c_str()));
    AppServices::get().onEnterGameSuccess();
}

static void onEnterGame(const SC21002& reply) {
    // Forgets the former id before anything else. When the reply has no player, nothing in this
    // handler sets it again, so it stays 0 while the role is being created.
    localPlayer().SetPlayerId(0);
    Platform::get().logEventRecord(EventRecord::kGameEntered);
    // The entry counts as successful even without a role: the answer and the InGame state are
    // given before has_player() is looked at.
    AppServices::get().onEntryAnswered(true);
    setSessionState(SessionState::InGame);
    if (reply.has_player()) {
        enterGame(reply.player());
        startPlaying();
        return;
    }
    Platform::get().logEventRecord(EventRecord::kRoleMissing);
    // The demo fight leads there at its end.
    if (AppServices::get().m_bFightDisplayAfterLogin) return;
    // A server that has forgotten him says so in the middle of the game. Who is choosing his lead goes on.
    if (GetRunningProcedure() != Procedure::CreatePlayer) Screen::get().HideAllWindow();
    SetActiveProcedure(Procedure::CreatePlayer);
}

static void onRandomName(const SC21008& reply) {
    localPlayer().SetPlayerName(reply.randomname());
    pushEvent(EventId::kRandomNameArrived);
}

static void onCreatePlayer(const SC21010& reply) {
    if (!reply.has_player()) return;  // the window stays open for another try
    Platform::get().logEventRecord(EventRecord::kRoleCreated);
    enterGame(reply.player());
    // Read only after enterGame has loaded the reply, so that the platform is told the new role's
    // own id, name and level.
    const LocalPlayerDataManager& created = localPlayer();
    Platform::get().createRole(created.GetPlayerId_String(), created.GetPlayerName(),
                               std::to_string(created.GetPlayerLevel()), created.GetPlayerVIP(),
                               int(created.GetPlayerGoldIngot()), created.getArmyName(),
                               created.getRoleCreateTime());
    startPlaying();
}

// In the game

static void onHeartbeat(const SC21004& reply) {
    // The properties are updated before the events, so that reminders are worked out from the new
    // values.
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kLobbyReminders, reply.hasunreadmail(), reply.hassignreward());
    StateManagers::m_pMySelf->LoadHeartbeat(reply);
    if (reply.has_noticeinfo()) {
        pushEvent(EventId::kShowNotice);
        pushEvent(EventId::kShowUrgentNotice);
    }
    pushEvent(EventId::kRemindersChanged);
    // While the TCP setting is off, a heartbeat is also the occasion to try that connection again,
    // so a lost one is retried at the heartbeat's pace.
    if (NetSystem::m_pMySelf && !VariableSystem::m_pMySelf->GetVariable(SettingKey::kTcpConnect))
        NetSystem::m_pMySelf->ReConnectTcp();
    if (reply.reqtype() != 1) return;
    // A window has asked for it and waits.
    pushEvent(EventId::kShowNewFunctions);
    pushEvent(EventId::kRequestFinished);
}

static void onCommand(const SC21006& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
}

static void onBuyEnergy(const SC21016& reply) {
    // The reply brings the new properties and not the gain, so the old energy must be read before
    // they are applied. With 30 before and 90 after, the reward shown is 60.
    int64_t energy = localPlayer().GetPlayerEnergy();
    localPlayer().SetPlayerEnergyBuyTimes(reply.energybuytimes());
    energyPurchases().set(reply.energybuytimes());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    Screen::get().ShowRewards({{GoodsType::Energy, 0, localPlayer().GetPlayerEnergy() - energy}});
    pushEvent(EventId::kEnergyBought);
}

// Keeps nothing: the count, limit, price and amount travel in the event alone, so the window must
// take them from there.
static void onGoldPrices(const SC21020& reply) {
    pushEvent(EventId::kShowBuyGold, reply.buygoldcount(), reply.maxbuygoldcount(), reply.buygoldconsume(),
              reply.goldamount());
}

static void onBuyGold(const SC21022& reply) {
    localPlayer().setPbBuyGold(reply);
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kGoldBought, reply.buygoldcount(), reply.maxbuygoldcount(), reply.buygoldconsume(),
              reply.goldamount(), reply.gaingoldamount());
    pushEvent(EventId::kGoldBoughtReminder);
    pushEvent(EventId::kEquipmentPageChanged);
}

static void onGiftCode(const SC21032& reply) {
    // On failure the window isn't told to close, so the player can correct the code. The rewards
    // are neither loaded nor shown.
    if (reply.responsestate() != SC21032::success) {
        Screen::get().ShowTip(reply.errormsg());
        return;
    }
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowRewards(toGoods(reply.rewards()));
    pushEvent(EventId::kCloseGiftCode);
}

static void onRenamePrice(const SC21034& reply) {
    pushEvent(EventId::kShowRename, reply.ingot());
}

static void onRename(const SC21036& reply) {
    // The name is set after the general properties, so the confirmed new name is what remains when
    // the events go out.
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    localPlayer().SetPlayerName(reply.newname());
    showTip(519);
    pushEvent(EventId::kPlayerRenamed);
    pushEvent(EventId::kCloseRename);
}

// The server has taken note of something. Nobody waits for that.
template <class Reply>
static void onNoted(const Reply&) {}

// Each handler's parameter type tells which packet it is for. A second function takes no reply and
// serves for a request that failed, as with onEntryRefused. The onNoted entries need their type
// spelled out, because the template could stand for any packet.
const PacketFactoryTable kSessionReplies = {
    handledBy<onLoginError>,
    handledBy<onLogin, onEntryRefused>,
    handledBy<onServerList>,
    handledBy<onError>,
    handledBy<onEnterGame, onEntryRefused>,
    handledBy<onRandomName>,
    handledBy<onCreatePlayer>,
    handledQuietly<onHeartbeat>,
    handledBy<onCommand>,
    handledBy<onBuyEnergy>,
    handledBy<onGoldPrices>,
    handledBy<onBuyGold>,
    handledBy<onGiftCode>,
    handledBy<onRenamePrice>,
    handledBy<onRename>,
    handledQuietly<onNoted<SC21012>>,
    handledQuietly<onNoted<SC21014>>,
    handledQuietly<onNoted<SC21018>>,
    handledQuietly<onNoted<SC21030>>,
};
