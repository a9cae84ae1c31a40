/*
 * One window with a panel for each small dialog; show() hides them all and then fills the one that
 * the mode asks for. What the player confirms goes out as a request, and the events that come back
 * close the box or redraw it. Limits such as purchases, resets and owned amounts are read again
 * when a button is pressed, because they may have changed since the dialog was drawn. Selling and
 * using share m_itemId and m_count, but each has its own setter with its own bounds.
 */
#include "windows/common/AlertBoxWindow.h"

#include "engine/Log.h"
#include "messages/Items.pb.h"
#include "messages/Journey.pb.h"
#include "messages/Session.pb.h"
#include "state/EnergyPurchases.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/GrowthTables.h"
#include "tables/ItemTables.h"
#include "tables/JourneyTables.h"
#include "tables/VipTables.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/Texts.h"
#include "ui/WidgetBagItemIcon.h"
#include "ui/WidgetMessageBox.h"
#include "windows/common/ItemLabels.h"

using engine::TouchPhase;

namespace {

const char* const kPanels[] = {"DiamondCharge",     "TimeReset",  "Item_Lists", "buyTili",
                               "Image_buy_notimes", "SellWindow", "UseWindow"};
// The box closes itself with the same event that reports a sale, so both run through one handler.
constexpr int kClose = EventId::kItemSold;
constexpr int kNotice = 57, kNoResetLeft = 169, kNoEnergyLeft = 170;
constexpr int kGivesEnergy = 1;  // an ItemData::m_nFuncType; 4 and 5 use up another item as well
constexpr int64_t kMostAtOnce = 100;

int64_t owned(int itemId) {
    return items().GetItemAmount(itemId);
}

// What his VIP level allows; nothing for a level that the table does not know.
VipData vip() {
    // Returns a copy, so callers can read a limit without checking for a missing row first.
    const VipData* row = TDataManager<VipData>::m_pMySelf->GetDataByID(localPlayer().GetPlayerVIP());
    return row ? *row : VipData();
}

int resetsLeft(int stageId) {
    auto* state = journey().getJourneySingState(stageId);
    // A stage without a state has no resets to offer.
    return state ? state->m_nRemainBuyTimes.left(vip().m_nJourneyResetTimes) : 0;
}

}  // namespace

AlertBoxWindow::AlertBoxWindow() : IWindow("AlertBoxWindow") {
    handle({
        {EventId::kShowAlert, Opens, [this](const Params& params) { show(params); }},
        {kClose, WhileOpen,
         [this] {
             // The event can come again while the box is already on its way out; it must not start
             // leaving twice or report the closing twice.
             if (IsLeaving()) return;
             BackInDestory(find("Panel_middle_root"));
             PushEvent(EventId::kMissionRewardClosed);
         }},
        {EventId::kEnergyBought, WhileOpen, [this] { showEnergyOffer(true); }},
        {EventId::kItemUsed, WhileOpen,
         [this] {
             // The energy list sends the same kind of request, but it stays open so that more can
             // be used.
             if (m_mode == Use) Destroy();
         }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { updateEnergyItems(); }},
    });
}

void AlertBoxWindow::onLoad() {
    m_energyItems = TemplateList(*this, "ListView_Items", {"item"});
    bindClick("Panel_Alert", [this] { close(); });
    for (const char* button : {"Btn_DiamondCharge", "Button_buy"})
        bindClick(button, [this] {
            askForRecharge();
            close();
        });
    bindClick("Btn_BuyTiliCharge", [this] { buyEnergy(); });
    bindClick("TR_Btn_charge", [this] { resetStage(); });

    bindClick("Button_80", [this] { sell(); });
    // Asks for all he owns; setSaleCount() does the limiting for this and for the step buttons.
    bindClick("Button_89_0", [this] { setSaleCount(owned(m_itemId)); });
    m_saleButtons.bind(*this, "Button_89", "Button_89_1", [this](int step) { setSaleCount(m_count + step); });

    bindClick("Button_Use", [this] { use(); });
    bindClick("Button_Use_Max", [this] { setUseCount(mostToUse()); });
    // Counting down stops at 1. Counting up needs no limit here, as setUseCount() cuts it to what
    // can be used.
    bindHold("Button_Use_Jian", [this] { setUseCount(std::max<int64_t>(m_count - 1, 1)); });
    bindHold("Button_Use_Jia", [this] { setUseCount(m_count + 1); });
}

