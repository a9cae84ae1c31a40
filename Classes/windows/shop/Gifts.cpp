/*
 * Gives each gift a state by looking it up in the server's last panel, sorts the gifts by it, and
 * sets a row's button and ground from that state. Nothing is kept here: after a new panel the list
 * has to be built again.
 */
#include "windows/shop/Gifts.h"

#include <algorithm>

#include "messages/Gifts.pb.h"
#include "state/WelfareDataManager.h"
#include "ui/AnimationEx.h"

std::vector<WelfareItemData> welfareItems(const std::vector<int>& ids) {
    const SC22902& panel = welfare().getWelfareData();
    const auto isIn = [](const auto& list, int id) {
        return std::find(list.begin(), list.end(), id) != list.end();
    };
    std::vector<WelfareItemData> items;
    for (int id : ids) {
        // Taken is asked first, so a gift in both lists counts as taken. One in neither is not yet
        // reached.
        const int state = isIn(panel.hasreceivedgits(), id)  ? WelfareItemData::Taken
                          : isIn(panel.canreceivegits(), id) ? WelfareItemData::CanTake
                                                             : WelfareItemData::NotYet;
        items.push_back({id, state});
    }
    const auto place = [](const WelfareItemData& item) {
        // Indexed by State, so the order of that enum matters: NotYet goes to 1, CanTake to 0,
        // Taken to 2. The sort is stable, and gifts of equal state keep the order of `ids`.
        constexpr int kPlaces[] = {1, 0, 2};  // by state
        return kPlaces[item.m_nState];
    };
    std::stable_sort(items.begin(), items.end(),
                     [&](const auto& a, const auto& b) { return place(a) < place(b); });
    return items;
}

void showGiftButton(const Form& row, const WelfareItemData& gift, std::function<void()> onTake) {
    const bool isReached = gift.m_nState != WelfareItemData::NotYet;
    row.setShown("Image_CannotGet", !isReached);
    // Stays for a gift already taken, but can't be pressed then.
    row.setShown("Button_Get", isReached);
    row.bindClick("Button_Get", std::move(onTake));
    row.setEnabled("Button_Get", gift.m_nState == WelfareItemData::CanTake);
}

void showGiftState(const Form& row, const WelfareItemData& gift, std::function<void()> onTake) {
    constexpr int kCanTake = 1169;
    showGiftButton(row, gift, std::move(onTake));
    row.setShownIfThere("Image_Item_Done_Bg", gift.m_nState != WelfareItemData::NotYet);
    if (gift.m_nState == WelfareItemData::CanTake) CreateEffectBodyEx(kCanTake, row.find("Button_Get"));
}
