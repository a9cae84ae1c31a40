/*
 * Draws the rows of an activity made up of steps with rewards, and asks the server for the reward
 * of a step. showRow() lets buttonsOf() work out from the step's state which buttons appear and
 * which respond, then binds them to take() or to the recharge. The same rows serve several kinds
 * of activity; take() finds out the kind from the selected tab at the moment of the tap and picks
 * the request for it.
 */
#include "messages/MarketActivities.pb.h"
#include "systems/Requests.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

using engine::Color3B;
using Step = TimesActivityItemDataStruct;

namespace {

constexpr int kNotYet = 406;
const Color3B kReached(248, 233, 108), kOpen(81, 237, 255);

// What can be done about a step. The button for buying comes beside the others.
struct Buttons {
    // These three say what is seen, the two below what responds; showRow() also picks the wording
    // by the latter two.
    bool get = false, recharge = false, buy = false;
    bool canTake = false, canRecharge = false;
};

// Plain steps show either get or recharge. Steps with m_bSign then overrule part of that: for them
// buy follows from being reached and not from a price.
Buttons buttonsOf(const Step& step) {
    const bool isReached = step.m_nRewardStatus != Step::NotReached;
    const bool hasPrice = step.m_bExtra && step.m_nBuyPrice > 0;
    Buttons buttons;
    buttons.get = isReached;
    buttons.recharge = !isReached;
    buttons.buy = hasPrice;
    buttons.canTake = step.m_nRewardStatus != Step::Taken;  // before its time it says so
    buttons.canRecharge = step.m_bExtra && !hasPrice;
    if (step.m_bSign) {
        // Signing goes on one day at a time: with 3 days signed only target 4 offers the recharge,
        // and only while m_nDayRecharge is 0.
        const bool isNext = step.m_nTarget == step.m_nTotalSignDays + 1 && step.m_nDayRecharge == 0;
        buttons.recharge = !isReached && isNext;
        buttons.canRecharge = !isReached;
        buttons.buy = isReached;
    }
    return buttons;
}

// The layout has one place, of which each reward gets a copy.
void showRewards(const Form& row, const std::vector<GoodsItem>& rewards) {
    constexpr float kGap = 10;
    engine::Widget* place = row.find("itemIcon");
    place->setVisible(!rewards.empty());
    if (rewards.empty()) return;
    std::vector<engine::Widget*> places{place};
    // The copies are made before an icon goes into the place, or they would contain it too.
    while (places.size() < rewards.size()) {
        places.push_back(place->clone());
        place->getParent()->addChild(places.back());
    }
    // A place 80 wide gives steps of 90, so the third reward sits 180 to the right of the first.
    const float step = place->getContentSize().width + kGap;
    for (size_t i = 0; i < rewards.size(); ++i) {
        places[i]->setPositionX(place->getPositionX() + float(i) * step);
        fillPlace(showIcon(places[i], rewards[i]));
    }
}

void showPrices(const Form& row, const Step& step) {
    constexpr float kBesideTheNumber = 90;
    row.setText("SellPrice", step.m_nOriginalPrice);
    row.setText("DiscountPrice", step.m_nSignBuyPrice);
    engine::Widget* line = row.find("Panel_128");
    // Follows the width of the number, so the text must be set before: a number 60 wide gives 150.
    line->setContentSize(
        {row.find("SellPrice")->getContentSize().width + kBesideTheNumber, line->getContentSize().height});
}

}  // namespace

void MarketActivityWindow::TimesActivityStruct::showRow(const Form& row, int index) {
    const Step& step = marketActivities().m_Times.m_vecItem[size_t(index)];
    const bool isReached = step.m_nRewardStatus != Step::NotReached;
    row.setFittingText("itemTittle", step.m_strLabel);
    row.setTextColor("itemTittle", isReached ? kReached : kOpen);
    row.setText("itemProgress", step.m_strProgress);
    showRewards(row, step.m_vecReward);

    const Buttons buttons = buttonsOf(step);
    const auto showButton = [&](const char* name, bool isShown, bool isEnabled,
                                std::function<void()> tapped) {
        row.bindClick(name, std::move(tapped));
        row.setShown(name, isShown);
        row.setEnabled(name, isEnabled);
    };
    // Keeps a copy of the step, since the data that the reference points into may be replaced
    // while the row is still there.
    const auto take = [this, step] { this->take(step); };
    showButton("itemTemplate_Get", buttons.get, buttons.canTake, take);
    showButton("itemBtnBuy", buttons.buy, buttons.canTake, take);
    showButton("itemTemplate_LeaveFor", buttons.recharge, buttons.canRecharge, askForRecharge);

    row.setShownIfThere("recharge", buttons.canRecharge);
    row.setShownIfThere("notYet", !buttons.canRecharge);
    row.setShownIfThere("buy", buttons.canTake);
    row.setShownIfThere("paid", !buttons.canTake);
    // A layout may lack these words, so word can be null.
    engine::Widget* word = row.findIfThere(buttons.canTake ? "buy" : "paid");
    // For a sign step buy doesn't stand for a price, so the diamond and its number stay hidden.
    const bool hasPrice = buttons.buy && !step.m_bSign;
    row.setShown("itemIconDiamond", hasPrice);
    row.setShown("itemCostCount", hasPrice);
    row.setText("itemCostCount", step.m_nBuyPrice);
    if (word && hasPrice)
        placeInRow({word, row.find("itemIconDiamond"), row.find("itemCostCount")});
    else if (word)
        placeInRow({word});
    // The progress gives way to a price.
    constexpr float kProgress = 556, kProgressWithPrice = 300;
    if (step.m_bExtra) row.find("itemProgress")->setPositionX(hasPrice ? kProgressWithPrice : kProgress);
    row.setShown("itemSellPrice", step.m_bSign);
    row.setShown("itemDiscountPrice", step.m_bSign);
    if (step.m_bSign) showPrices(row, step);
}

// Each kind of activity has a request of its own, which names the step in its own way. Some answer a step
// that isn't reached without the server.
void MarketActivityWindow::TimesActivityStruct::take(const Step& step) {
    const TimesActivityDataStruct& activity = marketActivities().m_Times;
    const auto& tabs = marketActivities().getTabs();
    const auto selected = size_t(marketActivities().m_nSelectedTab);
    if (selected >= tabs.size()) return;  // all events have ended
    const int kind = tabs[selected].m_nHandleType;
    const bool isForMoney = kind == continuous_recharge || kind == single_recharge || kind == sign_recharge;
    if (isForMoney && step.m_nRewardStatus == Step::NotReached) return WidgetTip::ShowTip(kNotYet);

    // The messages share no setter, so the pointer to it comes along with the request: a step with
    // target 7 of continuous_login ends in set_logindays(7). What the target means depends on the
    // kind, such as an amount for single_recharge. A kind that isn't listed below sends nothing.
    const auto ask = [&](auto request, auto setStep) {
        (request.*setStep)(step.m_nTarget);
        send(request);
    };
    switch (kind) {
        case continuous_login:
            return ask(requestFor<CS23821>(activity), &CS23821::set_logindays);
        case times_target:
            return ask(requestFor<CS23823>(activity), &CS23823::set_times);
        case consume_total:
            return ask(requestFor<CS23841>(activity), &CS23841::set_consume);
        case continuous_recharge:
            return ask(requestFor<CS23843>(activity), &CS23843::set_id);
        case single_recharge:
            return ask(requestFor<CS23847>(activity), &CS23847::set_rechargeamount);
        case sign_recharge:
            return ask(requestFor<CS23849>(activity), &CS23849::set_signdays);
    }
}
