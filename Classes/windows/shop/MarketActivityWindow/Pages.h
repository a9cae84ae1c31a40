#pragma once

#include "engine/Text.h"
#include "state/MarketActivityDataManager.h"
#include "ui/TemplateList.h"
#include "windows/shop/MarketActivityWindow/MarketActivityWindow.h"
#include "windows/shop/MarketActivityWindow/Offers.h"

// A page of the activity window. It shows the record of its kind in MarketActivityDataManager, which is about
// the activity that the player looked at last. Pages use the same names for their widgets, so each one looks
// for them only below its own root; they are there between onLoad and onClose.
class MarketActivityWindow::Page : public Form {
public:
    explicit Page(const char* root) : m_root(root) {}
    virtual ~Page() = default;

    void load(const Form& window) {
        setRoot(window.find(m_root));
        onLoad();
    }
    virtual void SetData() = 0;        // the record has changed
    virtual void UpdateSubName() = 0;  // every frame: how long it goes on

protected:
    virtual void onLoad() = 0;

    // The request for something that this activity offers, without the field that says what.
    template <class Request>
    static Request requestFor(const ActDetail& activity) {
        Request request;
        request.set_caseid(activity.m_nCaseId);
        request.set_casedetailid(activity.m_nCaseDetailId);
        return request;
    }

private:
    const char* const m_root;
};

// Name, time and description over a list of rows: what three of the pages have in common.
class ActivityList : public MarketActivityWindow::Page {
public:
    using Page::Page;
    void SetData() override;
    void UpdateSubName() override { setText("TASubTittleName", record().GetCountdownText()); }

protected:
    void onLoad() override;
    virtual const ActDetail& record() const = 0;
    virtual int count() const = 0;
    virtual void showRow(const Form& row, int index) = 0;

private:
    TemplateList m_rows;
    engine::Size m_listSize;  // as the layout has them
    engine::Size m_headSize;
};

// Targets to reach, with a reward for each: days, battles, money spent.
class MarketActivityWindow::TimesActivityStruct : public ActivityList {
public:
    TimesActivityStruct() : ActivityList("TimesActivity") {}

private:
    const ActDetail& record() const override { return marketActivities().m_Times; }
    int count() const override { return int(marketActivities().m_Times.m_vecItem.size()); }
    void showRow(const Form& row, int index) override;
    void take(const TimesActivityItemDataStruct& step);
};

// Things at a lower price, so many for each player.
class MarketActivityWindow::GoodsActivityStruct : public Page {
public:
    GoodsActivityStruct() : Page("GoodsActivity") {}
    void SetData() override;
    void UpdateSubName() override;

private:
    void onLoad() override;

    TemplateList m_goods;
};

// Something to know: a period and some words, or a picture of the server's.
class MarketActivityWindow::AnnoucesActivityStruct : public Page {
public:
    AnnoucesActivityStruct() : Page("AnnounceActivity") {}
    void SetData() override;
    void UpdateSubName() override;

private:
    void onLoad() override;
};

// Things for other things.
class MarketActivityWindow::ExchangeActivityStruct : public ActivityList {
public:
    ExchangeActivityStruct() : ActivityList("ExchangeActivity") {}

private:
    const ActDetail& record() const override { return marketActivities().m_Exchange; }
    int count() const override { return int(marketActivities().m_Exchange.m_vecItem.size()); }
    void showRow(const Form& row, int index) override;
};

// Heroes to call, each with a reward for who has them.
class MarketActivityWindow::HeroRecruitActivityStruct : public ActivityList {
public:
    HeroRecruitActivityStruct() : ActivityList("CallActivity") {}

private:
    const ActDetail& record() const override { return marketActivities().m_HeroRecruit; }
    int count() const override { return int(marketActivities().m_HeroRecruit.m_vecItem.size()); }
    void showRow(const Form& row, int index) override;
};

// Two things a day for a week.
class MarketActivityWindow::SevenDaysShopActivityStruct : public Page {
public:
    SevenDaysShopActivityStruct() : Page("SevenDaysShopActivity") {}
    void SetData() override;
    void UpdateSubName() override;

private:
    void onLoad() override;
    void showDay();
    void showGoods(const Form& panel, const GoodsActivityItemDataStruct& goods);
    void tapDay(int day);

    SelectorButtons m_days;
    int m_day = 0;  // from 0
};

// A parcel for each VIP level.
class MarketActivityWindow::VIPWeekShopActivityStruct : public Page {
public:
    VIPWeekShopActivityStruct() : Page("VipWeekShopActivity") {}
    void SetData() override;
    void UpdateSubName() override;

private:
    void onLoad() override;
    void tapLevel(int level);
    void showParcel();
    void buy(const VipsWeekShopActivityDataStruct::VipShopItemDataStruct& parcel);

    SelectorButtons m_levels;
    int m_level = 0;
};

// Five days of recharging, each with a gift, and a treasure at their end.
class MarketActivityWindow::TopUpSignActivityStruct : public Page {
public:
    TopUpSignActivityStruct() : Page("TopUpActivity") {}
    void SetData() override;
    void UpdateSubName() override;

private:
    void onLoad() override;
    void showBackground();
    void showGifts();
    void showTreasure();
    static void claim();  // a gift, or the treasure
};
