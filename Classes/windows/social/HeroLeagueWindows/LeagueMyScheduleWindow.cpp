/*
 * Shows the player's group and, next to it, the wait for a match, the opponent's line-ups or the
 * results. Which of these it is gets worked out in refresh from the league manager's data, on
 * opening and on each change of the schedule; the window keeps no state of its own. When the
 * countdown ends it asks the server again, and the answer leads back to refresh. A challenge notes
 * the chosen line-up in the manager and then sends the request for the fight.
 */
#include "windows/social/HeroLeagueWindows/LeagueMyScheduleWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "ui/Covered.h"
#include "ui/RewardShowBox.h"
#include "windows/social/ArenaLabels.h"
#include "windows/social/HeroLeagueWindows/LeagueLabels.h"

namespace {

constexpr int kNextMatchAt = 508;
constexpr int kGroupSize = 4, kTeams = 3, kHeroes = 5, kResults = 3;

const std::string kRank = "leaguemyschedule/team/myrank";
const std::string kMember = "leaguemyschedule/team/hero/";
const std::string kMatch = "leaguemyschedule/match/";
const std::string kTeam = kMatch + "team/ing/";
const std::string kResult = kMatch + "team/end/";

// Each stage with its words over the countdown, and over the results when the player's group is through.
struct StageMark {
    HeroLeagueDataManager::Stage stage;
    const char* waiting;
    const char* ended;
};
// Signing up has no results, so its last entry is null, which showResults tests for.
const StageMark kStageMarks[] = {
    {HeroLeagueDataManager::SignUp, "leaguemyschedule/match/ready/4", nullptr},
    {HeroLeagueDataManager::Preliminaries, "leaguemyschedule/match/ready/1", "leaguemyschedule/match/end/0"},
    {HeroLeagueDataManager::Top16, "leaguemyschedule/match/ready/2", "leaguemyschedule/match/end/2"},
    {HeroLeagueDataManager::Finals, "leaguemyschedule/match/ready/3", "leaguemyschedule/match/end/3"},
};

// The opponent of the last match is still known, but comes without line-ups.
const GroupData::PlayerData* opponentOfNow() {
    const GroupData::PlayerData* opponent = league().m_group.GetDataById(league().m_llOpponentId);
    return opponent && !opponent->m_mapFormation.empty() ? opponent : nullptr;
}

void challenge(int formationType) {
    // The request goes out with no field set, so the chosen line-up is recorded here, before it is
    // sent.
    league().m_nCurrentFormation = formationType;
    send(CS24413());
}

}  // namespace

LeagueMyScheduleWindow::LeagueMyScheduleWindow() : LeaguePage("LeagueMyScheduleWindow") {
    handle({
        {EventId::kLeagueScheduleChanged, Opens, [this] { refresh(); }},
        {EventId::kCloseLeagueSchedule, WhileOpen, [this] { Destroy(); }},
    });
}

void LeagueMyScheduleWindow::onLoad() {
    LeaguePage::onLoad();
    bindClick(kMatch + "info/formation", [] { PushEvent(EventId::kShowLeagueFormation); });
    // What the last fight has brought
    if (league().m_vecBattleReward.empty()) return;
    // The exchange empties the manager's list, so the rewards of one fight are shown once and not
    // at each loading.
    const std::vector<GoodsItem> rewards = std::exchange(league().m_vecBattleReward, {});
    RewardShowBox::DoModalLeague(
        rewards, league().m_bLastBattleWon ? RewardShowBox::LeagueWon : RewardShowBox::LeagueLost);
}

