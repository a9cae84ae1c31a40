/*
 * Changes a player's equipment: wearing, raising, forging and refining it, fusing pieces, and
 * getting back or handing on what went into them. Limits, prices and rates come from tables. What
 * raising, forging and refining cost is also booked in player.spentOnEquipment, and returnsOf and
 * onInherit live on those books. After levels have changed, update works out the values of the
 * piece and of its wearer again. spentOn has to be called before a level changes, since its first
 * call for a piece reckons the past from the present levels.
 */
#include <set>

#include "messages/Equipment.pb.h"
#include "records/Shops.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/LineUps.h"
#include "sample/server/Tables.h"

static int typeOf(const PB_Equipment& piece) {
    return tableRow("equipment", piece.equiptemplateid()).number("type");
}

static int qualityOf(const PB_Equipment& piece) {
    return tableRow("equipment", piece.equiptemplateid()).number("quality");
}

static void onWear(Player& player, const CS21601& request, SC21602& reply) {
    PB_Hero* hero = findHero(player, request.heroid());
    Change change;
    // For an unknown hero, change stays as it was constructed, which has to mean not possible,
    // because everything after the refusal uses hero.
    if (hero)
        change = changeEquipment(player, *hero, request.operation(), request.equipmentid(),
                                 [&player](long long id) { return wearerOf(player, id); });
    if (!change.isPossible) {
        player.refuse(change.obstacle);
        return;
    }
    reply.set_heroid(hero->heroid());
    reply.set_equipoperationcode(request.operation());
    reply.mutable_tookoffequipments()->Assign(change.takenOff.begin(), change.takenOff.end());
    reply.mutable_addedequipments()->Assign(change.putOn.begin(), change.putOn.end());
    refresh(player, *hero, reply.mutable_heroproperties(), reply.mutable_roleproperties());
}

// Growing

// The piece has its new levels: its values follow, and those of who wears it.
static void update(Player& player, PB_Equipment& piece, PB_EquipmentChangeResult& result) {
    updateEquipment(piece);
    // A piece stands in the result once: a second update replaces the first.
    if (PB_Equipment* known = findIn(result.mutable_equipments(), &PB_Equipment::equipid, piece.equipid()))
        *known = piece;
    else
        *result.add_equipments() = piece;
    if (PB_Hero* hero = wearerOf(player, piece.equipid())) {
        result.mutable_heropropertynotify()->set_heroid(hero->heroid());
        refresh(player, *hero, result.mutable_heropropertynotify()->mutable_herochangedproperties(),
                result.mutable_roleproperties());
    }
}

// The price of the step from the present level to the next. The column is named after the quality:
// quality 3 reads "gold3".
static int levelPrice(const PB_Equipment& piece) {
    return tableRow("equipment_level_up_consume", {{"level", piece.level()}, {"type", typeOf(piece)}})
        .number("gold" + std::to_string(qualityOf(piece)));
}

// What has been spent on a piece, by whatever way it has got its levels. For what he was given with levels it
// is what they cost.
static Player::Spending& spentOn(Player& player, const PB_Equipment& piece) {
    // try_emplace adds an empty entry just for a piece not yet known. onInherit holds two of these
    // references at once, so the container must keep them valid when it grows.
    auto [known, isNew] = player.spentOnEquipment.try_emplace(piece.equipid());
    Player::Spending& spent = known->second;
    if (!isNew) return spent;
    auto add = [&spent](const TableRow& step) {
        const std::vector<int> materials = step.numbers("itemId"), counts = step.numbers("itemCount");
        // Lists of unequal length are read as far as both go, and a material of 0 or less counts
        // as none.
        for (size_t i = 0; i < std::min(materials.size(), counts.size()); i++)
            if (materials[i] > 0) spent.items[materials[i]] += counts[i];
        spent.gold += step.number("gold");
    };
    PB_Equipment young = piece;
    // Adds up the steps behind it: a piece at level 4 gets the prices at levels 1, 2 and 3.
    for (young.set_level(1); young.level() < piece.level(); young.set_level(young.level() + 1))
        spent.gold += levelPrice(young);
    // Forging starts from 0 and its rows are named by the level they lead to, so forge level 2
    // means rows 1 and 2. Refining goes the same way.
    for (int step = 1; step <= piece.forgelevel(); step++)
        add(tableRow("equipment_forge_level_up",
                     {{"equipId", piece.equiptemplateid()}, {"forgeLevel", step}}));
    for (int step = 1; step <= piece.refinelevel(); step++)
        add(tableRow("equipment_refine_level_up",
                     {{"level", step}, {"type", typeOf(piece)}, {"quality", qualityOf(piece)}}));
    return spent;
}

