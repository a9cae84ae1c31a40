#include "PBGameMessage_1.pb.h"
#include "sample/server/Player.h"

static int ownedOf(const Player& player, int templateId) {
    for (const PB_Item& item : player.record.itembag())
        if (item.templateid() == templateId) return item.amount();
    return 0;
}

// Food gives energy, everything else turns out to be money.
static PB_Reward contentsOf(int templateId, int amount) {
    static const std::map<int, int> energy = {{2101, 20}, {2102, 60}, {2103, 120}};
    auto food = energy.find(templateId);
    PB_Reward reward;
    reward.set_type(food == energy.end() ? PB_Reward::gold : PB_Reward::energy);
    reward.set_amount(amount * (food == energy.end() ? 1000 : food->second));
    return reward;
}

static void onUseItem(Player& player, const CS21201& request, SC21202& reply) {
    const int amount = std::max(request.amount(), 1);
    if (ownedOf(player, request.itemtemplateid()) < amount) {
        player.refusal = "You don't have that many.";
        return;
    }
    PB_ItemProcessResult& result = *reply.mutable_itemprocessresult();
    *result.add_deleteditem() = player.changeItem(request.itemtemplateid(), -amount);
    *result.add_rewards() = contentsOf(request.itemtemplateid(), amount);
    player.give(result.rewards(0), result.mutable_rewardsresult());
}

static void sell(Player& player, int templateId, int amount, PB_ItemSellResult& result) {
    amount = std::clamp(amount, 0, ownedOf(player, templateId));
    *result.add_deleteditem() = player.changeItem(templateId, -amount);
    player.change(PB_RoleProperty::gold, 100 * amount, result.mutable_roleproperties());
}

static void onSellItem(Player& player, const CS21203& request, SC21204& reply) {
    sell(player, request.itemtemplateid(), request.amount(), *reply.mutable_itemsellresult());
}

static void onSellItems(Player& player, const CS21205& request, SC21206& reply) {
    for (int templateId : request.itemtemplateid())
        sell(player, templateId, ownedOf(player, templateId), *reply.mutable_itemsellresult());
}

static void onBuyExpItem(Player& player, const CS21207& request, SC21208& reply) {
    const int amount = std::clamp(request.amount(), 1, 100);
    if (!player.pay(PB_RoleProperty::gold_ingot, 5 * amount,
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    PB_Reward& reward = *reply.mutable_reward();
    reward.set_type(PB_Reward::item);
    reward.set_rewardvalue(request.itemtemplateid());
    reward.set_amount(amount);
    player.give(reward, reply.mutable_rewardsresult());
}

extern const HandlerTable kItemHandlers = {
    handledBy(onUseItem),
    handledBy(onSellItem),
    handledBy(onSellItems),
    handledBy(onBuyExpItem),
};
