/*
 * Runs a roll for diamonds whose result is shown as five digits that stop one by one. play()
 * checks the VIP condition and the purse, starts the digits, covers the window with a mask and
 * sends the request. The event with the answer leads to stopRolling(), while refuse() is handed to
 * waitForReply() to reset everything; both finish in end(), which lifts the mask and redraws the
 * offer. The digits share m_isRolling: action sequences set and clear its flags, and onTick()
 * draws random numbers where they are set.
 */
#include "windows/shop/DiamondCatWindow.h"

#include "base/Random.h"
#include "engine/Actions.h"
#include "messages/NewServer.pb.h"
#include "state/DiamondCatDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/Purse.h"
#include "ui/RewardShowBox.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

constexpr int kDateAndHour = 602;
constexpr int kFanfare = 1243;

// From this roll on the cat wants a VIP.
struct VipRoll {
    int playCount;
    int tip;
    const char* panel;
};
constexpr VipRoll kVipRolls[] = {
    {5, 421, "diamondcat/viptip/5"},
    {6, 422, "diamondcat/viptip/7"},
    {7, 423, "diamondcat/viptip/10"},
};

const VipRoll* missingVip() {
    // Luck lifts the condition. Otherwise the play count must match a row exactly: 5 gives the
    // first row, 4 gives none.
    if (diamondCat().m_bLuck) return nullptr;
    for (const VipRoll& roll : kVipRolls)
        if (roll.playCount == diamondCat().m_nPlayCount) return &roll;
    return nullptr;
}

std::string dateText(int64_t milliseconds) {
    const std::tm date = TimeSystem::GetLocalDateBySecond(milliseconds / 1000);
    return langText(kDateAndHour, date.tm_mon, date.tm_mday, date.tm_hour);
}

}  // namespace

DiamondCatWindow::DiamondCatWindow() : IWindow("DiamondCatWindow") {
    handle({
        {EventId::kShowDiamondCat, Opens,
         [this] {
             showInfo();
             setText("diamondcat/data",
                     dateText(diamondCat().m_llOpenTime) + "-" + dateText(diamondCat().m_llCloseTime));
             // The rest of the time is split over two labels, the days and the clock.
             countDown("end", diamondCat().m_Close, [this](int seconds) {
                 setText("diamondcat/time/day", utility::time::convertDayTime(seconds).days);
                 setText("diamondcat/time/left", clockText(seconds));
             });
         }},
        {EventId::kDiamondCatRolled, WhileOpen,
         [this](const Params& params) {
             // The mere presence of the parameter counts, not its value. It is just noted here,
             // and onClose() acts on it, so the roll can be shown to its end first.
             if (params.has(0)) m_hasWonReturn = true;
             stopRolling();
         }},
        {EventId::kCloseDiamondCat, WhileOpen, [this] { Destroy(); }},
    });
}

void DiamondCatWindow::onLoad() {
    bindClick("diamondcat/back", [] {
        // The tip is cleared before the reminders are announced as changed, so that whoever
        // answers finds the new state.
        diamondCat().ClearTip();
        PushEvent(EventId::kCloseDiamondCat);
        PushEvent(EventId::kRemindersChanged);
    });
    bindClick("diamondcat/get", [this] { play(); });
}

void DiamondCatWindow::onTick() {
    for (int i = 0; i < kDigits; ++i)
        if (m_isRolling[i]) setText("diamondcat/num/" + std::to_string(i), vestra_win::Random::rand() % 10);
}

void DiamondCatWindow::onClose() {
    std::fill(std::begin(m_isRolling), std::end(m_isRolling), false);
    if (!m_hasWonReturn) return;
    // Reset before the other place is entered, so that this win does not open it a second time.
    m_hasWonReturn = false;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kRechargeReturnWon, true);
    enter(Place::RechargeReturn);
}

