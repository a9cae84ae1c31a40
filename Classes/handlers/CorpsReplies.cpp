/*
 * Handles the replies about corps: finding, joining and leaving one, its members, and its
 * buildings. Replies are written into corps() and localPlayer() before events tell the windows to
 * open or redraw. Many refusals end in askWhetherMember, which requests the corps again; onCorps
 * then uses the answer to lead a player who is no longer a member out of the hall. That check
 * shares g_isMemberCheck with onCorps, which clears it on reading.
 */
#include "handlers/CorpsMembership.h"
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Places.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"

static bool g_isMemberCheck = false;  // the corps that comes now answers askWhetherMember

// Requests the first page as any visitor would, without opening a window for the answer. The flag
// has to be up before onCorps runs, as that handler decides by it whether to show something. When
// no answer comes, hasCome is false and the flag stays down, so a later ordinary reply isn't
// mistaken for the check.
void askWhetherMember() {
    CS22801 request;
    request.set_pageindex(1);
    sendQuietly(request);
    whenAnswered([](bool hasCome) { g_isMemberCheck = hasCome; });
}

// Lobby and board close when he goes on to another room.
static bool isInHall() {
    // Lobby and board are known by flags in corps(), the three other rooms by whether their window
    // is visible, so both sources have to be asked.
    if (corps().m_bLobbyWindowOpen || corps().m_bBoardWindowOpen) return true;
    for (const char* room : {"CorpsResearchWindow", "CorpsGoldmineWindow", "CorpsDungeonWorldWindow"})
        if (Screen::get().IsWindowVisible(room)) return true;
    return false;
}

// Nothing in the hall answers him any more.
static void leaveHall() {
    // Closes from the pop-ups down to the lobby and opens the list last, so that the list is what
    // remains.
    for (int window : {EventId::kCloseCorpsDungeonPopUp, EventId::kCloseCorpsDungeonChapter,
                       EventId::kCloseCorpsDungeon, EventId::kCloseCorpsGoldmine,
                       EventId::kCloseCorpsBuildings, EventId::kCloseCorpsBoard, EventId::kCloseCorpsLobby})
        pushEvent(window);
    pushEvent(EventId::kShowCorpsList);
}

// The player's corps, or the list of all for who has none

static void onCorps(const SC22802& reply) {
    // Either board may be present, and each is stored by its own overload. For a player without a
    // corps, armygroupboard() gives protobuf's default message, so reading the name from it below
    // is valid.
    if (reply.has_armygroupboard()) corps().UpdateCorpsBroadData(reply.armygroupboard());
    if (reply.has_armygrouplistboard()) corps().UpdateCorpsBroadData(reply.armygrouplistboard());
    // He may have been taken in, or sent away, since he asked the last time.
    localPlayer().setArmyName(reply.armygroupboard().armygroup().name());
    // std::exchange reads and clears the flag in one step, so one check uses up one reply. The
    // data above is stored in either case, but the check opens no corps window for a member.
    // Returning here also leaves kCorpsAskedQuietly untouched for the reply it was set for.
    if (std::exchange(g_isMemberCheck, false)) {
        if (!reply.has_armygroupboard() && isInHall()) leaveHall();
        return;
    }
    // Read first and then reset, so the setting silences a single reply and the next one may open
    // a window again.
    const bool isQuiet = VariableSystem::m_pMySelf->GetVariable(SettingKey::kCorpsAskedQuietly);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCorpsAskedQuietly, false);
    if (isQuiet || answersPoll()) return;
    // With one of these two windows open, the data is kept up to date but nothing is opened over
    // it.
    if (Screen::get().IsWindowVisible("AllFunctionsWindow")) return;
    if (Screen::get().IsWindowVisible("DayMissionsWindow")) return;
    // Indexed by getTheTypeForOpenWindow(), which must stay within 0 to 2: 0 opens the list, 1 the
    // lobby, 2 the board. Reordering the entries would open the wrong window.
    static const int kWindows[] = {EventId::kShowCorpsList, EventId::kShowCorpsLobby,
                                   EventId::kShowCorpsBoard};
    pushEvent(kWindows[corps().getTheTypeForOpenWindow()]);
}

