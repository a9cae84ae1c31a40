/*
 * Turns activity records into display texts and puts their items in the order the pages show. The
 * countdown texts read the open time and m_Close of the record itself, and the Sort methods share
 * one comparison and differ in the place they give an item. UpdateCurrentDay derives m_nCurrentDay
 * and m_bDone from the recharge counts, so it has to run again whenever those change.
 */
#include "state/MarketActivityRecords.h"

#include "state/Texts.h"
#include "systems/TimeSystem.h"

// Texts

std::string ActDetail::GetCountdownText() const {
    if (!m_Close.isRunning()) return langText(393);
    // The default open time of -1 divides to 0 here, which counts as already open.
    int64_t untilOpen = m_llOpenTime / 1000 - TimeSystem::GetCurrentSecond();
    if (untilOpen > 0) return clockText(untilOpen) + langText(391);
    int64_t seconds = m_Close.seconds();
    // 93784 seconds give 1 as the number of days, while clockText gets all 93784.
    return langText(377, seconds / 86400, clockText(seconds)) + (m_bDayRepeat ? langText(388) : "");
}

std::string ActDetail::GetShortCountdownText() const {
    if (!m_Close.isRunning()) return langText(393);
    int64_t seconds = m_Close.seconds();
    return std::to_string(seconds / 86400) + langText(235) + clockText(seconds) +
           (m_bDayRepeat ? langText(388) : "");
}

static std::string dateText(int64_t milliseconds) {
    std::tm date = TimeSystem::GetLocalDateBySecond(milliseconds / 1000);
    return langText(602, date.tm_mon, date.tm_mday, date.tm_hour);
}

std::string AnnouceActivityDataStruct::GetDateText() const {
    return dateText(m_llOpenTime) + "-" + dateText(m_llCloseTime);
}

// Orders

// By place, and those of one place by their ids.
template <class Item, class Place, class Id>
static void sortItems(std::vector<Item>& items, const Place& place, const Id& id) {
    std::stable_sort(items.begin(), items.end(), [&](const Item& a, const Item& b) {
        // The id decides only between equal places; items equal in both keep their order.
        return std::pair(place(a), id(a)) < std::pair(place(b), id(b));
    });
}

void TimesActivityDataStruct::Sort() {
    using Item = TimesActivityItemDataStruct;
    // Targets 10 taken, 20 not reached and 30 to take get 2, 1 and 0, and so end up as 30, 20, 10.
    auto place = [](const Item& item) {
        if (item.m_nRewardStatus == Item::Taken) return 2;
        return item.m_nRewardStatus == Item::NotReached ? 1 : 0;
    };
    sortItems(m_vecItem, place, [](const Item& item) { return item.m_nTarget; });
}

void ExchangeActivityDataStruct::Sort() {
    using Item = ExchangeActivityItemDataStruct;
    auto isUsedUp = [](const Item& item) {
        // 3 exchanges of 3 are used up, and so is a limit of 0.
        return item.m_nLimit != -1 && item.m_nExchanged >= item.m_nLimit;
    };
    sortItems(m_vecItem, isUsedUp, [](const Item& item) { return item.m_nId; });
}

void HeroRecruitActivityDataStruct::Sort() {
    using Item = HeroRecruitActivityItemDataStruct;
    auto place = [](const Item& item) { return item.m_bReceived ? 2 : item.m_bReached ? 0 : 1; };
    sortItems(m_vecItem, place, [](const Item& item) { return item.m_nId; });
}

// With 3 paid days and 1 received, the index is 1, the next day to take. With all 3 received it is
// 2 if he has paid today, else 3, and only then is m_bDone set. With more received than paid it
// keeps its value.
void TopUpSignActivityDataStruct::UpdateCurrentDay() {
    bool isPaidToday = m_nRechargeAmount > 0;
    bool isUpToDate = m_nReceivedDays == m_nRechargeDays;
    m_bDone = isUpToDate && !isPaidToday;
    if (m_nRechargeDays <= 0)
        m_nCurrentDay = 0;
    else if (isUpToDate)
        m_nCurrentDay = isPaidToday ? m_nRechargeDays - 1 : m_nRechargeDays;
    else if (m_nReceivedDays < m_nRechargeDays)
        m_nCurrentDay = m_nReceivedDays;
}
