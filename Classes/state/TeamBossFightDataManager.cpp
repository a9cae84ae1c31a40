/*
 * Turns the server's replies about the team boss fight into the records that windows read, and
 * looks up its reward tables. A match board replaces the match and a boss board the list of
 * bosses; rankings and results then change or remove single bosses, found by battle id. Heartbeats
 * carry ids, not the match itself, so they and the match board share a section id and a flag that
 * decide whether countdowns go on. Many table lookups depend on the current period, which is
 * worked out from the match, so a new match board can change their answers.
 */
#include "state/TeamBossFightDataManager.h"

#include "messages/Session.pb.h"
#include "messages/TeamBoss.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "tables/TeamBossTables.h"

using google::protobuf::RepeatedPtrField;

// The messages as the windows read them

static TBF_BossActivityScoreRankInfo toRecord(const PB_BossActivityScoreRankInfo& message) {
    // The values stand in the order of the struct's fields, here and in the other braced records:
    // a field moved there has to move here too.
    return {message.score(), message.scorerank(), TBF_RoleInfo(message.cachedroleinfo())};
}

static TBF_BossActivityTeamMember toRecord(const PB_BossActivityTeamMember& message) {
    return {TBF_RoleInfo(message.cachedroleinfo()), message.contributioninteam(), message.rankinteam()};
}

static TBF_BossActivityTeamMemberOnBoss toRecord(const PB_BossActivityTeamMemberOnBoss& message) {
    return {message.camp(), TBF_RoleInfo(message.cachedroleinfo()), message.dps(), message.rank()};
}

// The record type follows from the toRecord overload that fits the message. messages[0] stands
// only inside decltype and is never evaluated, so an empty list is fine and gives an empty vector.
template <class Message>
static auto toRecords(const RepeatedPtrField<Message>& messages) {
    std::vector<decltype(toRecord(messages[0]))> records;
    for (const Message& message : messages)
        records.push_back(toRecord(message));
    return records;
}

// For countdowns whose end makes a window ask for the next board. The server's 0 is no end: asking again and
// again would bring it again and again.
static Countdown untilChange(int64_t seconds) {
    return seconds > 0 ? Countdown::ofSeconds(seconds) : Countdown();
}

// A match that has no second left and is still on ends any moment: it is asked for again after so many.
constexpr int kLastMoments = 5;

static TBF_BossActivityTeam toTeam(const PB_BossActivityTeam& message) {
    return {message.teamid(),
            message.teamname(),
            message.teamcontribution(),
            message.onlinenum(),
            message.totalnum(),
            message.serialhitnum(),
            message.serialhitaddition(),
            Countdown::ofSeconds(message.serialhitendtime())};
}

static TBF_BossActivityMatch toMatch(const PB_BossActivityMatch& message) {
    TBF_BossActivityMatch match;
    match.m_nMatchId = message.matchid();
    match.m_nActivityId = message.activityid();
    match.m_nActivityTemplateId = message.activitytemplateid();
    match.m_nActivitySectionId = message.activitysectionid();
    match.m_nStatus = message.status();
    // During with 90 seconds gives 90, During with 0 gives kLastMoments, and Win with 0 gives a
    // default Countdown. Without the first case a match just about to end would have no countdown
    // that leads to the next request.
    match.m_End = message.status() == TBF_BossActivityMatch::During && message.endtime() == 0
                      ? Countdown::ofSeconds(kLastMoments)
                      : untilChange(message.endtime());
    match.m_SelfTeam = toTeam(message.selfteam());
    match.m_EnemyTeam = toTeam(message.enemyteam());
    match.m_SelfMember = toRecord(message.selfteammember());
    match.m_vecTopMember = toRecords(message.selfteamtopmembers());
    return match;
}