static void enterCorps(const PB_ArmyGroupBoard& board) {
    corps().UpdateCorpsBroadData(board);
    localPlayer().setArmyName(board.armygroup().name());
    pushEvent(EventId::kShowCorpsLobby);
}

// Without a board in the reply, just the changed properties are applied and no window opens.
static void onCreate(const SC22804& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    if (reply.has_armygroupboard()) enterCorps(reply.armygroupboard());
}

// Some corps take in everybody, others want to be asked.
template <class Reply, int appliedEvent>
static void onJoin(const Reply& reply) {
    // A board in the reply means he was taken in at once and goes to the lobby. Otherwise only the
    // id of the corps he applied to is stored, and appliedEvent tells the list: the table passes
    // kCorpsListChanged for one reply type and kShowCorpsList for the other.
    if (reply.has_joinedarmygroupboard()) return enterCorps(reply.joinedarmygroupboard());
    corps().UpdateCorpsBroadData(reply.armygroupid());
    pushEvent(appliedEvent);
}

static void onSearch(const SC22808& reply) {
    // A reply without a list leaves the shown list as it is.
    if (!reply.has_armygrouplistboard()) return;
    corps().UpdateCorpsBroadData(reply.armygrouplistboard());
    pushEvent(EventId::kShowCorpsList);
}

static void onListPage(const SC22820& reply) {
    corps().UpdateCorpsBroadData(reply.armygrouplistboard());
    pushEvent(EventId::kCorpsPageChanged, 2);
}

static void onLeave(const SC22822&) {
    // The name is cleared before the place is entered again, so that nothing there still sees him
    // as a member.
    localPlayer().setArmyName("");
    enter(Place::Corps);
}

static void onCorpsChanged(const SC22854&) {
    enter(Place::Corps);
}

// Members

static void showMembers() {
    // The first argument names the page to redraw: 0 for members, 1 for applicants, 2 for the list
    // of corps, 3 for the log.
    pushEvent(EventId::kCorpsPageChanged, 0);
    pushEvent(EventId::kCloseCorpsPopUp);
}

static void onPostChanged(const SC22810& reply) {
    corps().UpdateCorpsMemberData(reply.member());
    showMembers();
}

static void onMemberRemoved(const SC22812& reply) {
    corps().DelCorpsMemberById(reply.removedarmymemberid());
    showMembers();
}

static void onApplicants(const SC22814& reply) {
    corps().UpdateCorpsApplyRecordData(reply.records());
    pushEvent(EventId::kCorpsPageChanged, 1);
}

static void onApplicantAnswered(const SC22816& reply) {
    corps().UpdateCorpsBroadApplyData(reply);
    pushEvent(EventId::kCorpsPageChanged, 1);
}

static void onRulesSaved(const SC22818& reply) {
    // The sent settings are taken over first, so that a notice or declaration in the reply, as the
    // server returns it, has the last word.
    corps().TakeOverSentConfig();
    if (reply.has_notice()) corps().getCorpsBroad().m_strNotice = reply.notice();
    if (reply.has_declaration()) corps().getCorpsBroad().m_strDeclaration = reply.declaration();
    showMembers();
}

static void onNewLeader(const SC22824& reply) {
    // Two members change at once, the new leader and the player himself. His own entry is written
    // twice: into the member list and into the record kept of himself.
    corps().UpdateCorpsMemberData(reply.newleader());
    corps().UpdateCorpsMemberData(reply.self());
    corps().UpdateMySelfData(reply.self());
    pushEvent(EventId::kCorpsPageChanged, 0);
}

static void onLog(const SC22826& reply) {
    corps().UpdateCorpsLogData(reply.armygrouplogs());
    pushEvent(EventId::kCorpsPageChanged, 3);
}

