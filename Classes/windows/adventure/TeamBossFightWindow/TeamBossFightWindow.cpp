/*
 * Runs the main board of the team boss: the period's heroes, the duel of two teams, two ranking
 * tabs and the last ranking. It is filled from teamBoss(), and kTeamBossChanged runs begin and
 * update again; touches send requests or open pages of the pop-up. A new team gets an entry first:
 * begin hides the board and asks for the team, the pop-up introduces it and reports back through
 * kShowTeamBoss, and stepIn brings the board back. A countdown asks the server for news whenever a
 * match ends or the next one is due.
 */
#include "windows/adventure/TeamBossFightWindow/TeamBossFightWindow.h"

#include "messages/TeamBoss.pb.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/TeamBossEvents.h"
#include "tables/TeamBossTables.h"
#include "ui/AnimationEx.h"
#include "ui/Covered.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "windows/adventure/TeamBossLabels.h"

namespace {

enum TextId { kBonus = 197, kNothing = 212 };
enum Camp { kOwnTeam = 1, kOtherTeam = 2 };
constexpr int kInviting = 1128;  // an effect
constexpr int kTutorial = 53;
constexpr int kNoBonus = 100;
// Longer than the 3.8 seconds after which the pop-up reports the end, so it counts only when that
// report fails to come.
constexpr float kLongestEntry = 8;  // seconds
constexpr int kAskAgainAfter = 5;   // seconds

// What a new team's entry hides.
constexpr const char* kEverything[] = {"pan_rank",       "pan_tittle",    "pan_point",    "pan_teaminfo",
                                       "pan_rewardhero", "pan_hothero",   "pan_teamRank", "pan_personalRank",
                                       "btn_back",       "btn_introduce", "btn_chalange"};
// What appears behind the panels.
constexpr const char* kContributions[] = {"lab_teaminfo_star_jifen", "img_teaminfo_star",
                                          "lab_teaminfo_star1_jifen", "img_teaminfo_star1"};

std::string orNothing(bool isKnown, int64_t number) {
    return isKnown ? std::to_string(number) : langText(kNothing);
}

void openPage(TeamBossPage::Page page) {
    IWindow::PushEvent(EventId::kShowTeamBossPopUp, int(page));
}

// The member pointer says which number counts as points, so members of a team and entries of the
// ranking can feed the same kind of tab. The order stays as it is.
template <class Member>
std::vector<RankTab::Entry> entriesOf(const std::vector<Member>& members, int Member::*points) {
    std::vector<RankTab::Entry> entries;
    for (const Member& member : members)
        entries.push_back({member.m_Role, member.*points});
    return entries;
}

}  // namespace

TeamBossFightWindow::TeamBossFightWindow() : IWindow("TeamBossFightWindow") {
    fillScreen();
    comeBackBy(EventId::kReopenTeamBoss);
    handle({
        // "Animation0" is a new team's entry.
        {EventId::kShowTeamBoss, Loads,
         [this](const Params& params) {
             Show(true);
             // The pop-up sends 2 when it takes over the entry and 1 when it is done. At other
             // times m_isEntering is false and stepIn does nothing, so a plain opening passes
             // through here, too.
             stepIn(params.number(0));
         }},
        {EventId::kReopenTeamBoss, Loads, [this] { Show(true); }},
        {EventId::kTeamBossChanged, WhileOpen,
         [this] {
             // The heroes are set up and the entry is started before the numbers are filled in.
             // update may write to widgets that are hidden for the entry, and they are right when
             // they appear.
             begin();
             update();
         }},
        {EventId::kCloseTeamBoss, WhileOpen, [this] { Destroy(); }},
    });
}

void TeamBossFightWindow::onLoad() {
    // Both are left from the last opening. An entry that was cut short then must not count as
    // running now.
    m_isEntering = false;
    m_pause = {};
    m_header.load(*this);
    m_heroes.load(*this);
    // The numbers and captions occur twice in the layout, once for each position of the tab. The
    // first list is shown while it is pushed in, the second while it is pulled out.
    m_teamRanks.load(*this,
                     {"pan_teamRank",
                      "btn_teamRank_tittle",
                      "img_teamRank_extend",
                      "teamRank_bg_rank",
                      {"lab_teamRank_tittle_num_2", "lab_teamRank_tittle_num_0", "lab_teamRank_tittle_num_1",
                       "lab_teamRank_tittle_1_2", "lab_teamRank_tittle_1_0", "lab_teamRank_tittle_1_1"},
                      {"lab_teamRank_tittle_1", "lab_teamRank_tittle_num"}});
    m_personalRanks.load(*this, {"pan_personalRank",
                                 "btn_personalRank_tittle",
                                 "img_personalRank_extend",
                                 "personalRank_bg_rank",
                                 {"lab_personalRank_myRank_num_0", "lab_personalRank_points_num_0",
                                  "lab_personalRank_myRank_0", "lab_personalRank_points_0"},
                                 {}});
    bindButtons();
    // The parts have to be loaded by now, since both calls fill widgets that load has looked up.
    begin();
    update();
}

