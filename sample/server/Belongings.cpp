#include "records/Player.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// The numbers are rows of the sample package's tables.

namespace {

struct HeroRow {
    int templateId, level, star, promotion;
    std::vector<int> skills, equipment;
};
// The lead, Bosley, Pim, Nan Ladle, Silt and Fathom. Their ids count from 1000001: 21010.txt names them so.
const HeroRow kHeroes[] = {
    {1, 16, 3, 3, {110001, 110002, 110003, 110004}, {101, 102, 103}},
    {1010, 14, 2, 2, {101001, 101002, 101003}, {104, 105}},
    {1020, 14, 2, 2, {102001, 102002, 102003}, {106}},
    {1030, 12, 2, 1, {103001, 103002, 103003}, {}},
    {1040, 10, 3, 1, {104001, 104002}, {}},
    {1050, 8, 3, 0, {105001, 105002}, {}},
};

struct PieceRow {
    int templateId, level, forgeLevel;
};
const PieceRow kEquipment[] = {
    // from id 101 on; the first six are worn
    {1301, 12, 1}, {1202, 10, 1}, {1203, 10, 0}, {1201, 8, 0}, {1102, 5, 0},  {1201, 8, 0}, {1302, 1, 0},
    {1303, 1, 0},  {1101, 1, 0},  {1101, 1, 0},  {1102, 1, 0}, {1103, 1, 0},  {1104, 1, 0}, {1105, 1, 0},
    {1106, 1, 0},  {1204, 1, 0},  {1205, 1, 0},  {1206, 1, 0}, {1103, 14, 1},
};

struct SparRow {
    int templateId, level;
};
const SparRow kSpars[] = {
    // from id 201 on; the lead wears the first
    {103, 3}, {202, 1}, {302, 1}, {403, 1}, {602, 2}, {102, 1}, {203, 2}, {402, 1},
    {502, 1}, {702, 1}, {802, 1}, {102, 2}, {304, 1}, {503, 1}, {603, 1}, {104, 1},
};

// A beginner has his lead, with the skills that the first two stages teach.
const HeroRow kBeginner = {1, 1, 1, 0, {110001, 110002, 110003, 110004}, {}};

const std::pair<int, int> kItems[] = {
    {2101, 6},  {2102, 2}, {2001, 20}, {2112, 8},  {2113, 3},  {2201, 4}, {2202, 1},  {2212, 1},  {2401, 3},
    {2402, 1},  {2411, 2}, {2412, 1},  {3101, 30}, {3102, 12}, {3103, 6}, {1001, 24}, {1010, 14}, {1020, 25},
    {1060, 52}, {2501, 2}, {3111, 25}, {3301, 25}, {3401, 12}, {911, 2},  {921, 1},
};

void addHero(PB_Player& player, long long id, const HeroRow& row) {
    PB_Hero& hero = *player.add_herobag();
    hero = grownHero(row.templateId, row.level, row.star, row.promotion);
    hero.set_heroid(id);
    hero.clear_skills();
    for (int skillId : row.skills) {
        PB_HeroSkill* skill = hero.add_skills();
        skill->set_skilltemplateid(skillId);
        skill->set_level(std::max(1, row.level - 4));
    }
    for (int equipId : row.equipment)
        hero.add_equipments(equipId);
}

// The lead's skills, for the journey and both sides of the arena.
void addSkillGroups(PB_Hero& lead) {
    for (int groupId : {0, 10, 11}) {
        PB_SkillGroup* group = lead.add_skillgroups();
        group->set_groupid(groupId);
        for (int i = 0; i < lead.skills_size(); i++) {
            PB_SkillCell* cell = group->add_cells();
            cell->set_index(i);
            cell->set_skillid(lead.skills(i).skilltemplateid());
        }
    }
}

// Equipment, spars and items. The first hero is the lead.
void addPossessions(PB_Player& player) {
    PB_HeroSpar* worn = player.mutable_herobag(0)->add_spars();
    worn->set_herosparposition(1);
    worn->set_sparid(201);

    int id = 100;
    for (const PieceRow& row : kEquipment) {
        PB_Equipment* piece = player.add_equipmentbag();
        piece->set_equipid(++id);
        piece->set_equiptemplateid(row.templateId);
        piece->set_level(row.level);
        piece->set_forgelevel(row.forgeLevel);
        updateEquipment(*piece);
    }
    id = 200;
    for (const SparRow& row : kSpars) {
        PB_Spar* spar = player.add_sparbag();
        spar->set_sparid(++id);
        spar->set_spartemplateid(row.templateId);
        spar->set_level(row.level);
        updateSpar(*spar);
    }
    for (auto [templateId, amount] : kItems) {
        PB_Item* item = player.add_itembag();
        item->set_templateid(templateId);
        item->set_amount(amount);
    }
}

}  // namespace

void addBelongings(Player& owner) {
    PB_Player& player = owner.record;
    const bool isBeginner = owner.server == Player::kBeginners;
    for (HeroRow row : isBeginner ? std::vector<HeroRow>{kBeginner}
                                  : std::vector<HeroRow>(std::begin(kHeroes), std::end(kHeroes))) {
        if (player.herobag().empty() && player.roletype() == type2) {
            row.templateId = 11;
            for (int& skill : row.skills)
                skill += 10000;
        }
        addHero(player, ++owner.lastHeroId, row);
    }
    PB_Hero& lead = *player.mutable_herobag(0);
    addSkillGroups(lead);
    if (!isBeginner) addPossessions(player);

    // What all that makes of them.
    PB_RewardsResult ignored;
    teachLead(owner, &ignored);
    for (PB_Hero& hero : *player.mutable_herobag())
        refresh(owner, hero, nullptr, ignored.mutable_roleproperties());
}
