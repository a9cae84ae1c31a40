/*
 * Lists the products that the server offers, and keeps them up to date while the window is open.
 * open() builds the columns and remembers each product's cell in m_cells, so that refresh() can
 * fill the same cells again. Products and cells are matched by index alone, which holds just as
 * long as their number stays the same.
 */
#include "windows/shop/VipRechargeWindow.h"

#include "messages/Recharge.pb.h"
#include "state/PayListDataManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/AppServices.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/WindowManager.h"
#include "windows/shop/VipBar.h"

using std::to_string;

static constexpr int kCurrency = 395;

VipRechargeWindow::VipRechargeWindow() : IWindow("VipRechargeWindow") {
    handle({
        {EventId::kShowRecharge, Loads,
         [this] {
             // A window already in view is refreshed instead of opened again, which would throw
             // the list back to its left end.
             if (IsVisible()) return PushEvent(EventId::kRechargeChanged);
             Show(true);
             open();
         }},
        {EventId::kRechargeChanged, WhileOpen, [this] { refresh(); }},
        {EventId::kCloseRecharge, WhileOpen, [this] { Destroy(); }},
    });
}

void VipRechargeWindow::onLoad() {
    bindClick("viprecharge/back", [this] { leave(); });
    bindClick("viprecharge/privilege", [] { enterVipGifts(-1); });
    m_columns = TemplateList(*this, "viprecharge/list", {"viprecharge/good/panel"});
}

void VipRechargeWindow::open() {
    PushEvent(EventId::kRequestFinished);
    PushEvent(EventId::kCloseVipPrivilege);
    showVipBar(*this, "viprecharge");
    showProducts();
}

void VipRechargeWindow::showProducts() {
    const PayListDataManager& products = payList();
    m_columns.clear();
    m_columns.list()->jumpToLeft();
    m_cells.clear();
    // Lives across the loop, because an odd product goes into the column that the one before it
    // has added. Five products make three columns, and in the last one the lower half is not
    // filled.
    Form column;
    for (int i = 0; i < products.getGoodAmountsFromServer(); ++i) {
        if (i % 2 == 0) column = m_columns.add();
        m_cells.push_back(column.part(i % 2 == 0 ? "viprecharge/good/up" : "viprecharge/good/down"));
        m_cells.back().widget()->setVisible(true);
        showProduct(m_cells.back(), *products.getDataByIdxFromSever(i));
    }
}

void VipRechargeWindow::refresh() {
    showVipBar(*this, "viprecharge");
    const PayListDataManager& products = payList();
    // With another number of products the cells no longer match, so the list is built anew.
    // Otherwise it keeps its place.
    if (int(m_cells.size()) != products.getGoodAmountsFromServer()) return showProducts();
    for (size_t i = 0; i < m_cells.size(); ++i)
        showProduct(m_cells[i], *products.getDataByIdxFromSever(int(i)));
}

// Asks at once and then six times more, the last time after 26 seconds, because a single early
// request could come before the payment is known. Does nothing if the window is not loaded.
void VipRechargeWindow::refreshAfterPurchase() {
    if (!IsLoad()) return;
    const auto ask = [] {
        CS23901 request;
        request.set_looprefresh(true);
        request.set_spareappid(AppServices::get().m_nSpareAppId);
        sendQuietly(request);
    };
    ask();
    for (float seconds : {2.0f, 6.0f, 11.0f, 16.0f, 21.0f, 26.0f})
        after(seconds, ask);
}

// The letters are words and signs of the font: see prices.fnt.
void VipRechargeWindow::showProduct(const Form& cell, const GoodData& product) {
    cell.setText("viprecharge/good/price", langText(kCurrency) + to_string(product.m_nPrice));
    engine::Widget* place = cell.find("viprecharge/good/item");
    // The cell may have been filled before, and its old picture would stay beneath the new one.
    place->removeAllChildren();
    if (auto* picture = engine::ImageView::create(product.m_strIcon)) place->addChild(picture);

    const std::string now = to_string(product.m_nImmediateAmount);
    std::string name, above, below;
    bool isRecommended = true;
    if (product.m_nMonthCardType == 1 || product.m_nMonthCardType == 2) {
        const std::string daily = to_string(product.m_nDayAmount);
        name = product.m_nMonthCardType == 1 ? "y" : "Y";
        // 0 days left still counts as running. A running card with 12 days and 100 a day reads
        // "s12d" over "mk100z"; one to be bought, with 300 at once and 100 a day for 30 days,
        // reads "g300z,m" over "k100z,c30d".
        const bool isRunning = product.m_nRemainDays >= 0;
        above = isRunning ? "s" + to_string(product.m_nRemainDays) + "d" : "g" + now + "z,m";
        below =
            isRunning ? "mk" + daily + "z" : "k" + daily + "z,c" + to_string(product.m_nEffectiveDays) + "d";
    } else {
        // An unmarked product of 980 with 98 extra is named "980z" with "e98z" below. Until it is
        // first bought, an "x" follows and it is shown as recommended. A marked one has "g980z"
        // below instead.
        const bool isNew = product.m_nBuyTimes <= 0;
        const bool isMarked = product.m_nExtraFlag == 1 || product.m_nExtraFlag == 2;
        isRecommended = isNew;
        name = !isMarked ? now + "z" : product.m_nExtraFlag == 1 ? "y" : "Y";
        if (isMarked)
            below = "g" + now + "z";
        else if (product.m_nExtraAmount > 0)
            below = "e" + to_string(product.m_nExtraAmount) + "z" + (isNew ? "x" : "");
    }
    cell.setText("viprecharge/good/diamond", name);
    // Set even when empty, so that a cell filled again keeps no words from before.
    cell.setText("viprecharge/good/des/up", above);
    cell.setText("viprecharge/good/des/down", below);
    cell.setShown("viprecharge/good/recommend", isRecommended);
}

// The gifts for recharging that lie below want to know what has changed.
void VipRechargeWindow::leave() {
    const WindowManager& windows = *WindowManager::m_pMySelf;
    if (windows.IsWindowVisible("FirstRechargeWindow")) {
        PushEvent(EventId::kCloseFirstRecharge);
        send(CS23903());
    } else if (windows.IsWindowVisible("RechargeReturnWindow")) {
        PushEvent(EventId::kCloseRechargeReturn);
        enter(Place::RechargeReturn);
    } else {
        PushEvent(EventId::kCloseRecharge);
    }
    PushEvent(EventId::kAskForReminders);
}
