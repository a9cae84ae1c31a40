// Gifts for everybody, which depend on how many players have bought a growth fund. There are better ones for
// VIPs.

#include "messages/Gifts.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/WelfareDataManager.h"
#include "tables/WelfareTables.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "windows/shop/WelfareWindow/WelfareWindow.h"

using engine::Color3B;

namespace {

constexpr int kRow = 3;  // of the list's templates
enum TextId { kForVips = 476, kWhenSoMany = 477 };
const Color3B kEnough(255, 254, 143), kTooFew(20, 208, 254);

int buyers() {
    return welfare().getWelfareData().allpeoplecount();
}

}  // namespace

// Draws the page for the variant in m_variant. Choosing the other one stores it and asks for the
// page again; the button of the present variant is disabled.
void WelfareWindow::showAllPeople() {
    setShown("Panel_AllHasReward_Special", true);
    setText("BitmapLabel_BuyFundCount", buyers());
    const std::pair<const char*, int> variants[] = {{"Button_AllHasReward", people_normal_gift},
                                                    {"Button_BigReward", people_luxury_gift}};
    for (auto [button, variant] : variants) {
        // The variant is copied under its own name, since before C++20 a lambda cannot capture a
        // structured binding directly.
        bindClick(button, [this, variant = variant] {
            m_variant = variant;
            sendReOpenMsg(AllPeople);
        });
        setEnabled(button, variant != m_variant);
    }

    // The ids come from the same table in which showAllPeopleGift() looks them up, so it can use
    // the row without a check.
    const std::vector<WelfareItemData> gifts = welfareItems(idsOfTable<GiftAllPeopleData>());
    m_gifts.fill(
        int(gifts.size()),
        [this, gifts](const Form& row, int i) { showAllPeopleGift(row, gifts[size_t(i)]); }, kRow);
}

void WelfareWindow::showAllPeopleGift(const Form& row, const WelfareItemData& gift) {
    const GiftAllPeopleData& data = *TDataManager<GiftAllPeopleData>::m_pMySelf->GetDataByID(gift.m_nId);
    row.setText("Label_BuyFundPeople_Count", data.m_nBuyers);
    // The title and the number change colour together, exactly at the needed count: with 50
    // needed, 49 buyers are too few and 50 are enough.
    for (const char* text : {"Label_Reward_Title", "Label_BuyFundPeople_Count"})
        row.setTextColor(text, buyers() >= data.m_nBuyers ? kEnough : kTooFew);
    showIcons(row, "Image_item_", m_variant == people_luxury_gift ? data.m_vecVipReward : data.m_vecReward);
    showGiftState(row, gift, [this, id = gift.m_nId] { onRecvReward(id); });
    row.bindClick("Image_CannotGet", [this, &data] { onCannotGet(data); });
}

// The VIP level comes first: who needs VIP 4 for the better gift and has 2 is told so, even if
// buyers are lacking too. If neither is the reason, no tip appears.
void WelfareWindow::onCannotGet(const GiftAllPeopleData& data) const {
    const int vipLevel = localPlayer().GetPlayerVIP();
    if (m_variant == people_luxury_gift && vipLevel < data.m_nVipLevel)
        WidgetTip::ShowTip(langText(kForVips, data.m_nVipLevel));
    else if (buyers() < data.m_nBuyers)
        WidgetTip::ShowTip(langText(kWhenSoMany, data.m_nBuyers));
}