// Between matches only the activity is known. The names stand where a window forgets to ask.
static TBF_BossActivityMatch noMatch(const PB_BossActivityMatchBoard& board) {
    TBF_BossActivityMatch match;
    // This is the value that IsNoJoinTheMatch looks for; it also keeps IsRunningOfTheMatch false
    // whatever the status is.
    match.m_nMatchId = -1;
    match.m_nActivityId = board.activityid();
    match.m_nActivityTemplateId = board.activitytemplateid();
    match.m_nActivitySectionId = board.activitysectionid();
    match.m_SelfTeam.m_strTeamName = "aaaaa";
    match.m_EnemyTeam.m_strTeamName = "bbbbbb";
    match.m_SelfTeam.m_SerialHitEnd = match.m_EnemyTeam.m_SerialHitEnd = Countdown(0);  // no bonus any more
    return match;
}

// What a damage ranking refreshes as well.
static void updateMonster(TBF_BossActivityMonster& monster, const PB_BossActivityMonster& message) {
    // Battle points, the exclusive time and the ranking fields are left alone: toMonster or
    // updateTeamBossFightDpsRankInfo sets them, and a refresh must not wipe them.
    monster.m_nBattleId = message.battleid();
    monster.m_nLivingStatus = message.livingstatus();
    monster.m_nStatus = message.status();
    monster.m_End = Countdown::ofSeconds(message.endtime());
    monster.m_nMonsterTemplateId = message.monstertemplateid();
    monster.m_llCurHp = message.curhp();
    monster.m_vecTopMember = toRecords(message.topmembers());
}

static TBF_BossActivityMonster toMonster(const PB_BossActivityMonster& message) {
    TBF_BossActivityMonster monster;
    updateMonster(monster, message);
    monster.m_nBattlePoint = message.battlepoint();
    // Reads the status that updateMonster has just set, so that call comes first. The message
    // counts milliseconds and the division drops the rest: 2500 becomes 2 seconds. A boss whose
    // reward is waiting keeps the default countdown.
    if (monster.m_nStatus != TBF_BossActivityMonster::HasReward)
        monster.m_Exclusive = Countdown::ofSeconds(message.exclusivecountdown() / 1000);
    return monster;
}

// The match

bool TeamBossFightDataManager::IsRunningOfTheMatch() const {
    return !IsNoJoinTheMatch() && m_match.m_nStatus == TBF_BossActivityMatch::During;
}

// Replaces all that is known of the match and raises m_bHasNewBoard, so that the next heartbeat
// leaves these fresh countdowns alone even when it names another section.
void TeamBossFightDataManager::updateTeamBossFigthMatchBoard(const PB_BossActivityMatchBoard& board) {
    localPlayer().UpdatePlayerProperty(board.changedproperties());
    setShowAnimal(board.newteam() != 0);
    m_bInMatch = board.has_match();
    m_bHasNewBoard = true;
    m_match = m_bInMatch ? toMatch(board.match()) : noMatch(board);
    // The count comes with the board and not with the match message, so it is set after m_match
    // was replaced; any earlier it would be lost.
    m_match.m_nBuyBpTimes = board.buybptimes();
    m_NextStart = untilChange(board.nextstarttime());
    m_nSerialVictoryNum = board.serialvictorynum();
    m_SelfScoreRank = toRecord(board.selfscorerankinfo());
    m_vecTopScoreRank = toRecords(board.topscorerankinfos());
    m_vecHistoryScoreRank = toRecords(board.historyscorerankinfos());
}

void TeamBossFightDataManager::updateScoreRankInfo(const SC22218& reply) {
    m_ScoreRankPage = {reply.pageindex(), reply.maxpage(), reply.rank(), toRecords(reply.members())};
}

void TeamBossFightDataManager::updateTeamRankInfo(const SC22214& reply) {
    m_TeamPage = {reply.teamname(), reply.rank(), reply.onlinenum(), reply.totalnum(),
                  toRecords(reply.members())};
}

