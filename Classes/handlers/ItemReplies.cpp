/*
 * Applies the answers to using, selling and buying items. Successful answers update the player,
 * and the bag where items leave it, before pushing events, so windows that refresh read new
 * amounts. Tips about energy and gold are differences, which is why old values are read before the
 * update.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Items.pb.h"
#include "records/Shops.pb.h"
#include "state/RewardShowDataManager.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/ItemTables.h"

// The reply carries the new total of energy, not the gain, so it is compared with what the player
// has now: 50 held and 80 in the reply give 30. Without an energy property the gain is 0.
static int64_t energyGained(const PB_RewardsResult& result) {
    for (const PB_RoleProperty& property : result.roleproperties())
        if (property.type() == PB_RoleProperty::energy)
            return gainedAmount(localPlayer().GetPlayerEnergy(), property.value());
    return 0;
}

static void onUseItem(const SC21202& reply) {
    const PB_ItemProcessResult& result = reply.itemprocessresult();
    // Worked out before LoadRewardsResultData, because the comparison needs the player's energy
    // from before the use.
    int64_t energy = energyGained(result.rewardsresult());
    if (energy > 0) showTip(171, energy);
    RewardShowDataManager::m_pMySelf->setRewardShowData(result.rewards());
    localPlayer().LoadRewardsResultData(result.rewardsresult());
    items().UpdateItemAmount(result.deleteditem());
    if (!result.rewards().empty()) Screen::get().ShowGain(toGoods(result.rewards()));
    pushEvent(EventId::kHeroItemUsed);
    pushEvent(EventId::kItemUsed);
    Screen::get().GuideNext();
}

// kHeroItemUsed goes out on failure as on success, so its listeners hear of both outcomes, while
// kItemUsed is kept for a use that worked.
static void onUseItemFailed() {
    pushEvent(EventId::kHeroItemUsed);
}

static void takeSale(const PB_ItemSellResult& result) {
    // Read before the update for the tip below: 1000 before and 1250 after show 250.
    int64_t gold = localPlayer().GetPlayerGold();
    items().UpdateItemAmount(result.deleteditem());
    localPlayer().UpdatePlayerProperty(result.roleproperties());
    showTip(349, gainedAmount(gold, localPlayer().GetPlayerGold()));
}

static void onSellItem(const SC21204& reply) {
    takeSale(reply.itemsellresult());
    playSound(1004);
    pushEvent(EventId::kItemSold);
}

static void onSellItems(const SC21206& reply) {
    takeSale(reply.itemsellresult());
    pushEvent(EventId::kShopGoodsChanged);
}

static void onBuyExpItem(const SC21208& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowRewards({toGoods(reply.reward())});
    pushEvent(EventId::kExpItemBought);
}

const PacketFactoryTable kItemReplies = {
    handledBy<onUseItem, onUseItemFailed>,
    handledBy<onSellItem>,
    handledBy<onSellItems>,
    handledBy<onBuyExpItem>,
};
