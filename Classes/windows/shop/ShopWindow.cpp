/*
 * Shows the current shop: its decoration, the player's money, the goods in columns of two, and the
 * panels for buying, refreshing and selling. The shop's data lives in shops(); events choose which
 * parts are drawn again, and the drawing methods read the data afresh. Buttons for refreshing,
 * turning the page and selling send requests, and the window follows when an event reports the
 * change. Touched goods open the buying panel at once, except in the material shop, where the
 * prices are requested first and the panel waits for them.
 */
#include "windows/shop/ShopWindow.h"

#include "engine/Actions.h"
#include "engine/Button.h"
#include "messages/Items.pb.h"
#include "messages/Shops.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/ShopDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/GotoLinks.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"
#include "windows/shop/ShopLabels.h"

using engine::Button;

namespace {

constexpr int kMoneySlots = 4;
constexpr int kOnlyForSale = 7;  // an ItemData::m_nFuncType
constexpr int kCoinsFall = 1004;
constexpr float kCloseSeconds = 0.28f;
const char* const kShopImages = "ql_resource/image/shop/";

enum TextId { kSoldOut = 169, kRefreshToday = 389, kRefreshTomorrow = 390, kCorpsShopLevel = 461 };

// Money that the player can get more of from here.
struct MoreMoney {
    int moneyType;
    const char* picture;
    int effect;
    engine::Vec2 place;
    void (*getMore)();
};
const MoreMoney kMoreMoney[] = {
    {PB_MoneyType::gold, "common_icon_jinbi_01", 1249, {29, 30}, askForGold},
    {PB_MoneyType::gold_ingot, "common_icon_zuanshi_01", 1250, {30, 30}, askForRecharge},
};

// What is left comes first: 3 of 5 still to be had gives "3/5".
std::string withTotal(const shopDataItem& goods) {
    return formatText("%d/%d", goods.m_nRemainTimes, goods.m_nTotalTimes);
}

// What the player has and can only sell.
std::vector<GoodsItem> treasures(int64_t& worth) {
    std::vector<GoodsItem> result;
    // The caller's value is overwritten, not added to. Three pieces with a sell price of 200 add
    // 600; an item the player has none of is left out of both the list and the sum.
    worth = 0;
    for (const ItemData* item : items().GetItemByFuncType(kOnlyForSale)) {
        int64_t amount = items().GetItemAmount(item->m_nId);
        if (amount <= 0) continue;
        result.push_back({GoodsType::Item, item->m_nId, amount});
        worth += amount * item->m_nSellPrice;
    }
    return result;
}

void sellTreasures() {
    CS21205 request;
    int64_t worth = 0;
    // The list is made anew at the moment of selling, so it may differ from the one the panel
    // showed. The request carries ids without amounts, and the worth is computed here but not
    // used.
    for (const GoodsItem& treasure : treasures(worth))
        request.add_itemtemplateid(int(treasure.m_llValue));
    send(request);
}

}  // namespace