void TeamBossFightDataManager::LoadHeartbeat(const SC21004& reply) {
    const PB_BossActivityInfo& info = reply.bossactivityinfo();
    m_llHeartbeatActivityId = info.curactivityid();
    bool hasActivity = info.curactivityid() != -1 && info.curactivityid() != 0;
    m_bActivityOpen = hasActivity || info.nextactivityid() != 1;
    // A match board sets this flag too, from has_match; whichever reply came last decides.
    m_bInMatch = m_bActivityOpen && info.curactivitysectionid() >= 1;
    setSendBeatHeart(false);
    if (reply.has_bossactivityinfo()) {
        // Times that a board has told since the last heartbeat are those of this very section: they go on.
        // Others have ended, and the next board is asked for. It also brings the numbers: these are ids.
        if (m_llSectionId != info.curactivitysectionid() && !m_bHasNewBoard)
            m_NextStart = m_match.m_End = m_BoardMatchEnd = Countdown(0);
        // Stored only after the comparison above, which needs the old id. If 7 was kept and 8
        // comes without a board in between, the three countdowns are set to zero; with a board
        // they stay. Either way 8 is kept and the flag falls, so the next change needs a board of
        // its own.
        setCurrentSessionId(info.curactivitysectionid());
        m_bHasNewBoard = false;
    }
    m_llNextMonsterStartTime = reply.nextmonsterstarttime();
    m_llNextMonsterEndTime = reply.nextmonsterendtime();
}

// The board

template <class Monsters>
static auto findMonster(Monsters& monsters, int battleId) {
    // A template, so that the const GetMonster and the methods that change a boss share one
    // search. An unknown id gives end(), which callers must check before they use the result.
    return std::find_if(monsters.begin(), monsters.end(),
                        [battleId](const auto& monster) { return monster.m_nBattleId == battleId; });
}

// The pointer holds only until the list changes: a new boss board clears it, and updatePopWindow
// erases from it. Keep the battle id instead and ask again.
const TBF_BossActivityMonster* TeamBossFightDataManager::GetMonster(int battleId) const {
    auto monster = findMonster(m_vecMonster, battleId);
    return monster == m_vecMonster.end() ? nullptr : &*monster;
}

void TeamBossFightDataManager::updateTeamBossFigthBossBoard(const PB_BossActivityMonsterBoard& board) {
    localPlayer().UpdatePlayerProperty(board.changedproperties());
    // The list is made anew below, which settles the mark that updatePopWindow left for a boss it
    // took off.
    setRewardRefresh(false);
    m_BoardMatchEnd = Countdown::ofSeconds(board.matchendtime());
    m_AutoRefresh = Countdown::ofSeconds(board.autorefreshtime());
    m_nRefreshGoldIngot = board.refreshgoldingot();
    // Nothing is carried over from the old bosses, so rank, finder and ranking members are empty
    // until the next ranking reply.
    m_vecMonster.clear();
    for (const PB_BossActivityMonster& monster : board.monster())
        m_vecMonster.push_back(toMonster(monster));
    // Bosses whose exclusive time is running go first, and both groups keep the server's order: of
    // A, B and C with only C exclusive comes C, A, B. The order is set here once, so a boss whose
    // time runs out later keeps its place until the next board.
    std::stable_partition(
        m_vecMonster.begin(), m_vecMonster.end(),
        [](const TBF_BossActivityMonster& monster) { return monster.m_Exclusive.isRunning(); });
}

void TeamBossFightDataManager::updateTeamBossFightDpsRankInfo(const SC22216& reply) {
    // The player may have chosen another boss meanwhile.
    int battleId = reply.has_refreshedmonster() ? reply.refreshedmonster().battleid() : m_nSelectedBattleId;
    auto monster = findMonster(m_vecMonster, battleId);
    // A new board or updatePopWindow may have removed the boss while the reply was on its way; its
    // ranking is then dropped.
    if (monster == m_vecMonster.end()) return;
    // A reply without the monster changes only the ranking fields, and the boss keeps its hit
    // points and times.
    if (reply.has_refreshedmonster()) updateMonster(*monster, reply.refreshedmonster());
    monster->m_nRank = reply.rank();
    monster->m_strFinderName = reply.findername();
    monster->m_vecRankMember = toRecords(reply.members());
}

