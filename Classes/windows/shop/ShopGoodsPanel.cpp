/*
 * Shows one thing from a shop in detail and buys it. load() must come first: it finds the four
 * panels, for items or equipment, each with and without a choice of number. updateContent() copies
 * the goods, picks the panel and fills it; after that setBatchCount() changes the number and has
 * the prices redrawn. The number can be chosen in the material shop, and prices() is the common
 * source for the display, for the limit and for buy(). buy() either sends the purchase or deals
 * with the money that is lacking.
 */
#include "windows/shop/ShopGoodsPanel.h"

#include "messages/Shops.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "tables/EquipTables.h"
#include "tables/ItemTables.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"
#include "windows/common/ItemLabels.h"
#include "windows/shop/ShopLabels.h"

namespace {

// The first index is the kind of thing, the second is 1 for the material shop.
const char* const kPanels[][2] = {{"Image_item", "Image_item_batch"}, {"Image_equip", "Image_equip_batch"}};
// Gold is looked up under this id for its name and description, in place of the value in the
// goods.
constexpr int kGoldAsItem = 2420;
constexpr int kSoul = 8;  // the ItemData::m_nType that belongs to a hero
enum TextId { kNotEnough = 253, kCorpsShopTooSmall = 462 };

// A hero, or the one that a soul belongs to. Null for everything else.
const HeroItemData* heroOf(const GoodsItem& goods) {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    int id = int(goods.m_llValue);
    if (goods.m_nType == GoodsType::Hero) return heroes.GetDataById(id);
    // An id alone doesn't tell which table it belongs to, so the item must prove to be a soul
    // before a hero is looked up for it.
    const ItemData* item = items().GetItemById(id);
    if (goods.m_nType != GoodsType::Item || !item || item->m_nType != kSoul) return nullptr;
    // The id of a soul is tried as a hero's id first and then as a soul id.
    const HeroItemData* hero = heroes.GetDataById(id);
    return hero ? hero : heroes.GetDataBySoulId(id);
}

}  // namespace

void ShopGoodsPanel::load(const Form& window, std::function<void()> close) {
    m_close = std::move(close);
    for (int kind = 0; kind < KindCount; ++kind)
        for (int batch : {0, 1})
            m_panels[kind][batch] = window.part(kPanels[kind][batch]);
    for (int batch : {0, 1})
        m_descriptions[batch] = Description(m_panels[Item][batch].find<engine::Text>("Label_item_des"));
    hide();
    for (auto& panels : m_panels) {
        panels[0].setShownIfThere("count", false);
        // Each press starts from the count at that moment, and setBatchCount() keeps it in range,
        // so a step may overshoot.
        m_batchButtons.bind(panels[1], "Button_89", "Button_89_1",
                            [this](int step) { setBatchCount(m_batchCount + step); });
        panels[1].bindClick("Button_89_0", [this] { setBatchCount(mostAffordable()); });
    }
}

void ShopGoodsPanel::tick() {
    m_batchButtons.tick();
}

void ShopGoodsPanel::hide() const {
    for (auto& kind : m_panels)
        for (const Form& panel : kind)
            panel.widget()->setVisible(false);
}

void ShopGoodsPanel::updateContent(const shopDataItem& goods) {
    // Comes first, as the show methods below read m_goods. The copy keeps the panel independent of
    // the shop's list.
    m_goods = goods;
    m_batchCount = 1;
    hide();
    const int type = goods.m_Goods.m_nType;
    const bool isThing = type == GoodsType::Gold || type == GoodsType::Hero || type == GoodsType::Item;
    // Other types have no panel; all four stay hidden.
    if (!isThing && type != GoodsType::Equip) return;
    m_panel = m_panels[isThing ? Item : Equip][shops().isMaterialShop()];
    m_panel.widget()->setVisible(true);
    showIcon(m_panel.find("Image_icon_bg"), goods.m_Goods,
             {WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers, WidgetItemIconEx::NoInfo});
    if (isThing)
        showThing(m_panel);
    else
        showEquip(m_panel);
    showCount(m_panel, "Label_bag_count_0_0",
              type == GoodsType::Gold ? getFormatGold(goods.m_Goods.m_llAmount, 1)
                                      : std::to_string(goods.m_Goods.m_llAmount));
    showConditions(m_panel);
    showPrices(m_panel);
    m_panel.bindClick("Button_80", [this] { buy(); });
}

void ShopGoodsPanel::showThing(const Form& panel) {
    const GoodsItem& goods = m_goods.m_Goods;
    const HeroItemData* hero = heroOf(goods);
    const bool isGold = goods.m_nType == GoodsType::Gold, isHero = goods.m_nType == GoodsType::Hero;
    const int id = isGold ? kGoldAsItem : int(goods.m_llValue);
    const ItemData* item = isHero ? nullptr : items().GetItemById(id);
    showGoodsName(panel.find<engine::Text>("Label_item_name"),
                  {isHero ? GoodsType::Hero : GoodsType::Item, id, 1});
    // A soul has both a hero and an item and gets the text of the item; a hero without data gets
    // an empty one.
    std::string description = isHero && hero ? hero->m_strDescription : item ? item->m_strDescription : "";
    m_descriptions[shops().isMaterialShop()].show(description);

    panel.setShown("Label_bag_count_0", !isHero);
    showCount(
        panel, "Label_bag_count_0",
        isGold ? getFormatGold(localPlayer().GetPlayerGold(), 1) : std::to_string(items().GetItemAmount(id)));
    panel.setShown("Label_bag_count_0_2", hero != nullptr);
    if (hero) showCount(panel, "Label_bag_count_0_2", std::to_string(hero->m_nAptitude));
}

