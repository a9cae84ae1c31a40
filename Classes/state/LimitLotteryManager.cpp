/*
 * Keeps the state of a timed lottery as the server's replies bring it: the panel, the ranking, the
 * score and the reward boxes that the score opens. The rewards of a draw take two paths. The list
 * to show is ready at once, while the full result waits in m_record until the held-back callback
 * or the next draw hands it to the player. A box goes from closed to open when the score reaches
 * its minimum and to taken when it is claimed, and both steps update the player's reward flag.
 */
#include "state/LimitLotteryManager.h"

#include "messages/LimitedLottery.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "systems/HeldBack.h"

LimitLotteryManager::LimitLotteryManager() = default;
LimitLotteryManager::~LimitLotteryManager() = default;

// The server's rewardstatus is stored in m_nStatus unchanged and compared with these, so the
// numbers must stay as they are.
enum BoxStatus { kClosed = 0, kOpen = 1, kTaken = 2 };

static std::vector<RankViewStruct> readRanking(
    const google::protobuf::RepeatedPtrField<PB_SimpleRankView>& views) {
    std::vector<RankViewStruct> ranking;
    for (const PB_SimpleRankView& view : views)
        ranking.push_back({view.id(), view.name(), view.value()});
    return ranking;
}

void LimitLotteryManager::initPanelData(const SC24502& reply) {
    m_ActivityEndCountdown = Countdown(reply.activityendcountdown());
    m_strTitleImg = reply.titleimg();
    m_strSeriesDrawTipImg = reply.seriesdrawtipimg();
    m_nPrizeHeroTemplateId = reply.prizeherotemplateid();
    m_strPrizeHeroDescImg = reply.prizeherodescimg();
    m_bFreeDraw = reply.freedraw();
    m_nDrawCost = reply.drawcost();
    m_nSeriesDrawCost = reply.seriesdrawcost();
    m_strHowToPlay = reply.howtoplay();
    // The lists are emptied first, or a second reply would append its rows to those of the first.
    m_vecRankRewardText.clear();
    for (const PB_DrawScoreRankRewardInsEntry& entry : reply.rankrewardinsentries())
        m_vecRankRewardText.push_back(entry.ranktext() + entry.rewardtext());
    m_nScore = reply.score();
    m_nRank = reply.rank();
    m_vecRankViews = readRanking(reply.rankviews());
    m_vecRewardBoxes.clear();
    for (const PB_DrawScoreStageRewardEntry& entry : reply.stagerewardentries())
        m_vecRewardBoxes.push_back(
            {entry.entryid(), entry.minscore(), toGoods(entry.rewards()), entry.rewardstatus()});
}

void LimitLotteryManager::refreshRankData(const SC24504& reply) {
    m_nRank = reply.rank();
    m_vecRankViews = readRanking(reply.rankviews());
}

std::vector<GoodsItem> LimitLotteryManager::SetRewardBoxTaken(int entryId) {
    std::vector<GoodsItem> rewards;
    // Worked out over all boxes after the change. With states 1, 1 and 0, taking the first leaves
    // the flag on; taking the second as well turns it off.
    bool isAnyOpen = false;
    for (RewardBoxStruct& box : m_vecRewardBoxes) {
        if (box.m_nEntryId == entryId) {
            box.m_nStatus = kTaken;
            rewards = box.m_vecRewards;
        }
        isAnyOpen |= box.m_nStatus == kOpen;
    }
    localPlayer().getHeartUpdateTag().hasDrawScoreRewards = isAnyOpen;
    return rewards;
}

void LimitLotteryManager::SetLotteryResultData(const SC24508& reply) {
    LoadRewardsResultDataFromRecord();  // of a draw whose show was cut short
    m_record = std::make_unique<PB_RewardsResult>(reply.rewardsresult());
    holdBack("LimitLotteryWindow", [] { limitLottery().LoadRewardsResultDataFromRecord(); });
    m_nLastDrawMode = reply.drawmode();
    m_vecLastRewards = toGoods(reply.rewards());
    m_nScore = reply.score();
    m_nRank = reply.rank();
    m_vecRankViews = readRanking(reply.rankviews());

    HeartUpdateTag& tag = localPlayer().getHeartUpdateTag();
    // Ten rewards leave the free draw alone; any other number uses it up, here and in the tag.
    if (m_vecLastRewards.size() == 10) {
        shuffleRewards(m_vecLastRewards);
    } else {
        m_bFreeDraw = false;
        tag.freeOnceDraw = false;
    }
    for (RewardBoxStruct& box : m_vecRewardBoxes) {
        // A minimum of 100 is met by exactly 100 points. Boxes already taken are passed over, so
        // they can't open again.
        if (box.m_nStatus != kClosed || box.m_nMinScore > m_nScore) continue;
        box.m_nStatus = kOpen;
        tag.hasDrawScoreRewards = true;
    }
}

void LimitLotteryManager::LoadRewardsResultDataFromRecord() {
    // Moving the record out leaves m_record null, so a later call does not apply the same rewards
    // twice.
    std::unique_ptr<PB_RewardsResult> record = std::move(m_record);
    if (record) localPlayer().LoadRewardsResultData(*record);
}