// Goes by m_nBattleId and not by m_nSelectedBattleId, which is for rankings and rewards. Battle id
// and points must be set before. A quick battle has its own message, which carries no points since
// the choice itself says how many.
void TeamBossFightDataManager::AskForBattle() const {
    if (m_nSelectedBattlePoint == kQuickBattle) {
        CS22425 quickBattle;
        quickBattle.set_battleid(m_nBattleId);
        return send(quickBattle);
    }
    CS22205 battle;
    battle.set_battleid(m_nBattleId);
    battle.set_bp(m_nSelectedBattlePoint);
    send(battle);
}

// Results

static int scoreOf(const RepeatedPtrField<PB_Reward>& rewards) {
    // Only the first reward counts as the score. -1 keeps "no reward" apart from a score of 0.
    return rewards.empty() ? -1 : rewards[0].amount();
}

int TeamBossFightDataManager::updatePopWindow(const SC22212& reply) {
    // m_nMonsterTemplateId, the monster of the battle, is filled in for now; it stays if the boss
    // is no longer on the board.
    m_BossResult = {reply.rank(),
                    scoreOf(reply.rankrewards()),
                    scoreOf(reply.killrewards()),
                    scoreOf(reply.joinrewards()),
                    toGoods(reply.acceptrewards()),
                    m_nMonsterTemplateId};
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    auto monster = findMonster(m_vecMonster, m_nSelectedBattleId);
    if (monster != m_vecMonster.end()) {
        // Read before the erase, after which the iterator is no longer valid.
        m_BossResult.m_nMonsterTemplateId = monster->m_nMonsterTemplateId;
        m_vecMonster.erase(monster);
    }
    setRewardRefresh(true);

    // Rewards of all three kinds give JoinKillAndRank, and kill rewards with either other kind
    // missing give JoinAndKill. Without kill rewards the rank alone decides between JoinAndRank
    // and Join.
    bool hasRank = !reply.rankrewards().empty();
    if (!reply.killrewards().empty())
        return hasRank && !reply.joinrewards().empty() ? TeamBossPage::JoinKillAndRank
                                                       : TeamBossPage::JoinAndKill;
    return hasRank ? TeamBossPage::JoinAndRank : TeamBossPage::Join;
}

void TeamBossFightDataManager::updateTeamBossFightReachScoreReward(
    const RepeatedPtrField<PB_ReachScoreNotify>& rewards) {
    if (rewards.empty()) return;  // others may still wait to be shown
    // A list that isn't empty replaces what still waits; it is not added to it.
    m_queReachScore.clear();
    for (const PB_ReachScoreNotify& reward : rewards) {
        m_queReachScore.push_back({reward.reachscore(), toGoods(reward.reachscorerewards())});
        // Keeps the own score in step without a new match board, which GetNextBigReward relies on.
        // It never falls: 500 with notices for 300 and 600 ends at 600.
        m_SelfScoreRank.m_nScore = std::max(m_SelfScoreRank.m_nScore, reward.reachscore());
    }
}

TeamBossFightDataManager::ReachScoreReward TeamBossFightDataManager::GetReachScoreReward() {
    if (m_queReachScore.empty()) return {};
    // Moved out first, because pop_front destroys the element.
    ReachScoreReward reward = std::move(m_queReachScore.front());
    m_queReachScore.pop_front();
    return reward;
}

// Tables

int TeamBossFightDataManager::GetCurrentPeriodId() const {
    unsigned int periods = TDataManager<BossPlusData>::m_pMySelf->GetDataNumber();
    if (periods == 0) return 0;
    // With 4 rows, activity 6 gives period 2. Activity 8 leaves 0, which is no period: then the
    // template id is taken, or 4, the last one, if that is 0 too. No rows at all were dealt with
    // above, as the remainder needs a divisor.
    unsigned int period = unsigned(m_match.m_nActivityId) % periods;
    if (period != 0) return int(period);
    return m_match.m_nActivityTemplateId != 0 ? m_match.m_nActivityTemplateId : int(periods);
}

