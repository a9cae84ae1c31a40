/*
 * Keeps the draws on offer, the tips that tell whether a free draw is waiting, and the outcome of
 * the last draw. Login brings the tips alone; the full list of draws replaces both. A draw's reply
 * is split: the goods to show are available at once, while the rewards and any line-up change wait
 * in m_messages until LoadRewardsResultDataFromRecord passes them on to the player and the
 * formations.
 */
#include "state/LotteryDataManager.h"

#include <random>

#include "base/Random.h"
#include "messages/Lotteries.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/HeldBack.h"

static constexpr int kGoldDraw = 1;
static constexpr int kDiamondDraw = 2;

struct LotteryDataManager::Messages {
    PB_RewardsResult rewards;
    // Null when the reply changed no line-up.
    std::unique_ptr<PB_FormationOperateResult> formation;
};

// Constructor and destructor stand below Messages because unique_ptr needs the complete type to
// delete it.
LotteryDataManager::LotteryDataManager() = default;
LotteryDataManager::~LotteryDataManager() = default;

void LotteryDataManager::LoadPlayer(const PB_Player& player) {
    UpdateLotteryTimeData(player.luckdrawtips());
}

// Null for a type that isn't on offer, and also after login until UpdateLotteryData has run, since
// LoadPlayer fills just the tips. The pointer is good until the next update clears the map.
const _LOTTERY_DATA_* LotteryDataManager::GetDataByType(int drawType) const {
    auto lottery = m_mapLottery.find(drawType);
    return lottery == m_mapLottery.end() ? nullptr : &lottery->second;
}

bool LotteryDataManager::IsHaveTip() const {
    return std::any_of(m_mapTip.begin(), m_mapTip.end(), [](const auto& tip) { return isFree(tip.second); });
}

bool LotteryDataManager::IsHaveTip(int drawType) const {
    auto tip = m_mapTip.find(drawType);
    return tip != m_mapTip.end() && isFree(tip->second);
}

void LotteryDataManager::UpdateLotteryData(const google::protobuf::RepeatedPtrField<PB_LuckDraw>& draws) {
    m_mapLottery.clear();
    m_mapTip.clear();
    for (const PB_LuckDraw& draw : draws) {
        _LOTTERY_DATA_ data;
        data.m_nDrawType = draw.drawtype();
        data.m_nDrawItemId = draw.drawitemid();
        data.m_nCurrencyType = draw.currencytype();
        data.m_nMaxFreeDrawTimes = draw.maxfreedrawtimes();
        data.m_nRemainFreeDrawTimes = draw.remainfreedrawtimes();
        data.m_FreeDrawCountdown = Countdown(draw.freedrawcountdown());
        data.m_nDrawConsume = draw.drawconsume();
        data.m_nSeriesDrawConsume = draw.seriesdrawconsume();
        data.m_bShowNextAdvancedRewards = draw.isshownextadvancedrewads();
        data.m_nPurpleRewardCount = draw.purplerewardcount();
        data.m_nOrangeRewardCount = draw.orangerewardcount();
        data.m_bDailyHalfDraw = draw.dailyhalfdraw();
        data.m_ActDrawCountdown = Countdown(draw.actdrawcountdown());
        data.m_nMainHotHero = draw.mainhothero();
        data.m_vecHotHeros.assign(draw.hotheros().begin(), draw.hotheros().end());
        data.m_strHeroPic = draw.heropic();
        // Other draw types never get a tip from this list, even with free draws left.
        if (data.m_nDrawType == kGoldDraw || data.m_nDrawType == kDiamondDraw)
            m_mapTip.emplace(data.m_nDrawType, Tip{data.m_nRemainFreeDrawTimes, data.m_FreeDrawCountdown});
        m_mapLottery.emplace(data.m_nDrawType, data);
    }
}

// Replaces all tips but leaves the draws in m_mapLottery as they are.
void LotteryDataManager::UpdateLotteryTimeData(
    const google::protobuf::RepeatedPtrField<PB_LuckDrawTip>& tips) {
    m_mapTip.clear();
    for (const PB_LuckDrawTip& tip : tips)
        m_mapTip.emplace(tip.drawtype(), Tip{tip.remainfreedrawtimes(), Countdown(tip.freedrawcountdown())});
}

void LotteryDataManager::SetLotteryResultData(const SC22104& reply) {
    // Must come before m_messages is replaced below, or the rewards still waiting there would be
    // lost to the managers.
    LoadRewardsResultDataFromRecord();  // of a draw whose show was cut short
    m_nLastDrawType = reply.drawtype();
    m_nLastDrawMode = reply.drawmode();
    m_vecLastRewards = toGoods(reply.rewards());
    // The server tells the best one at a fixed place.
    if (m_nLastDrawType == kDiamondDraw && m_vecLastRewards.size() == 10) shuffleRewards(m_vecLastRewards);

    m_messages = std::make_unique<Messages>();
    m_messages->rewards = reply.rewardsresult();
    if (reply.has_formationoperateresult())
        m_messages->formation = std::make_unique<PB_FormationOperateResult>(reply.formationoperateresult());
    holdBack("LotteryResultWindow", [] { lottery().LoadRewardsResultDataFromRecord(); });
}

void LotteryDataManager::LoadRewardsResultDataFromRecord() {
    // Emptying m_messages first makes a second call do nothing, so a draw's rewards can't be added
    // twice when both the held-back call and the next draw get here.
    std::unique_ptr<Messages> messages = std::move(m_messages);
    if (!messages) return;
    // Rewards go before the line-up, so that heroes the draw brought are loaded by the time the
    // formation is updated.
    localPlayer().LoadRewardsResultData(messages->rewards);
    if (messages->formation) formations().UpdateFormation(*messages->formation);
}

void shuffleRewards(std::vector<GoodsItem>& rewards) {
    // One number from the game's generator seeds the engine and fixes the whole order. Lists of
    // none or one come out unchanged.
    std::shuffle(rewards.begin(), rewards.end(), std::minstd_rand(vestra_win::Random::rand()));
}
