/*
 * Brings the shop and the sign-in panel up to date from the server's replies. Each successful
 * reply is first written to the shop, sign-in or player state and then announced by an event, so
 * that a window can redraw from that state. Purchases and sign-in rewards also change what the
 * player owns.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Shops.pb.h"
#include "messages/SignIn.pb.h"
#include "state/RewardShowDataManager.h"
#include "state/ShopDataManager.h"
#include "state/SignInDataManager.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"

static bool isShopShown() {
    return VariableSystem::m_pMySelf->GetVariable(SettingKey::kShopShown);
}

static void onShop(const SC22502& reply) {
    arriveByLink();
    shops().updateShopBroadData(reply);
    // An open shop is only told to redraw, while a closed one is opened. Both read the data stored
    // just before.
    pushEvent(isShopShown() ? EventId::kShopChanged : EventId::kShowShop);
}

// Updates a single purchase in place: the properties and rewards reach the player before the gain
// is shown, and the goods' own entry is replaced before the shop is told to redraw.
static void onBuyGoods(const SC22504& reply) {
    RewardShowDataManager::m_pMySelf->setRewardShowData(reply.reward());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowGain({toGoods(reply.reward())});
    shops().updateGoods(reply.goods());
    pushEvent(EventId::kShopGoodsChanged);
}

static void onRefreshShop(const SC22506& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    shops().updateShopData(reply.shop());
    pushEvent(EventId::kShopGoodsChanged);
}

static void onPrices(const SC22508& reply) {
    shops().updateGoodsPrice(reply);
    pushEvent(EventId::kShopPricesArrived);
}

static void onSignIn(const SC22702& reply) {
    signIn().updateSignInData(reply.panel());
    pushEvent(EventId::kShowSignIn);
}

// The window opens even without a reply, so a failed request doesn't leave the player's tap
// unanswered.
static void onSignInFailed() {
    pushEvent(EventId::kShowSignIn);  // with what was known before
}

static void onSignInReward(const SC22704& reply) {
    gainRewards(reply);
    signIn().updateSignInData(reply.panel());
    pushEvent(EventId::kSignInRewarded);
    // A heartbeat's reply says whether a sign-in reward is waiting, so asking now renews the
    // lobby's reminder without waiting for the next regular one.
    pollHeartbeat();
}

const PacketFactoryTable kShopReplies = {
    handledBy<onShop>,
    handledBy<onBuyGoods>,
    handledBy<onRefreshShop>,
    handledBy<onPrices>,
    handledBy<onSignIn, onSignInFailed>,
    handledBy<onSignInReward>,
};