// The rows for which this holds, by ids.
template <class Row, class Condition>
static std::vector<const Row*> rowsWhere(Condition holds) {
    // Each call walks the whole table and keeps its order. Positions given to at() and every
    // "first row" below depend on that order.
    std::vector<const Row*> rows;
    const auto& table = *TDataManager<Row>::m_pMySelf;
    for (unsigned int i = 0; i < table.GetDataNumber(); i++)
        if (holds(*table.GetDataByIndex(i))) rows.push_back(table.GetDataByIndex(i));
    return rows;
}

template <class Row>
static std::vector<const Row*> rowsOfPeriod(int period) {
    return rowsWhere<Row>([period](const Row& row) { return row.m_nPeriodId == period; });
}

template <class Row>
static const Row* at(const std::vector<const Row*>& rows, int position) {
    // A negative position gives null as well. The vector may be a temporary of the caller, since
    // the answer is a pointer to the row and not into the vector.
    return position >= 0 && position < int(rows.size()) ? rows[position] : nullptr;
}

template <class Row>
static std::vector<const Row*> rowsOfMonster(int monsterTemplateId) {
    const auto& fights = teamBoss();
    int monster = monsterTemplateId == -1 ? fights.m_nMonsterTemplateId : monsterTemplateId;
    // The period is worked out once, when the lambda is made, and not again for each row.
    return rowsWhere<Row>([monster, period = fights.GetCurrentPeriodId()](const Row& row) {
        return row.m_nPeriodId == period && row.m_nMonsterId == monster;
    });
}

static const BossMonsterRewardData* rewardsOf(int monsterTemplateId) {
    // If several rows fit, the first one counts; null means that this period has none for the
    // monster.
    return at(rowsOfMonster<BossMonsterRewardData>(monsterTemplateId), 0);
}

static int scoreOf(const std::vector<GoodsItem>& rewards) {
    // The same rule as for the rewards in messages: the first item's amount is the score, and -1
    // means there is none.
    return rewards.empty() ? -1 : int(rewards[0].m_llAmount);
}

int TeamBossFightDataManager::GetScoreForKillReward(int monsterTemplateId) const {
    const BossMonsterRewardData* rewards = rewardsOf(monsterTemplateId);
    // -1 has two causes here: no row for the monster, or a row without kill rewards.
    return rewards ? scoreOf(rewards->m_vecKillReward) : -1;
}

int TeamBossFightDataManager::GetScoreForEndReward(int monsterTemplateId) const {
    const BossMonsterRewardData* rewards = rewardsOf(monsterTemplateId);
    return rewards ? scoreOf(rewards->m_vecEndReward) : -1;
}

int TeamBossFightDataManager::GetBossRankScoreByMonsterAndRank(int monsterTemplateId, int rank) const {
    // The first row with this rank ends the search, even if it has no rewards and so gives -1.
    for (const auto* row : rowsOfMonster<BossMonsterRankRewardData>(monsterTemplateId))
        if (row->m_nRank == rank) return scoreOf(row->m_vecReward);
    return -1;
}

int TeamBossFightDataManager::GetBattleRewardByBattlePointAndTemplateId(int battlePoint,
                                                                        int monsterTemplateId) const {
    const BossMonsterRewardData* rewards = rewardsOf(monsterTemplateId);
    if (!rewards) return -1;
    // -1 as battle points means those chosen for the battle, just as -1 as monster means the
    // battle's own. Numbers without a column of rewards, such as 2, give -1.
    switch (battlePoint == -1 ? m_nSelectedBattlePoint : battlePoint) {
        case 1:
            return scoreOf(rewards->m_vecReward1);
        case 3:
            return scoreOf(rewards->m_vecReward3);
        case kQuickBattle:
            return scoreOf(rewards->m_vecReward4);
        default:
            return -1;
    }
}

std::string TeamBossFightDataManager::GetMonsterIconPathByTemplateId(int monsterTemplateId) const {
    const BossMonsterRewardData* rewards = rewardsOf(monsterTemplateId);
    return rewards ? rewards->m_strIcon : "";
}

