/*
 * Fills the page of a shop with a parcel for each VIP level and sends the request to buy one.
 * SetData() rebuilds the row of levels when needed and ends in showParcel(), as does a tap through
 * tapLevel(). m_level serves both as the index into m_vecItem and as the VIP level, so the parcels
 * have to come in the order of the levels, starting at 0.
 */
#include <algorithm>

#include "messages/MarketActivities.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "ui/WidgetTip.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

namespace {

enum TextId { kVip = 399, kVipTooLow = 401 };

using Parcel = VipsWeekShopActivityDataStruct::VipShopItemDataStruct;

}  // namespace

void MarketActivityWindow::VIPWeekShopActivityStruct::onLoad() {
    m_levels.load(*this);
}

void MarketActivityWindow::VIPWeekShopActivityStruct::UpdateSubName() {
    setText("GASubTittleName", marketActivities().m_VipsWeekShop.GetCountdownText());
}

void MarketActivityWindow::VIPWeekShopActivityStruct::SetData() {
    VipsWeekShopActivityDataStruct& shop = marketActivities().m_VipsWeekShop;
    setText("GATittleName", shop.m_strName);
    UpdateSubName();
    if (shop.m_bRefresh || m_levels.count() == 0) {
        shop.m_bRefresh = false;
        m_level = 0;
        // Levels count from 0, so a player with VIP 2 has three of them, 0 to 2.
        m_levels.fill(int(shop.m_vecItem.size()), shop.m_nPlayerVip + 1, kVip, 0,
                      [this](int level) { tapLevel(level); });
    }
    showParcel();
}

void MarketActivityWindow::VIPWeekShopActivityStruct::tapLevel(int level) {
    m_level = level;
    // Higher levels can be looked at too, but aren't passed on as viewed.
    if (level <= marketActivities().m_VipsWeekShop.m_nPlayerVip) marketActivities().ViewVipLevel(level);
    showParcel();
}

void MarketActivityWindow::VIPWeekShopActivityStruct::showParcel() {
    const VipsWeekShopActivityDataStruct& shop = marketActivities().m_VipsWeekShop;
    setShownIfThere("parcel", !shop.m_vecItem.empty());
    // Has to come before the clamp, whose upper bound would be -1 here.
    if (shop.m_vecItem.empty()) return;
    m_level = std::clamp(m_level, 0, int(shop.m_vecItem.size()) - 1);
    m_levels.select(m_level);
    const Parcel& parcel = shop.m_vecItem[size_t(m_level)];
    setText("BitmapLabel_222", parcel.m_strVipTag);
    setText("Label_223", parcel.m_strVip);
    setText("Label_223_0", parcel.m_strPlayerVip);
    showOfferPrices(*this, parcel.m_nCurrencyType, parcel.m_nListPrice, parcel.m_nDiscountPrice);
    showContents(find("itemIcon_0"), parcel.m_vecGoods);
    setShown("Image_228", shop.m_nPlayerVip < m_level);

    bindClick("itemBuy", [this, parcel] { buy(parcel); });
    const bool isLeft = parcel.m_nBuyLimit == -1 || parcel.m_nBuyLimit > parcel.m_nBought;
    // One purchase switches the button off, whatever the limit says.
    setEnabled("itemBuy", parcel.m_nBought == 0 && isLeft);
}

void MarketActivityWindow::VIPWeekShopActivityStruct::buy(const Parcel& parcel) {
    // The button stays on when the VIP level is too low, and the tap tells why nothing is bought.
    if (parcel.m_nVipLimit > localPlayer().GetPlayerVIP()) return WidgetTip::ShowTip(kVipTooLow);
    CS23837 request = requestFor<CS23837>(marketActivities().m_VipsWeekShop);
    request.set_goodsid(parcel.m_nGoodsId);
    send(request);
}
