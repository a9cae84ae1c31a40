#pragma once

#include <memory>
#include <vector>

#include "systems/NewDay.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// What is on at the moment: a tab for each activity of the server, and the page of the chosen one beside
// them. Activities come in eight kinds with a page each. This class is the frame: the tabs, and the ways in
// and out. The server's answer about an activity shows its page; MarketActivityDataManager keeps what it
// said.
class MarketActivityWindow : public IWindow {
public:
    MarketActivityWindow();
    ~MarketActivityWindow() override;

    // The pages, each in a file of its own
    class Page;
    class TimesActivityStruct;
    class GoodsActivityStruct;
    class AnnoucesActivityStruct;
    class ExchangeActivityStruct;
    class HeroRecruitActivityStruct;
    class SevenDaysShopActivityStruct;
    class VIPWeekShopActivityStruct;
    class TopUpSignActivityStruct;

    // Leads to another function of the game, from which the player comes back here.
    static void DealLeaveFor(int link);

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void show();
    void leave();
    void saveForReturn();

    void showTabs();
    void showTab(const Form& row, int index);
    void selectTab(int index);
    void onTabClick(int index);
    void showRedDots();
    void showPage();
    Page* page();  // of the selected tab; null for a kind that this game does not know

    TemplateList m_tabs;
    NewDay m_newDay;
    std::vector<std::unique_ptr<Page>> m_pages;  // by MarketActivityDataManager::Kind
};