std::vector<GoodsItem> TeamBossFightDataManager::GetBossRewardPreview(int monsterTemplateId) const {
    const BossMonsterRewardData* rewards = rewardsOf(monsterTemplateId);
    return rewards ? rewards->m_vecPreview : std::vector<GoodsItem>();
}

std::vector<GoodsItem> TeamBossFightDataManager::GetRewardVecForCompleteTimes(int wins) const {
    std::vector<GoodsItem> rewards;
    // Rows with the same number of wins are not exclusive: the rewards of all of them are joined
    // in table order.
    for (const auto* row : rowsOfPeriod<BossTeamWinRewardData>(GetCurrentPeriodId()))
        if (row->m_nWins == wins)
            rewards.insert(rewards.end(), row->m_vecReward.begin(), row->m_vecReward.end());
    return rewards;
}

int TeamBossFightDataManager::GetRewardMaxCountForCompleteTimes() const {
    // This is the number of rows, not the highest number of wins.
    return int(rowsOfPeriod<BossTeamWinRewardData>(GetCurrentPeriodId()).size());
}

// Positions from 0 to one less than this have a row in GetScoreRankDataByPos. Both ask for the
// current period anew, so a count taken before a match board may no longer fit after it. The two
// pairs below work alike.
int TeamBossFightDataManager::GetScoreRankMaxCount() const {
    return int(rowsOfPeriod<BossScoreRankRewardData>(GetCurrentPeriodId()).size());
}

const BossScoreRankRewardData* TeamBossFightDataManager::GetScoreRankDataByPos(int position) const {
    return at(rowsOfPeriod<BossScoreRankRewardData>(GetCurrentPeriodId()), position);
}

int TeamBossFightDataManager::GetScoreRewardMaxCount() const {
    return int(rowsOfPeriod<BossScoreRewardData>(GetCurrentPeriodId()).size());
}

const BossScoreRewardData* TeamBossFightDataManager::GetScoreRewardDataByPos(int position) const {
    return at(rowsOfPeriod<BossScoreRewardData>(GetCurrentPeriodId()), position);
}

int TeamBossFightDataManager::GetTeamRankRewardMaxCount() const {
    return int(rowsOfPeriod<BossTeamRankRewardData>(GetCurrentPeriodId()).size());
}

const BossTeamRankRewardData* TeamBossFightDataManager::GetTeamRankRewardDataByPos(int position) const {
    return at(rowsOfPeriod<BossTeamRankRewardData>(GetCurrentPeriodId()), position);
}

// Of all periods: the big ones are the same in each.
TeamBossFightDataManager::BigReward TeamBossFightDataManager::GetNextBigReward() const {
    // At a score of 500, big rewards at 300, 500 and 800 give 800: one at the very score counts as
    // reached. The first fitting row is taken, so it is the nearest only while the table's scores
    // rise. Rows without rewards are left out because the first reward is read below.
    auto ahead = rowsWhere<BossScoreRewardData>([score = m_SelfScoreRank.m_nScore](const auto& row) {
        return row.m_nBigReward == 1 && row.m_nScore > score && !row.m_vecReward.empty();
    });
    return ahead.empty() ? BigReward() : BigReward{ahead[0]->m_nScore, ahead[0]->m_vecReward[0]};
}

static const BossMapData* findMap(const std::string& map) {
    // The name must match exactly, and the first row with it counts.
    return at(rowsWhere<BossMapData>([&map](const BossMapData& row) { return row.m_strMap == map; }), 0);
}

engine::Vec2 TeamBossFightDataManager::GetMonsterPositionByMapName(const std::string& map) {
    const BossMapData* row = findMap(map);
    // An unknown map gives a default position, which a caller can't tell from a row that holds the
    // same one.
    return row ? row->m_MonsterPosition : engine::Vec2();
}

std::vector<engine::Vec2> TeamBossFightDataManager::GetHeroPositionVecByMapName(const std::string& map) {
    const BossMapData* row = findMap(map);
    // Empty for an unknown map, so callers must check the size before they place heroes by index.
    return row ? row->m_vecHeroPosition : std::vector<engine::Vec2>();
}
