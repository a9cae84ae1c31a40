#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class PB_RewardsResult;
class SC24502;
class SC24504;
class SC24508;

struct RankViewStruct {
    int64_t m_llId = 0;
    std::string m_strName;
    int64_t m_llValue = 0;
};

// A reward for a number of points.
struct RewardBoxStruct {
    int m_nEntryId = 0;
    int m_nMinScore = 0;
    std::vector<GoodsItem> m_vecRewards;
    int m_nStatus = 0;  // 0 too few points, 1 can be taken, 2 taken
};

// The lottery that runs for some days, with points, a ranking and a hero to win.
class LimitLotteryManager : public PlayerState, public vestra_win::Singleton<LimitLotteryManager> {
public:
    LimitLotteryManager();
    ~LimitLotteryManager() override;

    Countdown m_ActivityEndCountdown;
    std::string m_strTitleImg;
    std::string m_strSeriesDrawTipImg;
    int m_nPrizeHeroTemplateId = 0;
    std::string m_strPrizeHeroDescImg;
    bool m_bFreeDraw = false;
    int m_nDrawCost = 0;
    int m_nSeriesDrawCost = 0;
    std::string m_strHowToPlay;
    std::vector<std::string> m_vecRankRewardText;
    int m_nScore = 0;
    int m_nRank = 0;
    std::vector<RankViewStruct> m_vecRankViews;
    std::vector<RewardBoxStruct> m_vecRewardBoxes;

    void initPanelData(const SC24502& reply);
    void refreshRankData(const SC24504& reply);
    // A box was opened: answers what was in it, nothing for an unknown one.
    std::vector<GoodsItem> SetRewardBoxTaken(int entryId);

    // The last draw; it belongs to the player when its show is over, see LotteryDataManager.
    int m_nLastDrawMode = 0;
    std::vector<GoodsItem> m_vecLastRewards;
    void SetLotteryResultData(const SC24508& reply);
    void LoadRewardsResultDataFromRecord();

private:
    std::unique_ptr<PB_RewardsResult> m_record;  // null once the player has it
};

inline LimitLotteryManager& limitLottery() {
    return *LimitLotteryManager::m_pMySelf;
}