void TeamBossFightWindow::bindButtons() {
    bindClick("btn_back", [this] { leave(); });
    bindClick("btn_introduce", [] { openPage(TeamBossPage::Rules); });
    bindClick("btn_chalange", [] {
        send(CS22203());
        GuideSystem::m_pMySelf->Next();
    });
    bindClick("Button_36", [] {
        GuideSystem::m_pMySelf->Next();
        PushEvent(EventId::kShowTeamBossRewards);
    });
    for (const char* name : {"btn_teaminfo_myInfo", "pan_mine_show", "btn_teamRank_myTeamRank"})
        bindClick(name, [this] { lookAtTeam(kOwnTeam); });
    for (const char* name : {"btn_teaminfo_theyInfo", "pan_enemy_show"})
        bindClick(name, [this] { lookAtTeam(kOtherTeam); });

    const auto bindPage = [this](const char* name, TeamBossPage::Page page) {
        bindClick(name, [this, page] {
            GuideSystem::m_pMySelf->Next();
            // The four buttons bound this way share the pause, so touching two of them quickly
            // opens one page. The guide moves on even when the touch is dropped.
            if (m_pause.isRunning()) return;
            m_pause = Countdown(200);
            openPage(page);
        });
    };
    bindPage("btn_teamRank_victoryReward", TeamBossPage::VictoryRewards);
    bindPage("btn_teamRank_rankReward", TeamBossPage::TeamRankRewards);
    bindPage("btn_personalRank_pointsReward", TeamBossPage::ScoreRewards);
    bindPage("btn_personalRank_rankReward", TeamBossPage::ScoreRankRewards);
    bindClick("btn_personalRank_pointRank", [] {
        // Between two activities only the last ranking is there.
        const bool isOver = teamBoss().m_llHeartbeatActivityId == -1;
        // Kept in the shared state because the pop-up reads it when it asks for further pages;
        // otherwise turning a page could switch to the other ranking.
        teamBoss().m_nScoreRankType = isOver ? CS22217::history : CS22217::current;
        CS22217 request;
        request.set_ranktype(CS22217::PB_RankType(teamBoss().m_nScoreRankType));
        request.set_pageindex(0);
        send(request);
    });
}

void TeamBossFightWindow::begin() {
    m_heroes.show(TDataManager<BossPlusData>::m_pMySelf->GetDataByID(teamBoss().GetCurrentPeriodId()));
    // The entry needs a match, for lookAtTeam sends nothing without one. Otherwise the player is
    // invited at once; after an entry endEntry does it.
    if (teamBoss().getShowAnimal() && !teamBoss().IsNoJoinTheMatch())
        introduceTeam();
    else
        invite();
}

void TeamBossFightWindow::update() {
    showState();
    showLastRanking();
    showPersonalRanks();
    showTeamRanks();
    showTeams();
}

void TeamBossFightWindow::showState() {
    const int status = teamBoss().getMatch().m_nStatus;
    const bool hasMatch = !teamBoss().IsNoJoinTheMatch();
    setShown("img_nojoin", !hasMatch);
    // Victory and defeat need a match as well as the status, so that a player who took part in
    // none sees neither of them.
    setShown("img_win", hasMatch && status == TBF_BossActivityMatch::Win);
    setShown("img_fail", hasMatch && status == TBF_BossActivityMatch::Failed);
    // Counts to the end of a running match, and otherwise to the start of the next. At zero the
    // server is asked what has become of it.
    countDown(
        "match", teamBoss().IsRunningOfTheMatch() ? teamBoss().getMatch().m_End : teamBoss().m_NextStart,
        [](int) {}, [this] { askForMatch(); });
}

