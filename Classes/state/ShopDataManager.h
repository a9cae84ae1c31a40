#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class PB_Goods;
class PB_Shop;
class PB_ShopStatusData;
class SC21004;
class SC22502;
class SC22508;

// Something that a shop sells. Times are -1 where nothing limits them.
struct shopDataItem {
    int m_nGoodsId = 0;
    GoodsItem m_Goods;
    bool m_bCanBuy = false;
    bool m_bSelfSoldOut = false;  // others can still buy it
    bool m_bDiscount = false;
    float m_fDiscount = 1;
    int m_nRemainTimes = 0;  // by the limit that is shown: the one for all players before his own
    int m_nOwnTimes = 0;     // he has bought within his own limit
    int m_nMostTimes = -1;   // he can still buy, by both limits
    int m_nTotalTimes = -1;
    int m_nGlobalTotalTimes = -1;
    bool m_bHasSelfLimit = false;
    bool m_bHasGlobalLimit = false;

    struct Price {
        int m_nMoneyType = 1;  // a PB_MoneyType
        int64_t m_llAmount = 0;
        std::string m_strIcon;
    };
    std::vector<Price> m_vecPrice;  // one, or two that must both be paid

    bool m_bNeedArenaGroup = false;    // a condition,
    bool m_bConditionEnabled = false;  // which he meets
    int m_nArenaGroup = 6;
    bool m_bRoleNeed = false;
    int m_nCorpsShopLevel = -1;  // from which level of the corps' shop on
};

// The shop that is open.
struct shopData {
    int m_nShopType = 1;  // a PB_ShopType
    std::string m_strShopName;
    std::string m_strBackGroundImg;
    std::string m_strShopNameImg;
    std::vector<std::string> m_vecImgList;
    int64_t m_llAutoRefreshTime = 0;
    Countdown m_RemainRefreshTime;  // at its end the window asks for the shop again
    bool m_bHasRefreshCost = false;
    std::string m_strRefreshCostIcon;
    int64_t m_llRefreshCostAmount = 0;
    int m_nPage = 0;
    int m_nMaxPage = 0;

    struct Money {
        int m_nMoneyType = 0;
        std::string m_strIcon;
        int64_t m_llAmount = 0;  // the player has
    };
    std::vector<Money> m_vecMoney;
};

class ShopDataManager : public PlayerState, public vestra_win::Singleton<ShopDataManager> {
public:
    const shopData& getShop() const { return m_shop; }
    const std::vector<shopDataItem>& getGoods() const { return m_vecGoods; }
    bool isMaterialShop() const;
    bool isCorpsShop() const;

    void updateShopBroadData(const SC22502& reply);
    void updateShopData(const PB_Shop& shop);
    void updateGoods(const PB_Goods& goods);
    void updateGoodsPrice(const SC22508& reply);
    void updateMoneyInfo();  // what the player has

    static int64_t GetMoneyAmountByMoneyType(int moneyType);
    std::string GetIconNameByMoneyType(int moneyType) const;

    // What `count` more pieces cost when `bought` of the day are paid, in the one or two kinds of money.
    // enough: whether he can pay; affordable: how many he can pay, but at least the price of one is told.
    std::vector<int64_t> getPriceByBuyTimes(int count, int bought, bool twoPrices, bool& enough,
                                            int& affordable) const;

    // Red dots of shops that have something new.
    void updateTip(const google::protobuf::RepeatedPtrField<PB_ShopStatusData>& states);
    bool getHasTipByType(int shopType) const;
    bool getTip() const;

    void LoadHeartbeat(const SC21004& reply) override;

private:
    struct TimePrice {
        int m_nBuyTimes = 0;  // for purchases below this number
        std::vector<shopDataItem::Price> m_vecPrice;
    };

    void updateGoodsInfo(shopDataItem& item, const PB_Goods& goods) const;

    shopData m_shop;
    std::vector<shopDataItem> m_vecGoods;
    std::map<int, std::string> m_mapMoneyIcon;
    std::map<int, bool> m_mapTip;
    std::vector<TimePrice> m_vecTimePrice;
};

inline ShopDataManager& shops() {
    return *ShopDataManager::m_pMySelf;
}