void LeagueMyScheduleWindow::refresh() {
    showGroup();
    // Between two matches some have been met already, and the next one waits.
    const std::vector<int64_t>& met = league().m_vecOpponentMet;
    // An opponent who is already among those met is the one of the last match, so he does not
    // count as the next.
    const bool isNextKnown =
        opponentOfNow() && std::find(met.begin(), met.end(), league().m_llOpponentId) == met.end();
    const bool isCounting = league().m_StartMatchCountdown.isRunning();
    // Counts the player himself as well: in a group of four with two met, 2 + 1 < 4 and another
    // match is due. With three met, 3 + 1 < 4 fails, and a countdown that still runs does not hold
    // back the results.
    const bool isNextDue = isCounting && met.size() + 1 < league().m_group.m_vecPlayer.size();
    // As long as nobody has been met there is nothing to list, so the results stay away whatever
    // the other two values are.
    const bool isOver = !met.empty() && !isNextKnown && !isNextDue;
    const bool isWaiting = !isOver && isCounting;
    setShown(kMatch + "team/ing", !isOver);
    setShown(kMatch + "team/end", isOver);
    // The countdown stays visible next to the results while it runs; just its background is tied
    // to waiting.
    setShown(kMatch + "ready", isCounting);
    setShown(kMatch + "ready/bg", isWaiting);
    setShown(kMatch + "info/formation", league().m_bEmbattleable);
    setShown(kMatch + "info/formation/ban", !league().m_bEmbattleable);
    setShown(kMatch + "info/formation/tishi",
             league().isHeroEquipNeedDoSomeThing_HeroLeague() || spars().IsHaveTip_League());
    showWait();
    if (isOver)
        showResults();
    else
        showOpponent();
}

// Until the groups are drawn, the player knows only his own rank.
void LeagueMyScheduleWindow::showGroup() {
    const std::vector<GroupData::PlayerData>& group = league().m_group.m_vecPlayer;
    const bool isDrawn = group.size() > 1;
    setShown("leaguemyschedule/team/des/noteam", !isDrawn);
    const int64_t ownId = localPlayer().GetPlayerId();
    const GroupData::PlayerData* own = league().m_group.GetDataById(ownId);
    // The player may be missing from the group; rank 0 then leaves the number blank and shows the
    // sign for no rank.
    const int rank = own ? own->m_nLeagueRank : 0;
    setText(kRank, rank > 0 ? std::to_string(rank) : "");
    setShown(kRank, true);
    setShown(kRank + "/null", rank <= 0);

    for (int i = 0; i < kGroupSize; ++i) {
        const Form row = part(numbered(kMember, i));
        const bool isTaken = isDrawn && i < int(group.size());
        // Hides the rows left over in a group of fewer than four, and all four rows while the
        // groups are not drawn, even if the player's own entry is there.
        row.widget()->setVisible(isTaken);
        if (!isTaken) continue;
        const GroupData::PlayerData& player = group[size_t(i)];
        row.widget()->setBright(player.m_llRoleId != ownId);
        row.setFittingText(kMember + "name", player.m_strRoleName);
        row.setText(kMember + "damage", player.m_llDamage);
        row.setText(kMember + "score", player.m_nScore);
        // The id is copied, since the group may have been replaced by the time of the tap.
        row.bindClick(kMember + "info", [id = player.m_llRoleId] { askForLeagueTeams(id); });
    }
}

// The server is asked again when the time is over: then the opponent is known.
void LeagueMyScheduleWindow::showWait() {
    // The start is kept in milliseconds, while the date is worked out from seconds.
    const std::tm start = TimeSystem::GetLocalDateBySecond(league().m_llStartMatchTime / 1000);
    setText(kMatch + "ready", langText(kNextMatchAt, start.tm_hour, start.tm_min));
    for (const StageMark& mark : kStageMarks)
        setShown(mark.waiting, mark.stage == league().m_eStage);
    showCountdown(kMatch + "ready/time", league().m_StartMatchCountdown, "hh:mm:ss",
                  [this] { askForOpponent(); });
}

// The answer closes what lies over this window, such as the line-ups: they are left in peace.
void LeagueMyScheduleWindow::askForOpponent() {
    constexpr float kLookAgainAfter = 1;
    if (league().m_StartMatchCountdown.isRunning()) return;  // it has been asked for meanwhile
    // Tries again every second while something lies over the window. Each try begins with the test
    // above, so it ends by itself once a new countdown runs.
    if (isCovered(widget())) return after(kLookAgainAfter, [this] { askForOpponent(); });
    send(CS24403());
}

