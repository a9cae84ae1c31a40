#pragma once

#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/MarketActivityRecords.h"
#include "state/PlayerState.h"

class PB_OpeActDetail;
class PB_Player;
class SC23802;
class SC23804;
class SC23806;
class SC23808;
class SC23810;
class SC23812;
class SC23814;
class SC23816;
class SC23818;
class SC23820;
class SC23822;
class SC23824;
class SC23826;
class SC23828;
class SC23830;
class SC23832;
class SC23834;
class SC23836;
class SC23838;
class SC23840;
class SC23842;
class SC23844;
class SC23846;
class SC23848;
class SC23850;
class SC23880;
class SC23882;

// The market activities: a tab for each that runs, and the details of those that were looked at. Which ones
// the player has seen is remembered on this device.
class MarketActivityDataManager : public PlayerState,
                                  public vestra_win::Singleton<MarketActivityDataManager> {
public:
    // A tab's page, and the record below that fills it.
    enum Kind {
        Unknown = -1,
        Times,
        Annouce,
        Goods,
        HeroRecruit,
        Exchange,
        SevenDaysShop,
        VipsWeekShop,
        TopUpSign
    };

    struct TabDataStruct {
        int m_nKind = Unknown;
        std::string m_strIcon;
        std::string m_strCornerSign;
        std::string m_strLabel;
        int m_nCaseId = -1;
        int m_nCaseDetailId = -1;
        int m_nActivityId = -1;
        int m_nCaseType = -1;
        int m_nHandleType = -1;     // a PB_OpeActHandleType
        int64_t m_llOpenTime = -1;  // milliseconds since the epoch, as the next one
        int64_t m_llCloseTime = -1;
        Countdown m_Close;
        bool m_bDayRepeat = false;
        bool m_bHasRewardTip = false;
        bool m_bNew = false;

        std::string GetSubName() const;  // when it opens or closes, or that it is over
    };

    const std::vector<TabDataStruct>& getTabs() const { return m_vecTab; }
    // Asks for the first tab's details. False when nothing runs.
    bool SetPanelData(const SC23802& panel);
    void AskForDetail(int tab) const;
    bool m_bPanelRefreshed = false;   // until the window is shown
    int m_nSelectedTab = 0;           // the window's
    bool m_bDetailRequested = false;  // likewise

    // The player looks at it: it is no longer new. The VIP shop is new again until he has looked at what his
    // own level gets, the seven days' shop on every day.
    void ViewTab(int index);
    void ViewVipLevel(int level);  // of the selected tab
    void SaveViews();              // writes them to the device

    // Red dot: an activity that he hasn't seen.
    bool GetTips() const { return m_bTip; }
    void setTips();

    TimesActivityDataStruct m_Times;
    AnnouceActivityDataStruct m_Annouce;
    GoodsActivityDataStruct m_Goods;
    HeroRecruitActivityDataStruct m_HeroRecruit;
    ExchangeActivityDataStruct m_Exchange;
    SevenDaysShopActivityDataStruct m_SevenDaysShop;
    VipsWeekShopActivityDataStruct m_VipsWeekShop;
    TopUpSignActivityDataStruct m_TopUpSign;

    void UpdateDetail(const SC23804& reply);
    void UpdateDetail(const SC23806& reply);
    void UpdateDetail(const SC23808& reply);
    void UpdateDetail(const SC23810& reply);
    void UpdateDetail(const SC23812& reply);
    void UpdateDetail(const SC23814& reply);
    void UpdateDetail(const SC23816& reply);
    void UpdateDetail(const SC23818& reply);
    void UpdateDetail(const SC23820& reply);
    void UpdateDetail(const SC23832& reply);
    void UpdateDetail(const SC23834& reply);
    void UpdateDetail(const SC23840& reply);
    void UpdateDetail(const SC23880& reply);
    void UpdateDetail(const SC23882& reply);

    // Something was taken or bought.
    void UpdateSingleItemData(const SC23822& reply);
    void UpdateSingleItemData(const SC23824& reply);
    void UpdateSingleItemData(const SC23826& reply);
    void UpdateSingleItemData(const SC23828& reply);
    void UpdateSingleItemData(const SC23830& reply);
    void UpdateSingleItemData(const SC23836& reply);
    void UpdateSingleItemData(const SC23838& reply);
    void UpdateSingleItemData(const SC23842& reply);
    void UpdateSingleItemData(const SC23844& reply);
    void UpdateSingleItemData(const SC23846& reply);
    void UpdateSingleItemData(const SC23848& reply);
    void UpdateSingleItemData(const SC23850& reply);

    void LoadPlayer(const PB_Player& player) override;

private:
    void setHead(ActDetail& head, const PB_OpeActDetail& detail) const;
    void setRewardTip(const ActDetail& head, bool hasTip);  // of the activity's tab
    void setTargetTaken(int target);

    std::vector<TabDataStruct> m_vecTab;
    int64_t m_llPanelTime = 0;  // when they came; 0: not since the player has
    bool m_bTip = false;
};

inline MarketActivityDataManager& marketActivities() {
    return *MarketActivityDataManager::m_pMySelf;
}