void ShopGoodsPanel::showEquip(const Form& panel) {
    const int id = int(m_goods.m_Goods.m_llValue);
    showGoodsName(panel.find<engine::Text>("Label_item_name"), m_goods.m_Goods);
    const EquipData* equip = TDataManager<EquipData>::m_pMySelf->GetDataByID(id);
    // The name is already there; without data the rest of the equipment's fields stay as they
    // were.
    if (!equip) return;
    panel.setImage("Image_equiptype", equipTypeIcon(equip->m_nType));
    panel.setText("Label_equip_zizhi_value", equip->m_nAptitude);
    showEquipProperties(panel, *equip);
}

void ShopGoodsPanel::showCount(const Form& panel, const std::string& caption, const std::string& amount) {
    Form count = panel.part(caption);
    // The amount goes in first, because its width decides where the piece behind it stands.
    count.setText("Label_bag_count_1", amount);
    placeBehind(count.widget(), count.find("Label_bag_count_1"));
    placeBehind(count.find("Label_bag_count_1"), count.find("Label_bag_count_2"));
}

// Who may buy it at all.
void ShopGoodsPanel::showConditions(const Form& panel) {
    const bool isMissing = m_goods.m_bNeedArenaGroup && !m_goods.m_bConditionEnabled;
    const bool isLocked = !shops().isMaterialShop() && isCorpsLocked(m_goods);
    panel.setShown("Label_bag_count_0_1", isMissing);
    if (isMissing) showArenaGroup(panel, "Label_bag_count_0_1", m_goods.m_nArenaGroup);
    panel.setShown("Label_NOT_MEET", isLocked);
    panel.setText("Label_NOT_MEET", langText(kCorpsShopTooSmall));
    panel.setShown("Button_80", !isMissing && !isLocked);
}

void ShopGoodsPanel::setBatchCount(int count) {
    // mostAffordable() is at least 1, so the range is never empty. With 9 affordable, 12 becomes 9
    // and 0 becomes 1.
    m_batchCount = std::clamp(count, 1, mostAffordable());
    showPrices(m_panel);
}

// Asks for the prices of the greatest number but uses just the count that comes back with them. If
// he can't pay a single one the answer is still 1, which keeps setBatchCount() in a valid range.
int ShopGoodsPanel::mostAffordable() const {
    int affordable = 0;
    prices(m_goods.m_nMostTimes, affordable);
    return std::max(affordable, 1);
}

// What so many pieces cost together, and how many of them he can pay.
std::vector<shopDataItem::Price> ShopGoodsPanel::prices(int count, int& affordable) const {
    std::vector<shopDataItem::Price> result = m_goods.m_vecPrice;
    // Leaves affordable as the caller set it, which is 0 in each case here, so outside the
    // material shop the number stays 1.
    if (!shops().isMaterialShop()) return result;
    bool isEnough = false;
    std::vector<int64_t> totals =
        shops().getPriceByBuyTimes(count, m_goods.m_nOwnTimes, result.size() == 2, isEnough, affordable);
    // If he can pay for none, the prices out of m_goods stay, and buy() finds what is lacking by
    // them.
    for (size_t i = 0; affordable > 0 && i < result.size(); ++i)
        result[i].m_llAmount = totals[i];
    return result;
}

void ShopGoodsPanel::showPrices(const Form& panel) {
    int affordable = 0;
    std::vector<shopDataItem::Price> costs = prices(m_batchCount, affordable);
    const bool hasTwo = costs.size() == 2;
    for (const char* name : {"Image_621_0", "Label_41_0"})
        panel.setShown(name, true);
    for (const char* name : {"Image_621_1", "Label_41_1"})
        panel.setShown(name, hasTwo);
    showPrice(panel, "Image_621_0", "Label_41_0", costs[0]);
    if (hasTwo) showPrice(panel, "Image_621_1", "Label_41_1", costs[1]);

    // Two stand one over the other, one alone beside how much there is.
    engine::Widget* first = panel.find("Image_621_0");
    // With the second at 100 and a height of 40 the first stands at 138.
    first->setPositionY(hasTwo ? panel.find("Image_621_1")->getPositionY() +
                                     0.95f * first->getContentSize().height
                               : panel.find("Label_bag_count_0_0")->getPositionY());
    panel.find("Label_41_0")->setPositionY(first->getPositionY());
    if (shops().isMaterialShop()) panel.setText("Label_41_0_0", m_batchCount);
}

void ShopGoodsPanel::buy() {
    // Closes in every case, before a question or tip comes up. m_goods and m_batchCount are read
    // afterwards, so m_close must leave this object alive.
    m_close();
    int affordable = 0;
    const shopDataItem::Price* missing = nullptr;
    std::vector<shopDataItem::Price> costs = prices(m_batchCount, affordable);
    // missing points into costs, so costs has to live until the end of the function.
    for (const shopDataItem::Price& price : costs) {
        bool isShort = price.m_llAmount > ShopDataManager::GetMoneyAmountByMoneyType(price.m_nMoneyType);
        // Gold first, then diamonds: he can get these at once.
        if (isShort && (!missing || price.m_nMoneyType < missing->m_nMoneyType)) missing = &price;
    }
    if (!missing) return sendPurchase();
    if (missing->m_nMoneyType == PB_MoneyType::gold) return askForGold();
    if (missing->m_nMoneyType != PB_MoneyType::gold_ingot) return WidgetTip::ShowTip(kNotEnough);
    canPayDiamonds(missing->m_llAmount);  // he can't: it leads him to the recharge
}

void ShopGoodsPanel::sendPurchase() const {
    CS22503 request;
    request.set_shoptype(PB_ShopType(shops().getShop().m_nShopType));
    request.set_goodsid(m_goods.m_nGoodsId);
    // Is 1 outside the material shop, where no button changes it.
    request.set_buytimes(m_batchCount);
    send(request);
}
