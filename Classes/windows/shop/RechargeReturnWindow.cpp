/*
 * Shows up to three rewards for recharging, each with a button that leads to the recharge or
 * fetches the reward. The event for a change opens the window and runs show(), which draws the
 * places out of diamondCat(). Taking a reward sends a request, and onRewarded() later marks it as
 * taken there and redraws just its place. If the player has just won the activity, onLoad() and
 * show() add an entrance with an effect and lock the way back for a moment.
 */
#include "windows/shop/RechargeReturnWindow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "messages/RechargeReturn.pb.h"
#include "state/DiamondCatDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

enum Status { kNotYet, kReady, kTaken };
enum Effects { kBehind = 3095, kInFront = 3094, kWon = 3098 };
constexpr int kPlaces = 3;
constexpr int kIsOver = 393;

// The diamond roll has just won it for the player.
bool isFirstTime() {
    // Stays true until show() clears it, so onLoad() must have asked before that.
    return VariableSystem::m_pMySelf->GetVariable(SettingKey::kRechargeReturnWon);
}

void recharge() {
    // Asked at the tap, since the time may run out while the window is open.
    if (diamondCat().m_RechargeReturnEnd.isRunning())
        askForRecharge();
    else
        WidgetTip::ShowTip(kIsOver);
}

}  // namespace

RechargeReturnWindow::RechargeReturnWindow() : IWindow("RechargeReturnWindow") {
    handle({
        {EventId::kRechargeReturnChanged, Opens, [this] { show(); }},
        {EventId::kRechargeReturnRewarded, WhileOpen,
         [this](const Params& params) { onRewarded(params.number(0)); }},
        {EventId::kCloseRechargeReturn, WhileOpen, [this] { Destroy(); }},
    });
}

void RechargeReturnWindow::onLoad() {
    bindClick("rechargereturn/back", [this] {
        BackInDestory();
        PushEvent(EventId::kRemindersChanged);
    });
    CreateEffectBodyEx(kBehind, find("rechargereturn/effect/back"));
    CreateEffectBodyEx(kInFront, find("rechargereturn/effect/front"));
    if (!isFirstTime()) return;
    // In show() the root is hidden for 2 seconds; the button responds again half a second after
    // that.
    find("rechargereturn/back")->setTouchEnabled(false);
    after(2.5f, [this] { find("rechargereturn/back")->setTouchEnabled(true); });
}

void RechargeReturnWindow::show() {
    for (int i = 0; i < kPlaces; ++i)
        showReward(i);
    countDown("rechargereturn/time", diamondCat().m_RechargeReturnEnd,
              [this](int seconds) { setText("rechargereturn/time", clockText(seconds)); });
    if (!isFirstTime()) return;
    // Cleared at once, so that the next change redraws the rewards without the entrance.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kRechargeReturnWon, false);
    CreateEffectBodyEx(kWon, GetRootNode(), 10, {568, 320});
    setShown("root", false);
    after(2, [this] {
        setShown("root", true);
        playAnimation("Animation0");
    });
}

void RechargeReturnWindow::showReward(int place) {
    const Form node = part("rechargereturn/node/" + std::to_string(place));
    const bool isThere = place < int(diamondCat().m_vecRechargeReturn.size());
    node.widget()->setVisible(isThere);
    if (!isThere) return;
    const DiamondCatDataManager::RechargeReturn& reward = diamondCat().m_vecRechargeReturn[size_t(place)];
    // kNotYet offers the recharge; kReady and kTaken both show the other button, which is enabled
    // only for kReady.
    const bool isOpen = reward.m_nRewardStatus == kNotYet;
    Widget* things = node.findIfThere("rechargereturn/item");
    // Made on the first call and used again afterwards, with its contents replaced.
    if (!things) {  // the node itself is the point for them
        things = placeIn(node, "rechargereturn/item");
        things->setPosition({});
    }
    things->removeAllChildren();
    if (!reward.m_vecReward.empty())
        showIconAt(things, reward.m_vecReward[0],
                   {WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip, 0.8f});
    node.setShown("rechargereturn/recharge", isOpen);
    node.setShown("rechargereturn/get", !isOpen);
    node.setEnabled("rechargereturn/get", reward.m_nRewardStatus == kReady);
    node.bindClick("rechargereturn/recharge", recharge);
    if (reward.m_nRewardStatus == kReady)
        node.bindClick("rechargereturn/get", [id = reward.m_nRewardId] {
            CS24603 request;
            request.set_rewardid(id);
            send(request);
        });
    Widget* words = node.find("rechargereturn/des");
    words->removeAllChildren();
    // Without a picture the place for the words stays empty.
    if (ImageView* picture = ImageView::create(reward.m_strDescription)) words->addChild(picture);
}

void RechargeReturnWindow::onRewarded(int rewardId) {
    auto& rewards = diamondCat().m_vecRechargeReturn;
    for (int i = 0; i < int(rewards.size()); ++i) {
        if (rewards[size_t(i)].m_nRewardId != rewardId) continue;
        rewards[size_t(i)].m_nRewardStatus = kTaken;
        // A reward beyond the three places changes in the data but has nothing to redraw.
        if (i < kPlaces) showReward(i);
    }
    // Comes after the loop, so the reward just taken no longer counts: the reminder stays only
    // while another is ready.
    diamondCat().m_bHasRechargeReturnTip = std::any_of(
        rewards.begin(), rewards.end(), [](const auto& reward) { return reward.m_nRewardStatus == kReady; });
}