void AlertBoxWindow::onClose() {
    PushEvent(EventId::kJourneyChapterChanged);
}

// Others look at what has changed when the box closes.
void AlertBoxWindow::close() {
    PushEvent(kClose);
}

void AlertBoxWindow::show(const Params& params) {
    m_mode = params.number(0);
    // Forgets an earlier energy offer, so that onTick() does not bring it up over another dialog.
    m_shownPurchases = -1;
    for (const char* panel : kPanels)
        setShown(panel, false);
    switch (m_mode) {
        case EnergyItems:
            return showEnergyItems();
        case BuyEnergy:
            // The value of the second parameter does not matter, only that it is there.
            return showEnergyOffer(params.count() == 2);
        case Diamonds:
            return setShown("DiamondCharge", true);
        case StageReset:
            return showResetOffer(params.number(1));
        case Sell:
            // When the item does not exist showItem() has already destroyed the window, so no
            // count may be set after it.
            if (showItem("SellWindow", params.number(1))) setSaleCount(1);
            return;
        case Use:
            if (showItem("UseWindow", params.number(1))) setUseCount(mostToUse());
            return;
    }
}

// Energy

void AlertBoxWindow::showEnergyItems() {
    setShown("Item_Lists", true);
    if (fillEnergyItems() > 0) return;
    // With nothing to eat or drink the dialog turns into the purchase offer. m_mode stays
    // EnergyItems, though, so other code has to look at the panel to tell the two apart.
    setShown("Item_Lists", false);
    showEnergyOffer(false);
}

int AlertBoxWindow::fillEnergyItems() {
    std::vector<const ItemData*> items = ItemDataManager::m_pMySelf->GetItemByFuncType(kGivesEnergy);
    // Items he owns none of get no row, and the returned count is how callers learn that the list
    // is empty.
    items.erase(std::remove_if(items.begin(), items.end(),
                               [](const ItemData* item) { return owned(item->m_nId) <= 0; }),
                items.end());
    m_energyItems.fill(int(items.size()), [&](const Form& row, int i) {
        const ItemData* item = items[size_t(i)];
        row.setText("lbl_name", item->m_strName);
        row.setText("lbl_describe", item->m_strDescription);
        row.setText("lbl_num", owned(item->m_nId));
        showItemIcon(row.find("icon_bg"), item);
        // The id is copied into the callback, because the vector of items is gone by the time the
        // button is pressed.
        row.bindClick("btn_use", [id = item->m_nId] {
            CS21201 request;
            request.set_itemtemplateid(id);
            send(request);
        });
    });
    return int(items.size());
}

void AlertBoxWindow::updateEnergyItems() {
    // The visibility check matters: after the change to the purchase offer the mode is still
    // EnergyItems, and the empty list would otherwise close that offer. The list is refilled as
    // part of the condition.
    if (m_mode == EnergyItems && find("Item_Lists")->isVisible() && fillEnergyItems() == 0) close();
}

void AlertBoxWindow::showEnergyOffer(bool isFollowUp) {
    setShown("Lbl_tittle_1", !isFollowUp);
    setShown("Lbl_tittle_2", isFollowUp);
    const int most = vip().m_nEnergyTimes, done = energyPurchases().doneOf(most);
    // Remembered so that onTick() can see the count fall back to 0 on a new day. It reacts only to
    // a number above 0, so redrawing at 0 does not repeat itself.
    m_shownPurchases = done;
    // Prices are numbered from 1: after 2 of 5 purchases row 3 is offered and 3 are left. At the
    // limit, or without such a row, the panel without purchases shows instead.
    const BuyEnergyData* offer =
        done < most ? TDataManager<BuyEnergyData>::m_pMySelf->GetDataByID(done + 1) : nullptr;
    setShown("buyTili", offer != nullptr);
    setShown("Image_buy_notimes", offer == nullptr);
    if (!offer) return;
    setText("Lbl_currentTimes", most - done);
    setText("Lbl_maxTimes", most);
    setText("Lbl_diamond", offer->m_nPrice);
    setText("Lbl_tili", localPlayer().getPbLogicParam().buyenergyvalue());
}

void AlertBoxWindow::buyEnergy() {
    const int most = vip().m_nEnergyTimes;
    // Below the limit the box stays open, and the event after the purchase draws the next offer.
    // At the limit it reports its closing, goes and leaves a message.
    if (energyPurchases().doneOf(most) < most) return send(CS21015());
    PushEvent(EventId::kMissionRewardClosed);
    Destroy();
    WidgetMessageBox::DoModal(kNotice, kNoEnergyLeft);
}

