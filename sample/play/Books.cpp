/*
 * Sets the server's record of a player against what the game's own managers hold, and collects the
 * differences as text. compareBooks passes one Differences through three comparisons, which walk
 * the lists in the record and ask the managers for the same thing by type, template or unique id.
 * Because they go by the record, they find what the game lacks; what the game has beyond it shows
 * only in the totals of heroes, equipment and spars.
 */
#include "sample/play/Books.h"

#include <cmath>
#include <map>

#include "records/Player.pb.h"
#include "state/EquipItemManager.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/ItemTables.h"

namespace {

struct Differences {
    std::string text;
    // Two values agree within 0.01 plus a hundred-thousandth of the written one, so rounding in
    // large numbers is forgiven. A written level of 5 allows 0.01005, and a seen 6 is reported; a
    // written 1000000 allows 10.01, and a seen 1000008 passes.
    void compare(const std::string& what, double seen, double written) {
        if (std::abs(seen - written) <= 0.01 + std::abs(written) / 100000) return;
        char line[200];
        // A line that would be longer is cut at 199 characters; snprintf still ends it with a
        // zero.
        std::snprintf(line, sizeof line, "\n    %s: the game has %.10g, the server %.10g", what.c_str(), seen,
                      written);
        text += line;
    }
};

// A type in the record that this table lacks is skipped, and one that the record does not carry is
// not asked about. To have another coin compared, add it to the table.
void compareCoins(const PB_Player& record, Differences& found) {
    const LocalPlayerDataManager& me = localPlayer();
    const std::map<int, double> seen = {
        {PB_RoleProperty::exp, me.GetPlayerExp()},
        {PB_RoleProperty::max_exp, me.GetPlayerMaxExp()},
        {PB_RoleProperty::level, me.GetPlayerLevel()},
        {PB_RoleProperty::gold, me.GetPlayerGold()},
        {PB_RoleProperty::gold_ingot, me.GetPlayerGoldIngot()},
        {PB_RoleProperty::energy, me.GetPlayerEnergy()},
        {PB_RoleProperty::max_energy, me.GetPlayerMaxEnergy()},
        {PB_RoleProperty::fighting, me.GetPlayerCombatPower()},
        {PB_RoleProperty::vip_level, me.GetPlayerVIP()},
        {PB_RoleProperty::vip_exp, me.GetPlayerVIPExp()},
        {PB_RoleProperty::bp, me.GetPlayerBP()},
        {PB_RoleProperty::arena_score, me.getArenaPointsAmount()},
        {PB_RoleProperty::courage_medal, me.getMedalAmount()},
        {PB_RoleProperty::spar_energy, me.GetPlayerHeroSpar()},
        {PB_RoleProperty::expedition_coin, me.GetExpeditionCoin()},
        {PB_RoleProperty::hero_coin, me.GetHeroFragCoin()},
        {PB_RoleProperty::wanted_coin, me.GetWangtedCoin()},
        {PB_RoleProperty::army_group_coin, me.GetCorpsCoin()},
    };
    for (const PB_RoleProperty& coin : record.roleproperties())
        if (const auto known = seen.find(coin.type()); known != seen.end())
            found.compare(PB_RoleProperty::PB_RolePropertyType_Name(coin.type()), known->second,
                          double(coin.value()));
}

void compareHeroes(const PB_Player& record, Differences& found) {
    // The loop goes by the record, so a hero that only the game has shows up in this number alone.
    found.compare("heroes", heroes().GetBagHeroNumber(), record.herobag_size());
    for (const PB_Hero& written : record.herobag()) {
        const std::string name = "hero " + std::to_string(written.herotemplateid());
        const HeroData* seen = heroes().GetDataByUId(written.heroid());
        if (!seen) {
            // 0 against 1 is beyond the tolerance, so a missing hero is sure to get a line. The
            // comparisons after it need seen and must be skipped.
            found.compare(name, 0, 1);
            continue;
        }
        for (const PB_HeroProperty& property : written.heroproperties())
            found.compare(name + ", " + PB_HeroProperty::PB_HeroPropertyType_Name(property.type()),
                          seen->GetProperty(property.type()), property.value());
        for (const PB_HeroSkill& skill : written.skills())
            found.compare(name + ", skill " + std::to_string(skill.skilltemplateid()),
                          seen->GetSkillLevel(skill.skilltemplateid()), skill.level());
        found.compare(name + ", spars", double(seen->GetSpars().size()), written.spars_size());
        for (const long long equipId : written.equipments()) {
            const EquipItem* piece = equipment().getEquipById(equipId);
            // A piece that the game does not know counts as worn by hero 0.
            found.compare(name + ", wears " + std::to_string(equipId), piece ? double(piece->m_llHeroId) : 0,
                          double(written.heroid()));
        }
    }
}

void compareBags(const PB_Player& record, Differences& found) {
    for (const PB_Item& item : record.itembag())
        found.compare("item " + std::to_string(item.templateid()),
                      double(ItemDataManager::m_pMySelf->GetItemAmount(item.templateid())), item.amount());
    found.compare("pieces of equipment", double(equipment().getAllEquipDatas().size()),
                  record.equipmentbag_size());
    for (const PB_Equipment& written : record.equipmentbag()) {
        const std::string name = "piece " + std::to_string(written.equipid());
        const EquipItem* seen = equipment().getEquipById(written.equipid());
        // Says something only when the piece is missing: 1 against 1 is no difference, 0 against 1
        // is one.
        found.compare(name, seen ? 1 : 0, 1);
        if (!seen) continue;
        found.compare(name + ", level", seen->m_nLevel, written.level());
        found.compare(name + ", forged", seen->m_nForgeLevel, written.forgelevel());
        found.compare(name + ", refined", seen->m_nRefineLevel, written.refinelevel());
        for (const PB_HeroProperty& property : written.equipproperties())
            found.compare(name + ", " + PB_HeroProperty::PB_HeroPropertyType_Name(property.type()),
                          seen->GetProperty(property.type()), property.value());
    }
    // The record counts worn and loose spars together, the game keeps them apart. With 5 in the
    // list and 2 and 1 on two heroes, 8 are held against the size of the record's bag.
    size_t owned = spars().GetSparList().size();  // those that nobody wears
    for (const PB_Hero& hero : record.herobag())
        if (const HeroData* seen = heroes().GetDataByUId(hero.heroid())) owned += seen->GetSpars().size();
    found.compare("spars", double(owned), record.sparbag_size());
    for (const PB_Spar& written : record.sparbag()) {
        const HeroSparInstanceData* seen = spars().GetSparByUId(written.sparid());
        found.compare("spar " + std::to_string(written.sparid()) + ", level", seen ? seen->m_nLevel : 0,
                      written.level());
    }
}

}  // namespace

// Starts from an empty text at each call, so it can be asked again and again until the game has
// caught up with the record.
std::string compareBooks(const PB_Player& record) {
    Differences found;
    compareCoins(record, found);
    compareHeroes(record, found);
    compareBags(record, found);
    return found.text;
}