// The match has ended or the next one begins: the reply opens the window anew, so that nothing may lie over
// it.
void TeamBossFightWindow::askForMatch() {
    // While something covers the window, the question is put off by a second, again and again,
    // until the window is free.
    if (isCovered(widget())) return after(1, [this] { askForMatch(); });
    // Raised before the request goes out, so that it already stands when the reply is handled.
    teamBoss().setUpdateMatchBroad(true);
    send(CS22201());
    waitForReply([this] {
        // The flag comes down first, and the next try raises it again five seconds later.
        teamBoss().setUpdateMatchBroad(false);
        after(kAskAgainAfter, [this] { askForMatch(); });
    });
}

// The duel

void TeamBossFightWindow::showTeams() {
    const TBF_BossActivityTeam &own = teamBoss().getMatch().m_SelfTeam,
                               &other = teamBoss().getMatch().m_EnemyTeam;
    showTeam("mine", "lab_teaminfo_star_jifen", own);
    showTeam("their", "lab_teaminfo_star1_jifen", other);
    placeBefore(*this, "lab_teaminfo_star1_jifen", "img_teaminfo_star1");
    const int64_t sum = own.m_llTeamContribution + other.m_llTeamContribution;
    // Contributions of 300 and 100 give 75. Before anyone has contributed the sum is 0, and the
    // bar stands in the middle instead of dividing by it.
    const double share = sum < 1 ? 50 : double(own.m_llTeamContribution) / double(sum) * 100;
    setPercent("pro_teaminfo_pk", float(share));
    setText("lab_teaminfo_pro", formatText("%d%%", int(share)));
    // Taken from the rounded share, not worked out anew, so the two labels add up to 100:
    // contributions of 2 and 1 read 66% and 34%.
    setText("lab_teaminfo_enemy", formatText("%d%%", 100 - int(share)));
}

void TeamBossFightWindow::showTeam(const std::string& who, const std::string& points,
                                   const TBF_BossActivityTeam& team) {
    const std::string label = "lab_teaminfo_" + who;
    // Without a match there is no team name to show, and the text for nothing stands in its place.
    setFittingText(label + "_name", teamBoss().IsNoJoinTheMatch() ? langText(kNothing) : team.m_strTeamName);
    setText(label + "_info", formatText("%d/%d", team.m_nOnLineNum, team.m_nTotalNum));
    setText(points, team.m_llTeamContribution);
    // Who strikes blow by blow does more, until nobody has struck for some time.
    const bool isOver = team.m_SerialHitEnd.hasEnded();
    // Once the series is over, the addition kept in the team no longer counts: the label returns
    // to 100 and the number of blows to 0.
    setText(label + "_improve_percent", langText(kBonus, isOver ? kNoBonus : team.m_nSerialHitAddition));
    setText(label + "_lianji_num", isOver ? 0 : team.m_nSerialHitNum);
    // When the time is up both teams are drawn again, and isOver then resets the labels without
    // any message from the server.
    showCountdown(label + "_lianji_countdown", team.m_SerialHitEnd, "mm:ss", [this] { showTeams(); });
}

void TeamBossFightWindow::lookAtTeam(int camp) {
    // There is no team to ask for without a match, and no valid match id to send.
    if (teamBoss().IsNoJoinTheMatch()) return;
    teamBoss().m_nTeamInfoCamp = camp;
    CS22213 request;
    request.set_camp(PB_TeamCamp(camp));
    // The list of members is not shown here: the request names the match and the camp, and the
    // members come with the reply.
    request.set_matchid(teamBoss().getMatch().m_nMatchId);
    send(request);
}

// Who stands where

void TeamBossFightWindow::showTeamRanks() {
    const TBF_BossActivityMatch& match = teamBoss().getMatch();
    const bool hasMatch = !teamBoss().IsNoJoinTheMatch();
    // Each number goes to every label that shows it, whichever position the tab is in. So sliding
    // the tab merely switches labels and needs no new data.
    for (const char* name : {"lab_teamRank_myRank_num", "lab_teamRank_tittle_num_2"})
        setText(name, orNothing(hasMatch, match.m_SelfMember.m_nRankInTeam));
    for (const char* name : {"lab_teamRank_gongxian_num", "lab_teamRank_tittle_num_0"})
        setText(name, orNothing(hasMatch, match.m_SelfMember.m_nContributionInTeam));
    for (const char* name : {"lab_teamRank_tittle_num", "lab_teamRank_tittle_num_1"})
        setText(name, orNothing(hasMatch, teamBoss().m_nSerialVictoryNum));
    m_teamRanks.showBest(entriesOf(match.m_vecTopMember, &TBF_BossActivityTeamMember::m_nContributionInTeam));
}