ShopWindow::ShopWindow() : IWindow("ShopWindow") {
    // A changed shop redraws everything, including the decoration; changed goods leave the
    // decoration alone. Arrived prices redraw nothing and just open the panel that touchGoods has
    // prepared.
    handle({
        {EventId::kShowShop, Opens},
        {EventId::kShopGoodsChanged, WhileOpen,
         [this] {
             updateMoneyInfo();
             updateShopList();
         }},
        {EventId::kCloseShop, WhileOpen, [this] { Destroy(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { updateMoneyInfo(); }},
        {EventId::kShopChanged, WhileOpen,
         [this] {
             updateTittleInfo();
             updateMoneyInfo();
             updateShopList();
         }},
        {EventId::kShopPricesArrived, WhileOpen, [this] { showPriced(); }},
    });
}

void ShopWindow::OnEventHandler(int id, EventParams& params) {
    // Pushed ahead of the window's own handling, whatever the event is. Don't add
    // kRemindersChanged to the handled events above: every delivery would then push the next one.
    PushEvent(EventId::kRemindersChanged);
    IWindow::OnEventHandler(id, params);
}

void ShopWindow::onLoad() {
    // Noted while loading because OnClose needs it much later to decide whether to go back through
    // the link.
    m_cameByLink = LinkToSystem::m_pMySelf->hasLedHere();
    // Stays true until onClose resets it, so the two have to remain a pair.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kShopShown, true);
    bindClick("back", [this] { OnClose(); });
    bindClick("Button_38", [this] { OnReOpenShopClick(false); });
    bindClick("Button_38_0", [this] { OnReOpenShopClick(true); });
    // These are the shades behind the panels. The handler keeps a pointer to the name, which is
    // fine for string literals since they live as long as the program.
    for (const char* panel : {"Panel_bg", "Panel_97", "Panel_99"})
        bindClick(panel, [this, panel] { OnCloseContent(panel); });
    m_goodsPanel.load(*this, [this] { OnCloseContent("Panel_bg"); });

    // The layout has the upper cell of a column.
    constexpr float kLowerCell = -6;
    // The lower cell has to be in the column before the row template is made from "Panel_10", or
    // the rows would have just one cell. The tags 0 and 1 are how updateShopList finds the two
    // cells of a row.
    engine::Widget *column = find("Panel_10"), *upper = find("itemTemplate"), *lower = upper->clone();
    upper->setTag(0);
    lower->setTag(1);
    lower->setPositionY(kLowerCell);
    column->addChild(lower);
    m_rows = TemplateList(*this, "ListView_8", {"Panel_10"});

    updateTittleInfo();
    updateMoneyInfo();
    after(0, [this] {
        updateShopList();
        OnShowMoneyItems();
    });
}

void ShopWindow::onTick() {
    m_goodsPanel.tick();
}

void ShopWindow::onClose() {
    // The copies belong to the layout that is closing; decorate makes new ones when they are
    // missing.
    m_ownDecoration.clear();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kShopShown, false);
    PushEvent(EventId::kEquipmentPanelChanged);
}

void ShopWindow::updateTittleInfo() {
    const shopData& shop = shops().getShop();
    // The list of pictures may be shorter than the three places used here. A missing one becomes
    // an empty name, which decorate takes as a wish for the layout's own picture.
    auto image = [&shop](size_t i) {
        return i < shop.m_vecImgList.size() ? shop.m_vecImgList[i] : std::string();
    };
    decorate("bg", image(0));
    decorate("Image_28", shop.m_strBackGroundImg);
    decorate("Image_28_0", shop.m_strBackGroundImg);
    decorate("Image_5", shop.m_strShopNameImg);
    decorate("Image_31", image(1));
    decorate("Image_31_0", image(1));
    decorate("Image_34", image(2));
    decorate("Image_34_0", image(2));

    setShown("Button_18", shop.m_bHasRefreshCost);
    bindClick("Button_18", [this] { askForRefresh(); });
    setShown("Label_80", shops().isCorpsShop());
    if (shops().isCorpsShop())
        setText("Label_80", langText(kCorpsShopLevel, corps().getCorpsBroad().m_Shop.m_nLevel));
}

// The server may name the decoration. What it doesn't name is the layout's own, also after a shop that did.
void ShopWindow::decorate(const std::string& name, const std::string& picture) {
    const Form title = part("bg");
    engine::Widget* place = title.find(name);
    // The first call for a name finds an empty reference and copies the widget while it is still
    // as the layout made it. That must happen before any setImage, or a shop's picture would be
    // kept as the original.
    engine::Ref<engine::Widget>& own = m_ownDecoration[name];
    if (!own) own = place->clone();
    // A point without a size holds its picture. Others keep their children.
    const bool holdsPicture = place != title.widget() && own->getContentSize().width == 0;
    (holdsPicture ? place : own.get())->removeAllChildren();
    // Going back to the original first removes what the previous shop has left; the new picture,
    // if there is one, goes on top of that.
    place->copyAllFrom(own);
    place->setVisible(true);
    if (!picture.empty()) title.setImage(name, kShopImages + picture);
}

void ShopWindow::updateMoneyInfo() {
    shops().updateMoneyInfo();
    const shopData& shop = shops().getShop();
    const int count = std::min(int(shop.m_vecMoney.size()), kMoneySlots);
    for (int i = 0; i < kMoneySlots; ++i) {
        // Starting at count and wrapping round visits every slot once, the shown ones first. With
        // three kinds of money, i = 0, 1, 2 fill the slots 3, 0, 1 and i = 3 hides slot 2; with
        // two kinds, slots 2 and 3 are filled and 0 and 1 hidden.
        Form slot = part("Image_48_" + std::to_string((i + count) % kMoneySlots));
        slot.widget()->setVisible(i < count);
        if (i >= count) continue;
        showMoney(slot, i);
    }

    // The refresh time is in milliseconds, hence the division. Any day of the year other than
    // today's reads as tomorrow, which also holds from 31 December to 1 January.
    std::tm refresh = TimeSystem::GetLocalDateBySecond(shop.m_llAutoRefreshTime / 1000);
    bool isToday = refresh.tm_yday == TimeSystem::GetCurrentLocalDate().tm_yday;
    setText("Label_21_0", langText(isToday ? kRefreshToday : kRefreshTomorrow, refresh.tm_hour));
    // A time that was over before it came would have the shop asked for without end.
    if (shop.m_RemainRefreshTime.isRunning())
        countDown(
            "refresh", shop.m_RemainRefreshTime, [](int) {},
            [] { enterShop(shops().getShop().m_nShopType); });
}

void ShopWindow::showMoney(const Form& slot, int index) {
    const shopData::Money& money = shops().getShop().m_vecMoney[size_t(index)];
    slot.setImage("Image_57_0", moneyPicture(money.m_strIcon));
    slot.setText("Label_60", money.m_llAmount);
    auto* more = slot.find<Button>("Button_46_0");
    // A slot can hold another money after a change of shop, so the button is hidden until the
    // table has a match.
    more->setVisible(false);
    for (const MoreMoney& kind : kMoreMoney) {
        if (kind.moneyType != money.m_nMoneyType) continue;
        more->setVisible(true);
        // This runs with every change of the player or the goods; without the removal, each run
        // would put one more effect on the button.
        more->removeAllChildren();
        more->loadTextures(std::string(kind.picture) + "_normal.png",
                           std::string(kind.picture) + "_selected.png", "", engine::TextureSource::Frame);
        CreateEffectBodyEx(kind.effect, more, 10, kind.place);
        ::bindClick(more, kind.getMore);
        // Gold replaces the plain number written above with its formatted one; other money keeps
        // the plain number.
        if (kind.moneyType == PB_MoneyType::gold)
            slot.setText("Label_60", getFormatGold(money.m_llAmount, 1));
    }
}

void ShopWindow::updateShopList() {
    const int count = int(shops().getGoods().size());
    // Rounded up, so seven goods make four columns. Column 3 holds the indices 6 and 7, and since
    // there is no index 7 its lower cell is hidden.
    m_rows.fill((count + 1) / 2, [this, count](const Form& row, int i) {
        for (int side : {0, 1}) {
            Form cell(dynamic_cast<engine::Widget*>(row.widget()->getChildByTag(side)));
            int index = 2 * i + side;
            cell.widget()->setVisible(index < count);
            if (index < count) insertToList(cell, index);
        }
    });
}

void ShopWindow::insertToList(const Form& cell, int index) {
    // The click handler captures the index and not this reference, because the list may have been
    // replaced by the time of the touch.
    const shopDataItem& goods = shops().getGoods()[size_t(index)];
    ::bindClick(cell.widget(), [this, index] { touchGoods(index); });
    // A touch on the icon is one on the goods.
    showIcon(cell.find("img_node"), goods.m_Goods, {WidgetItemIconEx::Medium})->setTouchEnabled(false);
    // In the material shop a limit per player goes behind the name, but not where a global limit
    // exists too; showLimits writes the numbers in both cases.
    showGoodsName(cell.find<engine::Text>("Label_12"), goods.m_Goods,
                  shops().isMaterialShop() && goods.m_bHasSelfLimit && !goods.m_bHasGlobalLimit
                      ? "(" + withTotal(goods) + ")"
                      : "");

    cell.setShownIfThere("Label_75", false);  // the name says it
    cell.setShown("Image_13", goods.m_bDiscount);
    // The discount is a fraction shown in tenths: 0.85 gives "8.5".
    cell.setText("BitmapLabel_14", formatText("%1.1f", goods.m_fDiscount * 10));
    cell.setShown("Image_46", goods.m_bRoleNeed);
    // Two prices have their own pair of widgets. Any other number shows the first price alone, so
    // goods must come with at least one.
    const bool hasTwo = goods.m_vecPrice.size() == 2;
    for (const char* name : {"Image_62_0", "Label_41_1", "Image_62_1", "Label_41_2"})
        cell.setShown(name, hasTwo);
    cell.setShown("Image_62", !hasTwo);
    cell.setShown("Label_41_0", !hasTwo);
    if (hasTwo) {
        showPrice(cell, "Image_62_0", "Label_41_1", goods.m_vecPrice[0]);
        showPrice(cell, "Image_62_1", "Label_41_2", goods.m_vecPrice[1]);
    } else {
        showPrice(cell, "Image_62", "Label_41_0", goods.m_vecPrice[0]);
    }
    cell.setShown("Label_105", goods.m_bNeedArenaGroup);
    if (goods.m_bNeedArenaGroup) {
        showArenaGroup(cell, "Label_105", goods.m_nArenaGroup);
        cell.find("Label_105")->getParent()->setVisible(true);  // with the words around it
    }
    showLimits(cell, goods);
}

void ShopWindow::showLimits(const Form& cell, const shopDataItem& goods) {
    cell.setShown("BitmapLabel_16", goods.m_bHasGlobalLimit || goods.m_bHasSelfLimit);
    // A global limit takes precedence: the label then has just the number left, and the total
    // stands in a label of its own. Otherwise both numbers share this one.
    cell.setText("BitmapLabel_16",
                 goods.m_bHasGlobalLimit ? std::to_string(goods.m_nRemainTimes) : withTotal(goods));
    cell.setShown("Image_34", goods.m_bHasGlobalLimit);
    cell.setShown("Image_37", goods.m_bHasGlobalLimit);
    cell.setText("BitmapLabel_36", goods.m_nGlobalTotalTimes);

    Form soldOut = cell.part("Image_Mask");
    // The corps lock wins over the sold-out mask, so the two never cover a cell together.
    soldOut.widget()->setVisible((!goods.m_bCanBuy || goods.m_bSelfSoldOut) && !isCorpsLocked(goods));
    cell.setShown("Image_23", !goods.m_bCanBuy);
    cell.setShown("Image_23_0", goods.m_bSelfSoldOut);
    soldOut.setShown("Image_48", goods.m_bDiscount);
    if (shops().isMaterialShop()) ::bindClick(soldOut.widget(), [] { WidgetTip::ShowTip(kSoldOut); });

    Form locked = cell.part("Image_CorpsMask");
    locked.widget()->setVisible(isCorpsLocked(goods));
    locked.setText("BitmapLabel_88", goods.m_nCorpsShopLevel);
    locked.setShown("Image_48", goods.m_bDiscount);
}

void ShopWindow::touchGoods(int index) {
    if (!shops().isMaterialShop()) return OnShowContent(index);
    // The id is remembered instead of the index, since the goods may be in another order when the
    // prices arrive. A second touch before that overwrites it, and the panel opens for the goods
    // touched last.
    m_pricedGoods = shops().getGoods()[size_t(index)].m_nGoodsId;
    CS22507 request;
    request.set_shoptype(PB_ShopType(shops().getShop().m_nShopType));
    request.set_goodsid(m_pricedGoods);
    send(request);
}

// Other goods may have come before the prices.
void ShopWindow::showPriced() {
    // If the goods are gone from the list, nothing matches and no panel opens.
    const std::vector<shopDataItem>& goods = shops().getGoods();
    for (size_t i = 0; i < goods.size(); ++i)
        if (goods[i].m_nGoodsId == m_pricedGoods) return OnShowContent(int(i));
}

void ShopWindow::OnShowContent(int index) {
    if (index >= int(shops().getGoods().size())) return;  // another shop has come meanwhile
    openPanel("Panel_bg");
    m_goodsPanel.updateContent(shops().getGoods()[size_t(index)]);
}

void ShopWindow::openPanel(const std::string& panel) {
    engine::Widget* shade = find(panel);
    // The panel may still be closing. Without stopping the actions, the pending hide would take it
    // away again, and the children have to be brought back from the scale of 0 that closing leaves
    // them with.
    shade->stopAllActions();
    shade->setVisible(true);
    for (const auto& child : shade->getAddedChildren()) {
        child->stopAllActions();
        child->setScale(1);
    }
}

void ShopWindow::OnCloseContent(const std::string& panel) {
    engine::Widget* shade = find(panel);
    // The shade waits as long as the children take to shrink; hiding it at once would cut the
    // animation off. Since the children end at scale 0, a panel closed this way has to be shown
    // again through openPanel.
    shade->runAction(engine::sequence({engine::delay(kCloseSeconds), engine::hide()}));
    for (const auto& child : shade->getAddedChildren())
        child->runAction(engine::easeBackIn(engine::scaleTo(kCloseSeconds, 0)));
}

void ShopWindow::askForRefresh() {
    const shopData& shop = shops().getShop();
    openPanel("Panel_97");
    Form panel = part("Panel_97");
    panel.setText("Label_101_0_1", getFormatGold(shop.m_llRefreshCostAmount, 1));
    panel.setImage("Image_102", moneyPicture(shop.m_strRefreshCostIcon));
    // The time of the next automatic refresh serves as a mark for the offered goods. If it has
    // changed by the time of the click, the offer is outdated, and the panel closes without a
    // request.
    panel.bindClick("Button_103", [this, offered = shop.m_llAutoRefreshTime] {
        if (shops().getShop().m_llAutoRefreshTime == offered) return refresh();
        setShown("Panel_97", false);  // other goods have come by themselves meanwhile
    });
}

void ShopWindow::refresh() {
    setShown("Panel_97", false);
    const shopData& shop = shops().getShop();
    // Without enough diamonds no request is sent, though the panel is already closed.
    if (!canPayDiamonds(shop.m_llRefreshCostAmount)) return;
    CS22505 request;
    request.set_shoptype(PB_ShopType(shop.m_nShopType));
    send(request);
}

void ShopWindow::OnReOpenShopClick(bool next) {
    const shopData& shop = shops().getShop();
    int page = shop.m_nPage + (next ? 1 : -1);
    // The pages go round: from page 5 of 5 the next one is 6, which becomes 1, and back from page
    // 1 gives 0, which becomes 5.
    if (page > shop.m_nMaxPage) page = 1;
    if (page <= 0) page = shop.m_nMaxPage;
    CS22501 request;
    request.set_page(page);
    request.set_nextorback(next ? 1 : 0);
    send(request);
}

void ShopWindow::OnShowMoneyItems() {
    int64_t worth = 0;
    std::vector<GoodsItem> items = treasures(worth);
    // With nothing to sell the panel isn't opened at all. From the line above on, the local list
    // hides the items() function of the same name.
    if (items.empty()) return;
    openPanel("Panel_99");
    Form panel = part("Panel_99");
    auto* list = panel.find<engine::ListView>("ListView_115");
    list->removeAllItems();
    for (const GoodsItem& item : items) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(item);
        icon->setScale(0.9f);
        icon->setTouchEnabled(true);
        list->pushBackItem(icon);
    }
    panel.setText("Label_103_0_1", worth);
    auto* sell = panel.find("Button_114");
    sell->setTouchEnabled(true);
    sell->setTouchHandler([this](engine::Widget*, engine::TouchPhase phase) {
        // The coins sound when the finger goes down, the sale waits for its release. A touch that
        // is cancelled has made the sound but sells nothing.
        if (phase == engine::TouchPhase::Began) playSound(kCoinsFall, SoundSystem::kReward);
        if (phase != engine::TouchPhase::Ended) return;
        setShown("Panel_99", false);
        sellTreasures();
    });
}

// Differs from onClose by its first letter alone: this one answers the back button and asks for
// the closing, the other cleans up. kShopClosed goes out before kCloseShop, which destroys the
// window, and lets the shop choice update its money.
void ShopWindow::OnClose() {
    if (m_cameByLink) returnThroughLink();
    PushEvent(EventId::kShopClosed);
    PushEvent(EventId::kCloseShop);
}
