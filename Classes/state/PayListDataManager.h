#pragma once

#include <set>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Player;
class SC21004;
class SC23902;

// Something to buy for real money; -1 where a number doesn't belong to its kind.
struct GoodData {
    std::string m_strProductId;
    int m_nMonthCardType = -1;
    int m_nPrice = -1;
    int m_nImmediateAmount = -1;
    int m_nExtraAmount = -1;
    int m_nDayAmount = -1;
    int m_nBuyTimes = -1;
    int m_nEffectiveDays = -1;
    int m_nRemainDays = -1;
    std::string m_strIcon;
    int m_nExtraFlag = -1;
};

// What can be recharged, and which gifts around it the player has had.
class PayListDataManager : public PlayerState, public vestra_win::Singleton<PayListDataManager> {
public:
    // Month cards first
    void updateGoodData(const SC23902& reply);
    int getGoodAmountsFromServer() const { return int(m_vecGood.size()); }
    const GoodData* getDataByIdxFromSever(int index) const;  // null behind the last one

    // VIP gifts by level
    bool IsVipGiftBought(int vipLevel) const { return m_setVipGift.count(vipLevel) > 0; }
    void SetVipGiftBought(int vipLevel) { m_setVipGift.insert(vipLevel); }
    void SetVipGiftsBought(std::set<int> vipLevels) { m_setVipGift = std::move(vipLevels); }

    int GetFirstRechargeStatus() const { return m_nFirstRechargeStatus; }
    void SetFirstRechargeStatus(int value) { m_nFirstRechargeStatus = value; }

    void LoadPlayer(const PB_Player& player) override;
    void LoadHeartbeat(const SC21004& reply) override;

private:
    std::vector<GoodData> m_vecGood;
    std::set<int> m_setVipGift;
    int m_nFirstRechargeStatus = 0;
};

inline PayListDataManager& payList() {
    return *PayListDataManager::m_pMySelf;
}