static bool raise(Player& player, PB_Equipment& piece, PB_EquipmentChangeResult& result) {
    // The forge level sets one limit, the player's own level the other: with 40 and 25 the piece
    // stops at 25.
    const int limit = tableRow("equipment_level_limit", piece.forgelevel()).number("maxLevel");
    if (piece.level() >= std::min<long long>(limit, player.amountOf(PB_RoleProperty::level)))
        return player.refuse("It can't grow any further now.");
    const int price = levelPrice(piece);
    // Comes before set_level: a new entry for a piece at level 3 holds two steps, and this price
    // becomes the third. Reckoned afterwards, the third would count twice. Updating the values is
    // left to the caller.
    Player::Spending& spent = spentOn(player, piece);
    if (!player.pay(PB_RoleProperty::gold, price, result.mutable_roleproperties())) return false;
    spent.gold += price;
    piece.set_level(piece.level() + 1);
    return true;
}

// False, and a refusal, when he can't pay all of it.
static bool pay(Player& player, const PB_Equipment& piece, int gold, const std::vector<int>& items,
                const std::vector<int>& counts, PB_EquipmentChangeResult& result) {
    if (items.size() != counts.size()) return player.refuse("That can't be done.");
    // All materials are checked before anything is taken, and the gold, which can still fail, goes
    // before them.
    for (size_t i = 0; i < items.size(); i++)
        if (player.ownedOf(items[i]) < counts[i]) return player.refuse("Something is missing for that.");
    Player::Spending& spent = spentOn(player, piece);
    if (!player.pay(PB_RoleProperty::gold, gold, result.mutable_roleproperties())) return false;
    spent.gold += gold;
    for (size_t i = 0; i < items.size(); i++) {
        *result.add_changeditems() = player.changeItem(items[i], -counts[i]);
        spent.items[items[i]] += counts[i];
    }
    return true;
}

static void forge(Player& player, PB_Equipment& piece, PB_EquipmentChangeResult& result) {
    const TableRow& row = tableRow("equipment_forge_level_up", {{"equipId", piece.equiptemplateid()},
                                                                {"forgeLevel", piece.forgelevel() + 1}});
    if (!row) {
        player.refuse("It can't be forged any further.");
    } else if (pay(player, piece, row.number("gold"), row.numbers("itemId"), row.numbers("itemCount"),
                   result)) {
        piece.set_forgelevel(piece.forgelevel() + 1);
        update(player, piece, result);
    }
}

static void onRaise(Player& player, const CS21603& request, SC21604& reply) {
    PB_EquipmentChangeResult& result = *reply.mutable_equipmentchangeresult();
    PB_Hero* hero = findHero(player, request.heroid());
    PB_Equipment* piece = findEquipment(player, request.equipmentid());
    reply.set_operation(request.operation());
    if (request.operation() == EquipOperation::ONE_KEY_LEVEL_UP) {
        for (long long id : hero ? idsOf(hero->equipments()) : std::vector<long long>()) {
            PB_Equipment* worn = findEquipment(player, id);
            const int before = worn ? worn->level() : 0;
            // The body is empty because raise does the work, and returns false once level or gold
            // stops it. update then runs once per piece, not once per level, and not at all if
            // nothing has risen.
            while (worn && raise(player, *worn, result)) {
            }
            if (worn && worn->level() > before) update(player, *worn, result);
        }
        if (result.equipments_size() > 0) player.refusal.clear();  // it went as far as it could
    } else if (!piece) {
        player.refuse("That piece is gone.");
    } else if (request.operation() == EquipOperation::FORGE) {
        forge(player, *piece, result);
    } else {
        int raised = 0;
        // Between 1 and 10 steps, whatever the request says: 0 means 1, 50 means 10. If the first
        // step fails, its refusal stays; a stop after that counts as success.
        while (raised < std::clamp(request.times(), 1, 10) && raise(player, *piece, result))
            raised++;
        if (raised == 0) return;
        player.refusal.clear();
        update(player, *piece, result);
    }
}

