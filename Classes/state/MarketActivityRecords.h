#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

// What the market activities' pages show: a record for each kind of page, with the activity that was looked
// at last.

// What all activities have.
struct ActDetail {
    int m_nCaseId = -1;
    int m_nCaseDetailId = -1;
    int m_nActivityId = -1;
    int64_t m_llOpenTime = -1;  // milliseconds since the epoch, as the next one
    int64_t m_llCloseTime = -1;
    Countdown m_Close;
    std::string m_strName;
    std::string m_strDescription;
    bool m_bDayRepeat = false;
    int m_nLink = -1;

    // "in 1 day 02:03:04", as the pages write it. The second form stands alone.
    std::string GetCountdownText() const;
    std::string GetShortCountdownText() const;
};

// A target, with a reward for reaching it.
struct TimesActivityItemDataStruct {
    enum Status { NotReached = 0, CanTake = 1, Taken = 2 };
    int m_nTarget = -1;
    std::string m_strLabel;
    std::string m_strProgress;  // "40/100"
    std::vector<GoodsItem> m_vecReward;
    int m_nRewardStatus = NotReached;
    int m_nBuyPrice = -1;
    bool m_bExtra = false;
    // Signing by recharging
    bool m_bSign = false;
    int m_nOriginalPrice = 0;
    int m_nSignBuyPrice = 0;
    int m_nTotalSignDays = 0;
    int m_nDayRecharge = 0;
};
struct TimesActivityDataStruct : ActDetail {
    std::vector<TimesActivityItemDataStruct> m_vecItem;
    void Sort();  // those to take first, the taken ones last
};

// An offer of a shop; -1 where nothing limits it.
struct GoodsActivityItemDataStruct {
    int m_nGoodsId = -1;
    GoodsItem m_Goods;
    int m_nCurrencyType = -1;
    int m_nListPrice = -1;
    int m_nDiscountPrice = -1;
    int m_nBuyLimit = -1;
    int m_nBought = 0;
    int m_nVipLimit = -1;
    bool m_bVipLimited = false;
    std::string m_strVip;
};
struct GoodsActivityDataStruct : ActDetail {
    std::vector<GoodsActivityItemDataStruct> m_vecItem;
};

struct AnnouceActivityDataStruct : ActDetail {
    std::string GetDateText() const;
    std::string m_strImage;
    std::string m_strButton;
    std::string m_strButtonPressed;
};

struct ExchangeActivityItemDataStruct {
    int m_nId = -1;
    std::vector<GoodsItem> m_vecConsumed;
    std::vector<GoodsItem> m_vecCost;
    std::vector<GoodsItem> m_vecReward;
    int m_nExchanged = 0;
    int m_nLimit = 0;  // -1 none
};
struct ExchangeActivityDataStruct : ActDetail {
    std::vector<ExchangeActivityItemDataStruct> m_vecItem;
    void Sort();  // those that can still be exchanged first
};

struct HeroRecruitActivityItemDataStruct {
    int m_nId = -1;
    std::string m_strHeroName;
    std::string m_strDescription;
    std::string m_strExtraDescription;
    GoodsItem m_Hero;
    std::vector<GoodsItem> m_vecReward;
    int m_nLink = -1;
    bool m_bReached = false;
    bool m_bReceived = false;
};
struct HeroRecruitActivityDataStruct : ActDetail {
    std::vector<HeroRecruitActivityItemDataStruct> m_vecItem;
    void Sort();  // as targets
};

struct SevenDaysShopActivityDataStruct : ActDetail {
    std::vector<std::vector<GoodsActivityItemDataStruct>> m_vecDay;
    int m_nCurrentDay = 0;
    bool m_bRefresh = true;  // the page is to be built anew; it clears this
};

struct VipsWeekShopActivityDataStruct : ActDetail {
    struct VipShopItemDataStruct {
        int m_nGoodsId = -1;
        std::vector<GoodsItem> m_vecGoods;
        int m_nCurrencyType = -1;
        int m_nListPrice = -1;
        int m_nDiscountPrice = -1;
        int m_nBuyLimit = -1;
        int m_nBought = 0;
        int m_nVipLimit = -1;
        bool m_bVipLimited = false;
        std::string m_strVipTag;
        std::string m_strVip;
        std::string m_strPlayerVip;
    };
    std::vector<VipShopItemDataStruct> m_vecItem;
    int m_nPlayerVip = 0;  // when it was filled
    bool m_bRefresh = true;
};

struct TopUpSignActivityDataStruct : ActDetail {
    struct Day {
        bool m_bReceived = false;
        std::vector<GoodsItem> m_vecReward;
    };
    std::string m_strBackground;
    int m_nRechargeAmount = 0;
    int m_nRechargeLimit = 0;
    int m_nRechargeDays = 0;
    int m_nReceivedDays = 0;
    std::vector<Day> m_vecDay;
    int m_nCurrentDay = 0;  // from 0
    bool m_bDone = true;
    void UpdateCurrentDay();
};
