#pragma once

#include "engine/Text.h"
#include "ui/IWindow.h"
#include "windows/shop/Gifts.h"

struct GiftAllPeopleData;
struct GiftGrowthFundData;

// Presents for staying, growing and joining in: up to five pages, each a gift bag of the server. A page is
// asked for when it is chosen, and built from the answer. The growth fund and the gifts for everybody have
// files of their own.
class WelfareWindow : public IWindow {
public:
    WelfareWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum Page { Online, Level, OpenServer, GrowthFund, AllPeople, Count };

    void sendReOpenMsg(int page);
    void onPageBtnClick(int page);
    void showPage();
    void updatePageBt();
    void updatePageBtClick(int page);
    void updatePageInfo();
    bool isOffered(int page) const;
    bool hasGifts(int page) const;

    // Gifts of a table that differ in what has to be reached
    template <class Data>
    void showGifts(const std::vector<int>& ids, const char* label, int Data::*condition);
    void showOnlineGifts();
    void showWaiting(const Form& row, int giftId);
    void onRecvReward(int giftId);

    void showGrowthFund();
    void showFundCards();
    void showFundLevels(const GiftGrowthFundData& fund);
    void onBuyFund(int fundId);

    void showAllPeople();
    void showAllPeopleGift(const Form& row, const WelfareItemData& gift);
    void onCannotGet(const GiftAllPeopleData& data) const;

    TemplateList m_pageButtons;
    std::vector<int> m_buttonPages;
    GrowingList m_gifts;
    TemplateList m_fundLevels;
    engine::Weak<engine::Text> m_nextGift;  // how long it takes
    Countdown m_pause;                      // before it is asked for again
    int m_page = Online;
    int m_variant = 0;  // of the gifts for everybody: a PB_GiftBagType
};