static void onRefine(Player& player, const CS21609& request, SC21610& reply) {
    constexpr int kCork = 911, kLifebelt = 921;
    PB_Equipment* piece = findEquipment(player, request.equipmentid());
    PB_EquipmentChangeResult& result = *reply.mutable_refineresult();
    // The key -1 is meant to find no row, so the one test below covers a missing piece as well as
    // the last level.
    const TableRow& row = piece ? tableRow("equipment_refine_level_up", {{"level", piece->refinelevel() + 1},
                                                                         {"type", typeOf(*piece)},
                                                                         {"quality", qualityOf(*piece)}})
                                : tableRow("equipment_refine_level_up", -1);
    if (!row) {
        player.refuse("It can't be refined any further.");
        return;
    }
    std::vector<int> items = {row.number("itemId")}, counts = {row.number("itemCount")};
    // The extras are paid along with the material: the cork picks the better rate below, the
    // lifebelt rules out the loss of a level.
    for (auto [isUsed, item] :
         {std::pair(request.useluckystone(), kCork), std::pair(request.useaegis(), kLifebelt)}) {
        if (!isUsed) continue;
        items.push_back(item);
        counts.push_back(1);
    }
    // Paid before the draw, so a failure costs as much as a success. It is booked as well, and
    // onDecompose gives it back.
    if (!pay(player, *piece, row.number("gold"), items, counts, result)) return;
    const TableRow& vip = tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level)));
    const double rate =
        row.value(request.useluckystone() ? "luckySuccessRate" : "successRate") + vip.value("refineBonus");
    reply.set_refinestate(SC21610::refine_fail);
    // Rates are fractions, set against a draw out of 1000: 0.2 with a bonus of 0.05 wins for draws
    // under 250.
    if (player.random(1000) < rate * 1000) {
        reply.set_refinestate(SC21610::refine_success);
        piece->set_refinelevel(piece->refinelevel() + 1);
    } else if (!request.useaegis() && piece->refinelevel() > 0 &&
               player.random(1000) < row.value("lossRate") * 1000) {
        // A failure takes a second draw to cost a level, and at 0 there is none to lose. The books
        // keep what was spent all the same.
        reply.set_refinestate(SC21610::refine_fail_downgrade);
        piece->set_refinelevel(piece->refinelevel() - 1);
    }
    update(player, *piece, result);
}

// Six pieces become one, or nothing

static void onFuse(Player& player, const CS21607& request, SC21608& reply) {
    const TableRow& row = tableRow("equipment_compose",
                                   {{"quality", request.composetype()}, {"currency", request.crrencytype()}});
    // A set, so an id sent twice counts once and the number no longer fits. It is also sorted,
    // which makes the lowest id the one that is lost on failure.
    std::set<long long> pieces(request.equipmentstuffs().begin(), request.equipmentstuffs().end());
    bool fits = row && int(pieces.size()) == row.number("pieces");
    for (long long id : pieces) {
        const PB_Equipment* piece = findEquipment(player, id);
        fits = fits && piece && qualityOf(*piece) == request.composetype() && !wearerOf(player, id);
    }
    if (!fits) {
        player.refuse("These don't melt together.");
        return;
    }
    PB_RewardsResult& result = *reply.mutable_composeresult();
    const bool isGold = request.crrencytype() == PB_EquipmentComposeCurrencyType::compose_currency_gold;
    if (!player.pay(isGold ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot, row.number("cost"),
                    result.mutable_roleproperties()))
        return;
    reply.set_composetype(request.composetype());
    reply.set_crrencytype(request.crrencytype());
    reply.set_issuccessed(player.random(1000) < row.value("successRate") * 1000);
    if (!reply.issuccessed()) {
        removeFrom(player.record.mutable_equipmentbag(), &PB_Equipment::equipid, *pieces.begin());
        pieces.erase(pieces.begin());  // one is lost, but for a little coal
        const PB_Reward coal = makeReward(PB_Reward::item, 2, 3301);
        *reply.add_returnstuffs() = coal;
        player.give(coal, &result);
        for (long long id : pieces)
            reply.add_returnequipments(id);
        return;
    }
    for (long long id : pieces)
        removeFrom(player.record.mutable_equipmentbag(), &PB_Equipment::equipid, id);
    std::vector<int> better;
    // One quality higher, each template with the same chance. The table needs at least one of
    // them, or there is nothing to draw from.
    for (const TableRow& piece : tableRows("equipment"))
        if (piece.number("quality") == request.composetype() + 1) better.push_back(piece.number("id"));
    player.give(makeReward(PB_Reward::equip, 1, better[player.random(int(better.size()))]), &result);
    // give has put the new piece into the result, and it is the one piece given on this path.
    reply.set_newequipment(result.addedequipments(0).equipid());
}

