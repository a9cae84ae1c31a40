/*
 * Keeps the last reply for each leaderboard as a whole protobuf message and hands it out by
 * reference, so a later update or cleanData changes what a holder of that reference sees. Three
 * boards grow page by page through addPage, the other five are replaced by each reply. The time
 * span of an activity lies beside them; it comes from the player's record or through updateBtTime,
 * and isBtShow compares it with the clock.
 */
#include "state/RankingDataManager.h"

#include "messages/Rankings.pb.h"
#include "records/Player.pb.h"
#include "systems/TimeSystem.h"

// Defined here so that the header can do with forward declarations of the messages.
struct RankingDataManager::Boards {
    SC23302 level;
    SC23304 totalPower;
    SC23306 playerPower;
    SC23308 arena;
    SC23310 towerDefence;
    SC23312 corps;
    SC23314 activity;
    SC23316 heroLeague;
    PB_FightingRankActTime activityTime;
};

RankingDataManager::RankingDataManager() : m_boards(std::make_unique<Boards>()) {}
// Has to stand where Boards is complete, since unique_ptr deletes it here.
RankingDataManager::~RankingDataManager() = default;

// A board at page 2 takes page 3. Page 2 again or page 4 clears it, and as a cleared board has no
// page number, nothing but page 1 can start it again.
template <class Reply>
static void addPage(Reply& board, const Reply& page) {
    if (page.has_pagenum() && page.pagenum() == 1) {
        board = page;
    } else if (page.has_pagenum() && board.has_pagenum() && page.pagenum() == board.pagenum() + 1) {
        // Adds the new rows behind the old ones. Other fields of the board stay as page 1 brought
        // them.
        board.mutable_rankviews()->MergeFrom(page.rankviews());
        board.set_pagenum(page.pagenum());
    } else {
        board.Clear();
    }
}

void RankingDataManager::updateRankingDada(const SC23302& level) {
    addPage(m_boards->level, level);
}
void RankingDataManager::updateRankingDada(const SC23304& totalPower) {
    addPage(m_boards->totalPower, totalPower);
}
void RankingDataManager::updateRankingDada(const SC23306& playerPower) {
    addPage(m_boards->playerPower, playerPower);
}
void RankingDataManager::updateRankingDada(const SC23308& arena) {
    m_boards->arena = arena;
}
void RankingDataManager::updateRankingDada(const SC23310& towerDefence) {
    m_boards->towerDefence = towerDefence;
}
void RankingDataManager::updateRankingDada(const SC23312& corps) {
    m_boards->corps = corps;
}
void RankingDataManager::updateRankingDada(const SC23314& activity) {
    m_boards->activity = activity;
}
void RankingDataManager::updateRankingDada(const SC23316& heroLeague) {
    m_boards->heroLeague = heroLeague;
}

const SC23302& RankingDataManager::getLevelData() const {
    return m_boards->level;
}
const SC23304& RankingDataManager::getTotalPowerData() const {
    return m_boards->totalPower;
}
const SC23306& RankingDataManager::getPlayerPowerData() const {
    return m_boards->playerPower;
}
const SC23308& RankingDataManager::getArenaData() const {
    return m_boards->arena;
}
const SC23310& RankingDataManager::getTDData() const {
    return m_boards->towerDefence;
}
const SC23312& RankingDataManager::getCorpsData() const {
    return m_boards->corps;
}
const SC23314& RankingDataManager::getActivityRankData() const {
    return m_boards->activity;
}
const SC23316& RankingDataManager::getHeroLagueRankData() const {
    return m_boards->heroLeague;
}

// The time of the activity stays as well, so isBtShow answers the same before and after.
void RankingDataManager::cleanData() {
    m_boards->level.Clear();
    m_boards->totalPower.Clear();
    m_boards->playerPower.Clear();
    m_boards->arena.Clear();
    m_boards->towerDefence.Clear();
    m_boards->corps.Clear();
    m_boards->activity.Clear();
}

void RankingDataManager::updateBtTime(const PB_FightingRankActTime& time) {
    m_boards->activityTime = time;
}

bool RankingDataManager::isBtShow() const {
    const PB_FightingRankActTime& time = m_boards->activityTime;
    if (!time.has_opentime() || !time.has_closetime()) return false;
    int64_t now = TimeSystem::GetCurrentSecond();
    // The message counts in milliseconds, the clock in seconds, and both ends belong to the span:
    // 5000 to 9999 holds from second 5 through second 9.
    return now >= time.opentime() / 1000 && now <= time.closetime() / 1000;
}

void RankingDataManager::LoadPlayer(const PB_Player& player) {
    // A record without this part gives an empty message with neither time set, and isBtShow then
    // says no.
    updateBtTime(player.logicparam().fightingrankacttime());
}
