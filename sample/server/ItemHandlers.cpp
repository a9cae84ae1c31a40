/*
 * Turns items into something else: used up for their contents or effect, sold for gold, or bought
 * for gold ingots. Using and buying settle a refusal before the player is changed, so he keeps
 * what he had. What an item brings depends on its table row, and the reply collects the changes
 * made along the way.
 */
#include "messages/Items.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// What using an item does: the column funcType of its table.
enum Use {
    // An item with a funcType other than these has no effect: onUseItem refuses it and takes
    // nothing.
    kEnergy = 1,
    kWoodenChest = 3,
    kSilverChest = 4,
    kGoldChest = 5,
    kExperience = 10,
    kBattlePoints = 11,
    kChoice = 16
};

// The goods in one item; onUseItem multiplies them by the number used. Empty for experience and
// battle points, which are handled there, and for a choice out of range, which is refused before
// the box is taken.
static std::vector<PB_Reward> contentsOf(const TableRow& item, int choice) {
    switch (item.number("funcType")) {
        case kEnergy:
            return {makeReward(PB_Reward::energy, item.number("useParameter"))};
        case kWoodenChest:
            return {makeReward(PB_Reward::gold, 2000), makeReward(PB_Reward::item, 3, 3101)};
        case kSilverChest:
            return {makeReward(PB_Reward::gold, 10000), makeReward(PB_Reward::item, 2, 2113)};
        case kGoldChest:
            return {makeReward(PB_Reward::gold_ingot, 100), makeReward(PB_Reward::item, 1, 2114)};
        case kChoice: {
            std::vector<PB_Reward> all =
                tableRow("box_reward_choose", item.number("useParameter")).goods("reward");
            if (choice >= 0 && choice < int(all.size())) return {all[choice]};
        }
    }
    return {};
}

static void onUseItem(Player& player, const CS21201& request, SC21202& reply) {
    const int amount = std::clamp(request.amount(), 1, 9999);
    // Read in two ways: as the hero who is to learn, or as the index, from 0, of the chosen
    // reward. The -1 fits no choice.
    const int param = request.param().empty() ? -1 : int(request.param(0));
    const TableRow& item = tableRow("item", request.itemtemplateid());
    const int use = item.number("funcType");
    // For these two chests useParameter is the template of the key. Each chest takes one, so
    // opening 3 needs 3 keys.
    const int key = use == kSilverChest || use == kGoldChest ? item.number("useParameter") : 0;
    if (player.ownedOf(request.itemtemplateid()) < amount || (key > 0 && player.ownedOf(key) < amount)) {
        player.refuse("You don't have that many.");
        return;
    }
    PB_ItemProcessResult& result = *reply.mutable_itemprocessresult();
    PB_RewardsResult& changes = *result.mutable_rewardsresult();
    std::vector<PB_Reward> contents = contentsOf(item, param);
    PB_Hero* hero = findHero(player, param);
    if (use == kExperience && hero) {
        PB_HeroPropertyNotify& notify = *changes.add_heropropertynotify();
        notify.set_heroid(hero->heroid());
        teach(player, *hero, item.number("useParameter") * amount, notify.mutable_herochangedproperties(),
              changes.mutable_roleproperties());
    } else if (use == kBattlePoints) {
        player.change(PB_RoleProperty::bp, item.number("useParameter") * amount,
                      changes.mutable_roleproperties());
    } else if (contents.empty()) {
        // Experience for a hero who isn't found ends here too, since its contents are empty.
        // Nothing has been deleted yet.
        player.refuse("Nothing happens.");
        return;
    }
    *result.add_deleteditem() = player.changeItem(request.itemtemplateid(), -amount);
    if (key > 0) *result.add_deleteditem() = player.changeItem(key, -amount);
    for (PB_Reward& reward : contents) {
        // Three wooden chests bring 6000 gold and 9 of item 3101.
        reward.set_amount(reward.amount() * amount);
        *result.add_rewards() = reward;
        player.give(reward, &changes);
    }
}

static void sell(Player& player, int templateId, int amount, PB_ItemSellResult& result) {
    const int price = tableRow("item", templateId).number("sellPrice");
    // Without a price nothing is sold, and asking for more than he owns sells what he owns.
    amount = price > 0 ? std::clamp(amount, 0, player.ownedOf(templateId)) : 0;
    *result.add_deleteditem() = player.changeItem(templateId, -amount);
    // Widened before the multiplication, as the product may not fit an int.
    player.change(PB_RoleProperty::gold, (long long)price * amount, result.mutable_roleproperties());
}

static void onSellItem(Player& player, const CS21203& request, SC21204& reply) {
    sell(player, request.itemtemplateid(), request.amount(), *reply.mutable_itemsellresult());
}

static void onSellItems(Player& player, const CS21205& request, SC21206& reply) {
    // The stock is read anew for each entry, so a template listed twice brings nothing the second
    // time.
    for (int templateId : request.itemtemplateid())
        sell(player, templateId, player.ownedOf(templateId), *reply.mutable_itemsellresult());
}

static void onBuyExpItem(Player& player, const CS21207& request, SC21208& reply) {
    const int amount = std::clamp(request.amount(), 1, 100);
    const int price = tableRow("buy_exp", request.itemtemplateid()).number("price");
    if (price <= 0) {
        player.refuse("That is not for sale.");
        return;
    }
    // Payment comes before the goods: when it fails, the reply names no reward and nothing is
    // given.
    if (!player.pay(PB_RoleProperty::gold_ingot, price * amount,
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    *reply.mutable_reward() = makeReward(PB_Reward::item, amount, request.itemtemplateid());
    player.give(reply.reward(), reply.mutable_rewardsresult());
}

// A const at this level would be local to its file without extern.
extern const HandlerTable kItemHandlers = {
    handledBy(onUseItem),
    handledBy(onSellItem),
    handledBy(onSellItems),
    handledBy(onBuyExpItem),
};
