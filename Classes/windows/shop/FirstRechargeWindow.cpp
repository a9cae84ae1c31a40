/*
 * Shows the reward of the first row of the VIP table and one of two buttons, by the recharge
 * status that payList() keeps. The server's answer only changes that status, and show() draws
 * everything again from it.
 */
#include "windows/shop/FirstRechargeWindow.h"

#include "messages/Recharge.pb.h"
#include "state/PayListDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/VipTables.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"

namespace {

enum Status { kNotYet, kReady, kTaken };
constexpr size_t kPlaces = 5;

void leave() {
    IWindow::PushEvent(EventId::kCloseFirstRecharge);
    IWindow::PushEvent(EventId::kRemindersChanged);
}

}  // namespace

FirstRechargeWindow::FirstRechargeWindow() : IWindow("FirstRechargeWindow") {
    handle({
        {EventId::kFirstRechargeChanged, Opens, [this] { show(); }},
        {EventId::kFirstRechargeRewarded, WhileOpen,
         [this] {
             // Set here so that show() finds neither kNotYet nor kReady and hides both buttons.
             payList().SetFirstRechargeStatus(kTaken);
             show();
         }},
        {EventId::kCloseFirstRecharge, WhileOpen, [this] { Destroy(); }},
    });
}

void FirstRechargeWindow::onLoad() {
    ::bindClick(widget(), leave);
    bindClick("firstrecharge/back", leave);
    bindClick("firstrecharge/recharge", askForRecharge);
    bindClick("firstrecharge/get", [] { send(CS23905()); });
}

void FirstRechargeWindow::show() {
    setShown("firstrecharge/recharge", payList().GetFirstRechargeStatus() == kNotYet);
    setShown("firstrecharge/get", payList().GetFirstRechargeStatus() == kReady);
    const VIPFirstData* gift = TDataManager<VIPFirstData>::m_pMySelf->GetDataByID(1);
    for (size_t i = 0; i < kPlaces; ++i) {
        engine::Widget* place = find(numbered("firstrecharge/gift/", int(i)));
        // show() runs again while the window is open, so the last icon has to go first. Places
        // beyond the rewards stay empty: with three rewards the last two of five.
        place->removeAllChildren();
        if (gift && i < gift->m_vecReward.size()) showIconAt(place, gift->m_vecReward[i]);
    }
}
