/*
 * Decides which functions of the game a player's progress has opened, and changes what a hero
 * wears. Both change functions edit the hero they are given and return a Change, whose isPossible
 * tells the caller whether to read the ids or the obstacle. The hero refers to his equipment and
 * spars by id, and the player looks them up. Who wears a piece is answered by the caller's
 * wearerOf, so the same rules can serve different sets of heroes.
 */
#include "sample/server/LineUps.h"

#include <tuple>

#include "messages/HeroLeague.pb.h"
#include "records/Journey.pb.h"
#include "sample/server/Tables.h"
#include "state/FunctionOpen.h"

bool isOpenTo(const Player& player, int function) {
    int nextStage = 0;  // -1 behind the last one
    // If several entries are common, the last one counts. With none, nextStage stays 0.
    for (const auto& progress : player.record.journeyhistory().progress())
        if (progress.journeytype() == PB_JourneyType::common) nextStage = progress.data().nextjourneyid();
    const TableRow& row = tableRow("function_open", function);
    // The next stage isn't passed yet, hence the strict comparison: with 12 as the next one, a row
    // that wants 11 is open and one that wants 12 is not. -1 needs a test of its own, since as a
    // number it lies below every real stage.
    const bool isPassed = nextStage == -1 || row.number("journeyId") < nextStage;
    return isPassed && player.amountOf(PB_RoleProperty::level) >= row.number("level");
}

// The first place is always there, the others are functions that open one by one.
int placesOf(const Player& player) {
    int places = 1;
    // This counts through the ids from the second place to the fifth, so they must follow each
    // other without a gap.
    for (int function = FunctionId::FormationPlace2; function <= FunctionId::FormationPlace5; function++)
        places += isOpenTo(player, function);
    return places;
}

// Equipment: one piece of each type

static int typeOf(const PB_Equipment* piece) {
    // 0 stands for no piece, so an id that isn't found matches none of the types from 1 to 6.
    return piece ? tableRow("equipment", piece->equiptemplateid()).number("type") : 0;
}

// As the game's advice has it: the quality that it may reach counts first, then what was made of it.
static std::tuple<int, int, double> worthOf(const PB_Equipment& piece) {
    // Tuples compare from left to right: (13, 1, 50) beats (12, 80, 900), and fighting decides
    // between pieces of equal aptitude and level.
    return {tableRow("equipment", piece.equiptemplateid()).number("aptitude"), piece.level(),
            valueOf(piece.equipproperties(), PB_HeroProperty::fighting)};
}

static void takeOff(PB_Hero& hero, long long id, Change& change) {
    removeId(hero.mutable_equipments(), id);
    change.takenOff.push_back(id);
}

static void putOn(Player& player, PB_Hero& hero, const PB_Equipment& piece, Change& change) {
    // The loop goes over idsOf() and not over the field itself, because takeOff() removes from
    // that field meanwhile.
    for (long long id : idsOf(hero.equipments()))
        if (typeOf(findEquipment(player, id)) == typeOf(&piece)) takeOff(hero, id, change);
    hero.add_equipments(piece.equipid());
    change.putOn.push_back(piece.equipid());
}

// The best free piece of a type, if it is better than what he wears.
static const PB_Equipment* betterPiece(Player& player, const PB_Hero& hero, int type,
                                       const WearerOf& wearerOf) {
    const PB_Equipment* best = nullptr;
    // It begins as (0, 0, 0), which is what an empty place is worth.
    std::tuple<int, int, double> worth;
    for (long long id : hero.equipments()) {
        const PB_Equipment* worn = findEquipment(player, id);
        if (typeOf(worn) == type) worth = worthOf(*worn);
    }
    for (const PB_Equipment& piece : player.record.equipmentbag()) {
        // An equal piece is no reason to change, and of equal free pieces the first in the bag
        // stays the choice. A piece that anybody wears, this hero included, is passed over.
        if (typeOf(&piece) != type || worthOf(piece) <= worth || wearerOf(piece.equipid())) continue;
        best = &piece;
        worth = worthOf(piece);
    }
    return best;
}