void TeamBossFightWindow::showPersonalRanks() {
    const TBF_BossActivityScoreRankInfo& own = teamBoss().m_SelfScoreRank;
    for (const char* name : {"lab_personalRank_points_num", "lab_personalRank_points_num_0"})
        setText(name, own.m_nScore);
    // A rank of -1 means that the player has none yet, and the text for nothing appears. His
    // points are shown in any case.
    for (const char* name : {"lab_personalRank_myRank_num", "lab_personalRank_myRank_num_0"})
        setText(name, orNothing(own.m_nScoreRank != -1, own.m_nScoreRank));
    m_personalRanks.showBest(
        entriesOf(teamBoss().m_vecTopScoreRank, &TBF_BossActivityScoreRankInfo::m_nScore));
}

void TeamBossFightWindow::showLastRanking() {
    const auto& ranking = teamBoss().m_vecHistoryScoreRank;
    setShown("lab_rank_nothing", ranking.empty());
    const std::pair<const char*, const char*> kPlaces[] = {{"pan_rank_first", "lab_rank_first_name"},
                                                           {"pan_rank_second", "lab_rank_second_name"},
                                                           {"pan_rank_third", "lbl_rank_third_name"}};
    for (size_t i = 0; i < std::size(kPlaces); ++i) {
        const auto& [panel, name] = kPlaces[i];
        // With two names in the last ranking the third place is hidden, and its name is not read
        // from beyond the end.
        setShown(panel, i < ranking.size());
        if (i < ranking.size()) setFittingText(name, ranking[i].m_Role.m_strRoleName);
    }
}

// A new team

// The pop-up with its members does this, step by step. Whatever becomes of it, the player goes on.
void TeamBossFightWindow::introduceTeam() {
    // Set before anything that may lead to stepIn, which ignores every call while it is false.
    m_isEntering = true;
    setMask("mask", true);
    setShown("Label_50", true);
    showEverything(false);
    // The reply brings the own team's members, whom the pop-up needs to introduce them.
    lookAtTeam(kOwnTeam);
    waitForReply([this] { stepIn(1); });
    // A last resort: the board comes back after eight seconds even if nobody reports. If it is
    // back already, m_isEntering is false and the call does nothing.
    after(kLongestEntry, [this] { stepIn(1); });
}

void TeamBossFightWindow::showEverything(bool shown) {
    for (const char* name : kEverything)
        setShown(name, shown);
}

void TeamBossFightWindow::stepIn(int step) {
    if (!m_isEntering) return;
    // The pop-up has taken over, so the waiting label goes; the board stays hidden until step 1.
    if (step == 2) setShown("Label_50", false);
    if (step != 1) return;
    // Cleared first, so that the other calls still on their way cannot start the entry a second
    // time.
    m_isEntering = false;
    setShown("Label_50", false);
    showEverything(true);
    // After the line that shows everything, since the contributions are to stay away until the
    // animation has ended.
    for (const char* name : kContributions)
        setShown(name, false);
    m_heroes.flyIn();
    playAnimation("Animation0", [this] { endEntry(); });
}

void TeamBossFightWindow::endEntry() {
    // Writes the contributions afresh just before they are shown, as they may have changed during
    // the entry.
    showTeams();
    for (const char* name : kContributions)
        setShown(name, true);
    // Not before the entry has played to its end: from now on begin goes straight to the
    // invitation instead of introducing the same team again.
    teamBoss().setShowAnimal(false);
    // The mask has lain over the board since introduceTeam.
    setMask("mask", false);
    invite();
}

void TeamBossFightWindow::invite() {
    addEffectToNode(find("btn_chalange"), kInviting);
    GuideSystem::m_pMySelf->StartGuide(kTutorial);
}

// The way out

void TeamBossFightWindow::leave() {
    // A player who came here through a link goes back along it; the lobby opens for the others.
    // The next window is called before this one closes.
    if (!returnThroughLink()) PushEvent(EventId::kShowLobby);
    PushEvent(EventId::kCloseTeamBoss);
}

void TeamBossFightWindow::onClose() {
    // The window with the period's rewards is opened from here and does not stay behind alone.
    PushEvent(EventId::kCloseTeamBossRewards);
}