void LeagueMyScheduleWindow::showOpponent() {
    const bool isWaiting = league().m_StartMatchCountdown.isRunning();
    // While the countdown runs, even an opponent who is already known is treated as none, and his
    // line-ups stay hidden.
    const GroupData::PlayerData* opponent = isWaiting ? nullptr : opponentOfNow();
    setFittingText(kMatch + "info/vs", opponent ? opponent->m_strRoleName : "");
    setShown(kMatch + "info/vs/null", !opponent);
    setShown(kMatch + "ing", opponent);
    for (int i = 0; i < kTeams; ++i)
        showTeam(i, opponent);
}

// The line-ups are fought in their order, so the next one is the first without a result.
void LeagueMyScheduleWindow::showTeam(int team, const GroupData::PlayerData* opponent) {
    const Form row = part(numbered(kTeam, team));
    const int formationType = FormationType::League1 + team;
    // An opponent may lack one of the three line-ups. The count also guards the at() below, which
    // throws for a missing key.
    const bool isThere = opponent && opponent->m_mapFormation.count(formationType);
    row.widget()->setVisible(isThere);
    if (!isThere) return;

    const FormationData& formation = opponent->m_mapFormation.at(formationType);
    row.setText(kTeam + "hero/power", formation.m_llFighting);
    for (int place = 0; place < kHeroes; ++place) {
        engine::Widget* face = row.find(numbered(kTeam + "hero/", place));
        // The window is refreshed many times over the same widgets, so the earlier face has to go,
        // even where no hero follows.
        face->removeAllChildren();
        if (place < int(formation.m_vecHero.size()))
            showHeroFace(face, formation.m_vecHero[size_t(place)], WidgetItemIconEx::Small)->setPosition({});
    }
    const std::vector<bool>& records = opponent->m_vecBattleRecord;
    const bool isFought = team < int(records.size());
    row.setShown(kTeam + "hero/win", isFought && records[size_t(team)]);
    row.setShown(kTeam + "hero/lose", isFought && !records[size_t(team)]);
    // With one record, a win, row 0 shows the win, row 1 the challenge button and row 2 neither.
    // With three records no row has the button.
    row.setShown(kTeam + "hero/challenge", team == int(records.size()));
    row.bindClick(kTeam + "hero/challenge", [formationType] { challenge(formationType); });
}

void LeagueMyScheduleWindow::showResults() {
    // Hidden by number and not through kStageMarks, because mark 1 is not in that table. The marks
    // of an earlier stage go as well.
    for (int mark = 0; mark < 4; ++mark)
        setShown(numbered(kMatch + "end/", mark), false);
    for (const StageMark& mark : kStageMarks)
        if (mark.ended && mark.stage == league().m_eStage) setShown(mark.ended, true);

    const auto showSide = [](const Form& row, const char* side, const GroupData::PlayerData& player) {
        row.setFittingText(kResult + "name/" + side, player.m_strRoleName);
        showPlayerFace(row.find(kResult + "icon/" + side), player.m_nRoleType, player.m_nAwakeLevel);
    };
    const int64_t ownId = localPlayer().GetPlayerId();
    const GroupData::PlayerData* own = league().m_group.GetDataById(ownId);
    int shown = 0;
    for (int64_t id : league().m_vecOpponentMet) {
        const GroupData::PlayerData* rival = id == ownId ? nullptr : league().m_group.GetDataById(id);
        // Skipped entries do not advance the row, so the results stand without gaps. Opponents
        // beyond the third row are left out.
        if (!own || !rival || shown == kResults) continue;
        const Form row = part(numbered(kResult, shown++));
        row.widget()->setVisible(true);
        showSide(row, "my", *own);
        showSide(row, "rival", *rival);
        // The score and the signs below are read from the rival's entry; the player's own gives
        // just his name and face.
        row.setText(kResult + "score",
                    std::to_string(rival->m_nVictories) + " : " + std::to_string(rival->m_nLosses));
        row.setShown(kResult + "win", rival->m_eResult == GroupData::Won);
        row.setShown(kResult + "lose", rival->m_eResult == GroupData::Lost);
    }
    // Rows without a match are hidden, as they may still show one from an earlier refresh.
    for (; shown < kResults; ++shown)
        setShown(numbered(kResult, shown), false);
}
