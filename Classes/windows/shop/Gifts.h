#pragma once

#include <functional>
#include <vector>

#include "tables/WelfareTables.h"
#include "ui/GrowingList.h"

// Gifts of the welfare tables, as the welfare window and the login rewards list them.
struct WelfareItemData {
    enum State { NotYet, CanTake, Taken };
    int m_nId = 0;
    int m_nState = NotYet;
};

// With their states, from the server's last panel: those to take first, the taken ones last.
std::vector<WelfareItemData> welfareItems(const std::vector<int>& ids);
template <class Data>
std::vector<int> idsOfTable() {
    std::vector<int> ids;
    const auto& table = *TDataManager<Data>::m_pMySelf;
    for (unsigned i = 0; i < table.GetDataNumber(); ++i)
        ids.push_back(table.GetDataByPos(i)->m_nId);
    return ids;
}

constexpr GrowingList::Pace kGiftPace{5, 3, 1};

// The button that takes a gift, and what stands there before its time.
void showGiftButton(const Form& row, const WelfareItemData& gift, std::function<void()> onTake);
// The same, with a glow while it can be taken, and a ground behind it from then on.
void showGiftState(const Form& row, const WelfareItemData& gift, std::function<void()> onTake);
