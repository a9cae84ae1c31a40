#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class PB_LuckDraw;
class PB_LuckDrawTip;
class PB_Player;
class SC22104;

// A kind of draw.
struct _LOTTERY_DATA_ {
    int m_nDrawType = 0;
    int m_nDrawItemId = 0;  // pays as well
    int m_nCurrencyType = 0;
    int m_nMaxFreeDrawTimes = 0;
    int m_nRemainFreeDrawTimes = 0;
    Countdown m_FreeDrawCountdown;
    int m_nDrawConsume = 0;
    int m_nSeriesDrawConsume = 0;
    bool m_bShowNextAdvancedRewards = false;
    int m_nPurpleRewardCount = 0;
    int m_nOrangeRewardCount = 0;
    bool m_bDailyHalfDraw = false;
    Countdown m_ActDrawCountdown;
    int m_nMainHotHero = 0;
    std::vector<int> m_vecHotHeros;
    std::string m_strHeroPic;
};

// The draws for heroes. What a draw has brought belongs to the player when its show is over; a new draw, or
// leaving, ends the show before.
class LotteryDataManager : public PlayerState, public vestra_win::Singleton<LotteryDataManager> {
public:
    LotteryDataManager();
    ~LotteryDataManager() override;

    const _LOTTERY_DATA_* GetDataByType(int drawType) const;  // null when it isn't on offer
    int GetLotteryTypeNum() const { return int(m_mapLottery.size()); }
    bool IsHaveTip() const;  // a free draw
    bool IsHaveTip(int drawType) const;
    void UpdateLotteryData(const google::protobuf::RepeatedPtrField<PB_LuckDraw>& draws);
    void UpdateLotteryTimeData(const google::protobuf::RepeatedPtrField<PB_LuckDrawTip>& tips);

    // The last draw
    int m_nLastDrawType = 0;
    int m_nLastDrawMode = 0;                  // 1 once, 2 a series
    std::vector<GoodsItem> m_vecLastRewards;  // in the order in which they are revealed
    void SetLotteryResultData(const SC22104& reply);
    void LoadRewardsResultDataFromRecord();  // the show is over

    bool m_bIsLink = false;  // the player has come to the window from another one, until he leaves it

    int m_nFiveDrawStep = -1;  // of five draws in a row, from 5 down to 1; -1 when none runs

    void LoadPlayer(const PB_Player& player) override;

private:
    struct Messages;
    struct Tip {
        int m_nRemainFreeDrawTimes = 0;
        Countdown m_Countdown;
    };
    static bool isFree(const Tip& tip) {
        return tip.m_nRemainFreeDrawTimes > 0 && !tip.m_Countdown.isRunning();
    }

    std::map<int, _LOTTERY_DATA_> m_mapLottery;
    std::map<int, Tip> m_mapTip;           // of the two basic kinds
    std::unique_ptr<Messages> m_messages;  // what the last draw brought; null once the player has it
};

inline LotteryDataManager& lottery() {
    return *LotteryDataManager::m_pMySelf;
}

// The order in which a series of rewards is revealed.
void shuffleRewards(std::vector<GoodsItem>& rewards);