void DiamondCatWindow::showInfo() {
    setFittingText("diamondcat/price/total", std::to_string(localPlayer().GetPlayerGoldIngot()));
    setText("diamondcat/price/current", diamondCat().m_nPay);
    setText("diamondcat/price/high", diamondCat().m_nMaxReturn);
    setShown("diamondcat/havetimes", diamondCat().m_nPay > 0);
    setShown("diamondcat/noleft", diamondCat().m_nPay <= 0);
    showWinners();
    const VipRoll* missing = missingVip();
    setShown("diamondcat/viptip/bg", missing != nullptr);
    // Comparing addresses works because missingVip() returns a pointer into this same table.
    // Without a missing VIP no panel matches, and they are all hidden.
    for (const VipRoll& roll : kVipRolls)
        setShown(roll.panel, missing == &roll);
}

// As many as there is room for
void DiamondCatWindow::showWinners() {
    constexpr float kWidestName = 200;
    const auto& winners = diamondCat().m_vecHistory;
    // The layout sets the number of rows: the loop ends at the first index without a widget. Rows
    // beyond the last winner are hidden, so that old names do not stay.
    for (size_t i = 0;; ++i) {
        const std::string name = "diamondcat/history/" + std::to_string(i);
        if (!findIfThere(name)) return;
        setShown(name, i < winners.size());
        if (i >= winners.size()) continue;
        showShortened(find<engine::Text>(name), winners[i].m_strRoleName, kWidestName);
        const Form gain = part(name).part("diamondcat/history/diamond/get");
        gain.setFittingText("diamondcat/history/diamond", std::to_string(winners[i].m_nReturnIngot));
        placeBehind(find(name), gain.widget());
    }
}

void DiamondCatWindow::play() {
    if (const VipRoll* missing = missingVip()) return WidgetTip::ShowTip(missing->tip);
    if (!canPayDiamonds(diamondCat().m_nPay)) return;
    // Rolling starts before the answer is known. The mask keeps the window from being tapped until
    // end() lifts it.
    startRolling();
    setMask("diamondcat/mask", true);
    send(CS23711());
    waitForReply([this] { refuse(); });
}

void DiamondCatWindow::startRolling() {
    std::vector<Action*> steps;
    for (int i = 0; i < kDigits; ++i) {
        // The digits start 0.08 s apart, so the fifth joins after 0.32 s.
        steps.push_back(call([this, i] { m_isRolling[i] = true; }));
        steps.push_back(delay(0.08f));
    }
    GetRootNode()->runAction(sequence(steps));
}

// One digit after the other, the ones first. The last one shows all that is left.
void DiamondCatWindow::stopRolling() {
    // The wait outlasts the 0.4 s of startRolling(), so even an immediate answer does not stop a
    // digit that is yet to start.
    std::vector<Action*> steps = {delay(0.8f)};
    int rest = int(diamondCat().m_LastReward.m_llAmount);
    for (int i = 0; i < kDigits; ++i) {
        // 1234 gives 4, 3, 2, 1 and 0. A number too long for five digits stays whole in the last
        // one: 123456 gives 6, 5, 4, 3 and 12.
        const int number = i == kDigits - 1 ? rest : rest % 10;
        rest /= 10;
        steps.push_back(call([this, i, number] { stopDigit(i, number); }));
        steps.push_back(delay(i == kDigits - 1 ? 0.3f : 0.5f));
    }
    steps.push_back(call([this] { CreateEffectBodyEx(kFanfare, find("diamondcat/effect")); }));
    steps.push_back(delay(1.2f));
    steps.push_back(call([this] {
        // The mask goes and the offer is redrawn before the reward box opens over the window.
        end();
        RewardShowBox::DoModal(diamondCat().m_LastReward);
    }));
    GetRootNode()->runAction(sequence(steps));
}

void DiamondCatWindow::stopDigit(int digit, int number) {
    // The flag must fall, or the next tick would write a random digit over the number.
    m_isRolling[digit] = false;
    setText("diamondcat/num/" + std::to_string(digit), number);
}

void DiamondCatWindow::refuse() {
    // Comes first, because steps of startRolling() still waiting would set digits rolling again
    // after they have been put to 0.
    GetRootNode()->stopAllActions();
    for (int i = 0; i < kDigits; ++i)
        stopDigit(i, 0);
    end();
}

void DiamondCatWindow::end() {
    setMask("diamondcat/mask", false);
    showInfo();
}