// What was put into a piece comes back.

static std::vector<PB_Reward> returnsOf(Player& player, const PB_Equipment& piece) {
    // The preview and the real thing both take their list from here, so they agree.
    const Player::Spending& spent = spentOn(player, piece);
    std::vector<PB_Reward> returns;
    if (spent.gold > 0) returns.push_back(makeReward(PB_Reward::gold, int(spent.gold)));
    for (auto [item, amount] : spent.items)
        if (amount > 0) returns.push_back(makeReward(PB_Reward::item, amount, item));
    return returns;
}

static void onDecomposePreview(Player& player, const CS21613& request, SC21614& reply) {
    if (const PB_Equipment* piece = findEquipment(player, request.equipid()))
        for (const PB_Reward& reward : returnsOf(player, *piece))
            *reply.add_returnstuffs() = reward;
}

static void onDecompose(Player& player, const CS21611& request, SC21612& reply) {
    for (long long id : request.equipments()) {
        PB_Equipment* piece = findEquipment(player, id);
        // A missing or worn piece ends the round; those before it have been taken apart and stay
        // in the reply.
        if (!piece || wearerOf(player, id)) {
            player.refuse("Somebody needs that piece.");
            return;
        }
        for (const PB_Reward& reward : returnsOf(player, *piece)) {
            *reply.add_returnstuffs() = reward;
            player.give(reward, reply.mutable_decomposeresult());
        }
        piece->set_level(1);
        piece->set_forgelevel(0);
        piece->set_refinelevel(0);
        // The entry is emptied after its contents were given back, so the same id a second time in
        // the request brings nothing.
        player.spentOnEquipment[id] = {};
        updateEquipment(*piece);
        *reply.add_changedequipments() = *piece;
    }
}

static void onInherit(Player& player, const CS21615& request, SC21616& reply) {
    PB_Equipment* heir = findEquipment(player, request.equipid());
    PB_Equipment* giver = findEquipment(player, request.inheritequipid());
    // A piece can't be its own heir, because its levels would be reset below. The heir may be of
    // better quality, but not of lesser.
    if (!heir || !giver || heir == giver || typeOf(*heir) != typeOf(*giver) ||
        qualityOf(*heir) < qualityOf(*giver)) {
        player.refuse("These two don't know each other.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold, tableRow("equipment_inherit", qualityOf(*heir)).number("gold"),
                    reply.mutable_roleproperties()))
        return;
    // The books move along with the levels: 500 gold on the heir and 300 on the giver become 800
    // and 0, so nothing comes back twice.
    Player::Spending &spent = spentOn(player, *heir), &given = spentOn(player, *giver);
    spent.gold += given.gold;
    for (auto [item, amount] : given.items)
        spent.items[item] += amount;
    given = {};
    // The better of each, not the sum: levels 10, 2, 0 and 7, 3, 4 make 10, 3, 4.
    heir->set_level(std::max(heir->level(), giver->level()));
    heir->set_forgelevel(std::max(heir->forgelevel(), giver->forgelevel()));
    heir->set_refinelevel(std::max(heir->refinelevel(), giver->refinelevel()));
    giver->set_level(1);
    giver->set_forgelevel(0);
    giver->set_refinelevel(0);
    PB_EquipmentChangeResult result;
    update(player, *heir, result);
    update(player, *giver, result);
    if (const PB_Hero* hero = wearerOf(player, heir->equipid())) reply.set_heroid(hero->heroid());
    *reply.mutable_changedequipments() = result.equipments();
    *reply.mutable_heroproperties() = result.heropropertynotify().herochangedproperties();
    // Merged, not assigned, because pay has already written the change in gold into the reply.
    reply.mutable_roleproperties()->MergeFrom(result.roleproperties());
}

extern const HandlerTable kEquipmentHandlers = {
    handledBy(onWear),    handledBy(onRaise),     handledBy(onRefine),
    handledBy(onFuse),    handledBy(onDecompose), handledBy(onDecomposePreview),
    handledBy(onInherit),
};