// Another try at a stage

void AlertBoxWindow::showResetOffer(int stageId) {
    m_stageId = stageId;
    int left = resetsLeft(stageId);
    if (left <= 0) {
        close();
        WidgetMessageBox::DoModal(kNotice, kNoResetLeft);
        return;
    }
    setShown("TimeReset", true);
    // The number of the next reset: with 5 allowed and 3 left, 2 are used and the price of the 3rd
    // is shown.
    int which = vip().m_nJourneyResetTimes - left + 1;
    const JourneyTimesData* offer = TDataManager<JourneyTimesData>::m_pMySelf->GetDataByID(which);
    setText("TR_Lbl_num", offer ? offer->m_nPrice : 0);
}

void AlertBoxWindow::resetStage() {
    const JourneySingleData* stage = TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(m_stageId);
    const auto* state = journey().getJourneySingState(m_stageId);
    // Tries that are left again mean that the stage needs no reset, so nothing is bought and the
    // box just closes.
    const bool isNewDay = state && state->m_nRemainChallengeTimes.left() > 0;  // since the offer was made
    if (stage && !isNewDay && resetsLeft(m_stageId) > 0) {
        CS21405 request;
        request.set_journeyid(m_stageId);
        request.set_journeygroupid(stage->m_Group.m_nId);
        send(request);
    }
    close();
}

// Items

bool AlertBoxWindow::showItem(const std::string& panelName, int itemId) {
    const ItemData* item = items().GetItemById(itemId);
    // The caller learns of the failure by the result; the window is already being destroyed and
    // must not be filled further.
    if (!item) {
        engine::log("The alert box is to show the item %d, which does not exist", itemId);
        Destroy();
        return false;
    }
    m_itemId = itemId;
    Form panel = part(panelName);
    panel.widget()->setVisible(true);
    showItemIcon(panel.find("Image_icon_bg"), item)->setScale(1.1f);
    panel.setText("Label_item_name", item->m_strName);
    panel.setTextColor("Label_item_name", qualityColor(item->m_nQuality));
    panel.setText("Label_item_des", item->m_strDescription);
    showOwned(panel, owned(itemId));
    return true;
}

void AlertBoxWindow::onTick() {
    // The step buttons are bound for selling only, so they need their ticks in that mode alone.
    if (m_mode == Sell) m_saleButtons.tick();
    // At midnight the kitchen opens again.
    if (m_shownPurchases > 0 && energyPurchases().doneOf(vip().m_nEnergyTimes) == 0) showEnergyOffer(false);
}

void AlertBoxWindow::setSaleCount(int64_t count) {
    // Of 7 owned, a wish for 9 becomes 7 and a wish for 0 becomes 1.
    m_count = std::max<int64_t>(std::min(count, owned(m_itemId)), 1);
    const ItemData* item = items().GetItemById(m_itemId);
    // m_count has 64 bits, so the total is multiplied in that width too.
    setText("Label_41_0", item ? m_count * item->m_nSellPrice : 0);
    setText("Label_41_0_0", m_count);
}

void AlertBoxWindow::sell() {
    CS21203 request;
    request.set_itemtemplateid(m_itemId);
    request.set_amount(int(m_count));
    send(request);
}

int64_t AlertBoxWindow::mostToUse() const {
    const ItemData* item = items().GetItemById(m_itemId);
    if (!item) return 0;
    int64_t most = owned(m_itemId);
    // These types use up one of the other item each time, and the use parameter is that item's id.
    // With 8 of the one and 3 of the other, 3 can be used. The cap of 100 at once comes last and
    // holds for all types.
    if (item->m_nFuncType == 4 || item->m_nFuncType == 5) most = std::min(most, owned(item->m_nUseParameter));
    return std::min(most, kMostAtOnce);
}

void AlertBoxWindow::setUseCount(int64_t count) {
    // Unlike for a sale, 0 is allowed here: it shows that nothing can be used.
    m_count = std::min(count, mostToUse());
    setText("Label_UseNum", m_count);
}

void AlertBoxWindow::use() {
    // A count of 0 comes from mostToUse() when the item or its counterpart has run out, and then
    // no request goes out.
    if (m_count <= 0) return;
    CS21201 request;
    request.set_itemtemplateid(m_itemId);
    request.set_amount(int(m_count));
    send(request);
}
