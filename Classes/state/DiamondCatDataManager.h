#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class PB_CatPanel;
class PB_LuckCatRechargeReturnIconStatus;
class PB_Player;
class SC21004;
class SC24602;

struct _DiamondCatHistory_ {
    std::string m_strRoleName;
    int m_nReturnIngot = 0;
};

// The diamond roll, which takes diamonds and gives back a number that luck decides; and the recharge return,
// rewards for having recharged.
class DiamondCatDataManager : public PlayerState, public vestra_win::Singleton<DiamondCatDataManager> {
public:
    int64_t m_llOpenTime = 0;  // milliseconds since the epoch, as the next one
    int64_t m_llCloseTime = 0;
    Countdown m_Close;
    bool m_bLuck = false;
    int m_nPay = 0;
    int m_nMaxReturn = 0;
    int m_nPlayCount = 0;
    int m_nVipLimit = 0;
    int m_nVipLimitCount = 0;
    std::vector<_DiamondCatHistory_> m_vecHistory;
    GoodsItem m_LastReward;
    void InitPanelData(const PB_CatPanel& panel);

    bool IsHaveTip();  // he can play; stays until the window closes, which clears it
    void ClearTip() { m_bTip = false; }

    struct RechargeReturn {
        int m_nRewardId = 0;
        std::vector<GoodsItem> m_vecReward;
        int m_nRewardStatus = 0;
        std::string m_strDescription;
    };
    Countdown m_RechargeReturnEnd;
    std::vector<RechargeReturn> m_vecRechargeReturn;
    void updateRechargeReturn(const SC24602& reply);

    // Its button in the lobby
    bool m_bHasRechargeReturnIcon = false;
    bool m_bHasRechargeReturnTip = false;
    Countdown m_RechargeReturnIconEnd;
    void updateRechargeReturnIcon(const PB_LuckCatRechargeReturnIconStatus& status);

    void LoadPlayer(const PB_Player& player) override;
    void LoadHeartbeat(const SC21004& reply) override;

private:
    bool m_bTip = false;
};

inline DiamondCatDataManager& diamondCat() {
    return *DiamondCatDataManager::m_pMySelf;
}