Change changeEquipment(Player& player, PB_Hero& hero, int operation, long long equipmentId,
                       const WearerOf& wearerOf) {
    constexpr int kTypes = 6;
    Change change;
    change.obstacle = "That doesn't fit.";
    const PB_Equipment* piece = findEquipment(player, equipmentId);
    if (operation == PB_EquipmentOperation::wear && piece && !wearerOf(equipmentId)) {
        putOn(player, hero, *piece, change);
    } else if (operation == PB_EquipmentOperation::take_off && piece && wearerOf(equipmentId) == &hero) {
        // The wearer was compared by address, so wearerOf has to return the very object that is
        // passed as hero.
        takeOff(hero, equipmentId, change);
    } else if (operation == PB_EquipmentOperation::one_key_wear) {
        // Each type is settled by itself. Where something better replaces a worn piece, the old id
        // lands in takenOff and the new one in putOn.
        for (int type = 1; type <= kTypes; type++)
            if (const PB_Equipment* better = betterPiece(player, hero, type, wearerOf))
                putOn(player, hero, *better, change);
        if (change.putOn.empty()) {
            change.obstacle = "Nothing better is left for this hero.";
            return change;
        }
    } else if (operation == PB_EquipmentOperation::one_key_take_off) {
        // For a hero who wears nothing this is still possible, with empty lists.
        for (long long id : idsOf(hero.equipments()))
            takeOff(hero, id, change);
    } else {
        return change;
    }
    change.isPossible = true;
    return change;
}

// Spars: one of each kind, in the places that his level has opened

static int kindOf(const PB_Spar* spar) {
    return spar ? tableRow("spar", spar->spartemplateid()).number("type") : 0;
}

static const PB_HeroSpar* wornAt(PB_Hero& hero, int position) {
    return findIn(hero.mutable_spars(), &PB_HeroSpar::herosparposition, position);
}

// 0 when there is none.
static int placeFor(Player& player, PB_Hero& hero, const PB_Spar& spar) {
    // A worn spar of the same kind comes first: the new one takes over its place, and the level
    // isn't asked again.
    for (const PB_HeroSpar& worn : hero.spars())
        if (kindOf(findSpar(player, worn.sparid())) == kindOf(&spar)) return worn.herosparposition();
    const double level = valueOf(hero.heroproperties(), PB_HeroProperty::level);
    // Otherwise it is the first row in the table's order that his level reaches and that is empty.
    for (const TableRow& place : tableRows("spar_position"))
        if (place.number("heroLevel") <= level && !wornAt(hero, place.number("id")))
            return place.number("id");
    return 0;
}

Change changeSpars(Player& player, PB_Hero& hero, int operation, long long sparId, const WearerOf& wearerOf) {
    Change change;
    change.obstacle = "There is no place for it yet.";
    const PB_Spar* spar = findSpar(player, sparId);
    if (operation == PB_SparOperation::wear_spar) {
        const int place = spar && !wearerOf(sparId) ? placeFor(player, hero, *spar) : 0;
        if (place == 0) return change;
        // The old id is just noted here. The loop further down removes it, before the new spar is
        // added, so one place doesn't hold two.
        if (const PB_HeroSpar* worn = wornAt(hero, place)) change.takenOff.push_back(worn->sparid());
        change.spar.set_sparid(sparId);
        change.spar.set_herosparposition(place);
    } else if (operation == PB_SparOperation::take_off_spar) {
        if (!spar || wearerOf(sparId) != &hero) return change;
        change.takenOff.push_back(sparId);
    } else {
        // Every operation other than the two above empties all places.
        for (const PB_HeroSpar& worn : hero.spars())
            change.takenOff.push_back(worn.sparid());
    }
    for (long long id : change.takenOff)
        removeFrom(hero.mutable_spars(), &PB_HeroSpar::sparid, id);
    // The id is set when a spar is put on, and not when one is taken off, so this tells the two
    // apart.
    if (change.spar.has_sparid()) *hero.add_spars() = change.spar;
    change.isPossible = true;
    return change;
}