// Buildings

static void onDonate(const SC22828& reply) {
    // Remembered before the update overwrites it. If the hall goes from level 3 to 4,
    // askWhetherMember is used as a silent refresh: onCorps stores the fresh board before it looks
    // at the membership.
    const int hallLevel = corps().getCorpsBroad().m_nHallLevel;
    corps().UpdateCorpsDonateData(reply);
    if (corps().getCorpsBroad().m_nHallLevel != hallLevel) askWhetherMember();  // it has room for more now
    // Must run before UpdatePlayerProperty, because the gain is worked out from the coins still
    // held. With 100 coins and a new value of 130, gainedAmount gets 100 and 130; after the update
    // it would get 130 twice. The break keeps it to one tip.
    for (const PB_RoleProperty& property : reply.changedroleprop()) {
        if (property.type() != PB_RoleProperty::army_group_coin) continue;
        showTip(439, gainedAmount(localPlayer().GetCorpsCoin(), property.value()));
        break;
    }
    localPlayer().UpdatePlayerProperty(reply.changedroleprop());
    pushEvent(EventId::kShowCorpsPopUp, 4, int(reply.donateroute()));
    pushEvent(EventId::kCorpsBuildingsChanged);
    pushEvent(EventId::kCorpsPageChanged, 0, 13);
}

static void onBuildings(const SC22836& reply) {
    corps().UpdateCorpsResearchData(reply);
    pushEvent(EventId::kShowCorpsBuildings);
}

static void onGoldmine(const SC22830& reply) {
    corps().UpdateCorpsGoldmineData(reply.mineboard());
    pushEvent(EventId::kShowCorpsGoldmine);
}

static void onDig(const SC22832& reply) {
    corps().UpdateCorpsGoldmineData(reply.mineboard());
    // Luck isn't part of the mine board, so it is set separately, after the board has been
    // updated.
    corps().getCorpsGoldmineBoard().m_bLucky = reply.isluckyexp();
    localPlayer().UpdatePlayerProperty(reply.changedroleprop());
    pushEvent(EventId::kCorpsGoldmineChanged);
}

static void onDiggingFinished(const SC22834& reply) {
    // No whole mine board is taken over here as in onDig: the total and the finished flag are
    // written into the stored one, and the argument 1 marks the event as the end of the digging.
    corps().getCorpsGoldmineBoard().m_llTotalAmount = reply.totalexpamount();
    corps().getCorpsGoldmineBoard().m_bFinished = reply.finishexp();
    localPlayer().UpdatePlayerProperty(reply.changedroleprop());
    pushEvent(EventId::kCorpsGoldmineChanged, 1);
}

// The second handler runs on a refusal. onCorps has none on purpose: with askWhetherMember there,
// a refused check would ask again and could go on without end.
const PacketFactoryTable kCorpsReplies = {
    handledBy<onCorps>,
    handledBy<onCreate>,
    handledBy<onJoin<SC22806, EventId::kCorpsListChanged>>,
    handledBy<onSearch>,
    handledBy<onPostChanged, askWhetherMember>,
    handledBy<onMemberRemoved, askWhetherMember>,
    handledBy<onApplicants, askWhetherMember>,
    handledBy<onApplicantAnswered, askWhetherMember>,
    handledBy<onRulesSaved, askWhetherMember>,
    handledBy<onListPage, askWhetherMember>,
    handledBy<onLeave>,
    handledBy<onNewLeader, askWhetherMember>,
    handledBy<onLog, askWhetherMember>,
    handledBy<onDonate, askWhetherMember>,
    handledBy<onGoldmine, askWhetherMember>,
    handledBy<onDig, askWhetherMember>,
    handledBy<onDiggingFinished, askWhetherMember>,
    handledBy<onBuildings, askWhetherMember>,
    handledBy<onCorpsChanged>,
    handledBy<onJoin<SC22856, EventId::kShowCorpsList>>,
};
