/*
 * Works out what heroes, equipment and spars are worth from the tables, and keeps a player's
 * record in step. The values of a hero are rebuilt from his level, stars and promotion each time:
 * refresh collects the property lists of what he wears and of his unions, and appraise adds them
 * to the table rows and writes what differs. Pieces and spars must have been updated before their
 * wearer is refreshed, and heroes before refreshPower sums them up. Callers pass a told list to
 * learn which values changed.
 */
#include "sample/server/Heroes.h"

#include <cmath>

#include "records/Rewards.pb.h"
#include "sample/server/LineUps.h"
#include "sample/server/Tables.h"

// Columns of the same names stand in all tables about heroes and equipment.
static const std::pair<const char*, HeroProperty> kColumns[] = {
    {"maxHp", PB_HeroProperty::maxHp},
    {"attack", PB_HeroProperty::attack},
    {"magicAttack", PB_HeroProperty::magicAttack},
    {"defend", PB_HeroProperty::defend},
    {"magicDefend", PB_HeroProperty::magicDefend},
    {"hit", PB_HeroProperty::hit},
    {"dodge", PB_HeroProperty::dodge},
    {"crit", PB_HeroProperty::crit},
    {"tenacity", PB_HeroProperty::tenacity},
    {"sunder", PB_HeroProperty::sunder},
    {"parry", PB_HeroProperty::parry},
};

// Adds to what is there, so several rows can be piled up in one Gains; times is for rows that
// count per level. Callers pass rows without checking that they were found, so a missing one has
// to yield 0.
static void add(Gains& gains, const TableRow& row, double times = 1) {
    for (auto& [title, type] : kColumns)
        gains[type] += row.value(title) * times;
}

// What a value counts for a fighter's power, and a piece's of equipment.
static double powerOf(const Gains& gains) {
    static const std::map<HeroProperty, double> weights = {
        {PB_HeroProperty::maxHp, 0.1},       {PB_HeroProperty::attack, 1.6},
        {PB_HeroProperty::magicAttack, 1.6}, {PB_HeroProperty::defend, 1.2},
        {PB_HeroProperty::magicDefend, 1.2}, {PB_HeroProperty::hit, 0.02},
        {PB_HeroProperty::dodge, 0.05},      {PB_HeroProperty::crit, 0.05},
        {PB_HeroProperty::tenacity, 0.05},
    };
    double power = 0;
    // Types without a weight, such as sunder, parry or the speeds, don't count. With maxHp 1000,
    // attack 100 and defend 50 the sum is 100 + 160 + 60 = 320.
    for (auto& [type, weight] : weights) {
        auto gain = gains.find(type);
        if (gain != gains.end()) power += weight * gain->second;
    }
    return std::round(power);
}

PB_Hero* findHero(Player& player, long long heroId) {
    return findIn(player.record.mutable_herobag(), &PB_Hero::heroid, heroId);
}

PB_Hero* findHeroOfTemplate(Player& player, int templateId) {
    return findIn(player.record.mutable_herobag(), &PB_Hero::herotemplateid, templateId);
}

PB_Equipment* findEquipment(Player& player, long long id) {
    return findIn(player.record.mutable_equipmentbag(), &PB_Equipment::equipid, id);
}

PB_Spar* findSpar(Player& player, long long id) {
    return findIn(player.record.mutable_sparbag(), &PB_Spar::sparid, id);
}

// Searches the heroes of the record only, not the copies that stand in the league. Null if nobody
// wears it.
PB_Hero* wearerOf(Player& player, long long equipmentId) {
    for (PB_Hero& hero : *player.record.mutable_herobag())
        for (long long id : hero.equipments())
            if (id == equipmentId) return &hero;
    return nullptr;
}

PB_Hero* wearerOfSpar(Player& player, long long sparId) {
    for (PB_Hero& hero : *player.record.mutable_herobag())
        if (findIn(hero.mutable_spars(), &PB_HeroSpar::sparid, sparId)) return &hero;
    return nullptr;
}

// Never fails: a formation that isn't there is added empty. Even a mere look can therefore change
// the record.
PB_HeroFormation& formationOf(Player& player, PB_HeroFormationType type) {
    if (auto* found = findIn(player.record.mutable_formations(), &PB_HeroFormation::formationtype, type))
        return *found;
    PB_HeroFormation& formation = *player.record.add_formations();
    formation.set_formationtype(type);
    return formation;
}

// A property that is missing reads as 0, the same as one that is stored as 0.
double valueOf(const HeroProperties& properties, HeroProperty type) {
    for (const PB_HeroProperty& property : properties)
        if (property.type() == type) return property.value();
    return 0;
}

// Replaces the value if the type is there, so a type isn't listed twice. It is stored as a float,
// which matters when it is compared later.
void setValue(HeroProperties* properties, HeroProperty type, double value) {
    PB_HeroProperty* property = findIn(properties, &PB_HeroProperty::type, type);
    if (!property) property = properties->Add();
    property->set_type(type);
    property->set_value(float(value));
}

// The power of a piece is only a summary of its other values. It is left out here, and appraise
// works out the hero's from the totals.
static void add(Gains& gains, const HeroProperties& properties) {
    for (const PB_HeroProperty& property : properties)
        if (property.type() != PB_HeroProperty::fighting) gains[property.type()] += property.value();
}

// What each level adds, by his stars; a lead's awakening adds to it.
static void addGrowth(Gains& gains, const PB_Hero& hero) {
    static const std::pair<const char*, HeroProperty> columns[] = {
        {"growUpHp", PB_HeroProperty::maxHp},
        {"growUpAttack", PB_HeroProperty::attack},
        {"growUpMagicAttack", PB_HeroProperty::magicAttack},
        {"growUpDefend", PB_HeroProperty::defend},
        {"growUpMagicDefend", PB_HeroProperty::magicDefend},
    };
    // Level, stars, promotion and awakening stand in the same list as the results. They are input
    // here and have to be set before a hero is appraised.
    auto state = [&hero](HeroProperty type) { return int(valueOf(hero.heroproperties(), type)); };
    const int id = hero.herotemplateid(), star = state(PB_HeroProperty::starLevel);
    // Only a hero with a row in "role" has an awakening. For the others -1 is looked up, which is
    // to match no row. The addresses are kept, so tableRow must return rows that outlast the call.
    const TableRow* const byLevel[] = {
        &tableRow("hero_star_level_up", {{"heroId", id}, {"star", star}}),
        &tableRow(
            "hero_awake_star_level_up",
            {{"awakeLevel", tableRow("role", {{"heroId", id}}) ? state(PB_HeroProperty::awakeLevel) : -1},
             {"star", star}})};
    const TableRow& promotion =
        tableRow("hero_adv_level_up", {{"heroId", id}, {"advanceLevel", state(PB_HeroProperty::advLevel)}});
    for (auto& [title, type] : columns) {
        // The rows for stars and awakening count once per level, the promotion's just once. At
        // level 10, with 12 and 3 per level and 50 from the promotion, attack gains 120 + 30 + 50
        // = 200.
        for (const TableRow* row : byLevel)
            gains[type] += row->value(title) * state(PB_HeroProperty::level);
        gains[type] += promotion.value(title);
    }
}

// Starts from the tables and not from the hero's present values, so calling it again doesn't add
// anything twice. It needs no player: whatever depends on one must come in through worn.
static void appraise(PB_Hero& hero, const std::vector<HeroProperties>& worn, HeroProperties* told) {
    const TableRow& row = tableRow("hero", hero.herotemplateid());
    Gains values = {{PB_HeroProperty::attack_speed, row.value("attackSpeed")},
                    {PB_HeroProperty::move_speed, row.value("moveSpeed")},
                    {PB_HeroProperty::crit_damage_multiplier, 2}};
    add(values, row);
    addGrowth(values, hero);
    for (const HeroProperties& properties : worn)
        add(values, properties);
    constexpr int kPerSkillLevel = 4;
    int practice = 0;
    for (const PB_HeroSkill& skill : hero.skills())
        practice += skill.level();
    // Comes after all sums, as it is made from them. Skills of levels 10, 10 and 5 add 4 * 25 =
    // 100 to the power.
    values[PB_HeroProperty::fighting] = powerOf(values) + kPerSkillLevel * practice;
    for (auto [type, value] : values) {
        // Compared as floats because that is how they are stored; a double like 0.1 would
        // otherwise seem changed each time. A zero that isn't in the list yet equals the 0 of
        // valueOf and is not added.
        if (float(value) == float(valueOf(hero.heroproperties(), type))) continue;
        setValue(hero.mutable_heroproperties(), type, value);
        if (told) setValue(told, type, value);
    }
}

// What a union brings at present; an empty row when it isn't active. The lead's are with things: one piece of
// each group is enough.
static const TableRow& unionWithThings(Player& player, const PB_Hero& lead, int group) {
    // Goes by what this very hero wears, so each league copy of the lead has unions of its own. A
    // piece that is no longer in the bag is looked up as 0.
    for (long long id : lead.equipments()) {
        const PB_Equipment* piece = findEquipment(player, id);
        const TableRow& gain =
            tableRow("hero_equipment_union_define",
                     {{"groupId", group}, {"equipId", piece ? piece->equiptemplateid() : 0}});
        if (gain) return gain;
    }
    return tableRow("hero_equipment_union_define", -1);
}

// Those of others are with heroes whom the player has, and follow the stars of the least of them.
static const TableRow& unionWithHeroes(Player& player, int group, const std::vector<int>& members) {
    // Members with 5 and 4 stars give 3, with 5 and 2 they give 2. A member whom the player lacks
    // brings it down to 0.
    int star = 3;  // as far as the table goes
    for (int member : members) {
        const PB_Hero* hero = findHeroOfTemplate(player, member);
        star = std::min(star, hero ? int(valueOf(hero->heroproperties(), PB_HeroProperty::starLevel)) : 0);
    }
    return tableRow("hero_union_define", {{"groupId", group}, {"star", star}});
}

static HeroProperties unionsOf(Player& player, const PB_Hero& hero) {
    const bool isLead = hero.heroid() == player.record.mainhero();
    Gains gains;
    // The lead is recognised by his heroid, which his league copies share. Two unions that raise
    // the same property add up: 5 and 8 make 13. The result has the form of a piece's properties,
    // so that appraise can treat it like one.
    for (const TableRow& row : tableRows(isLead ? "hero_equipment_union" : "hero_union")) {
        if (row.number("heroId") != hero.herotemplateid()) continue;
        const int group = row.number("groupId");
        const TableRow& gain = isLead ? unionWithThings(player, hero, group)
                                      : unionWithHeroes(player, group, row.numbers("member"));
        if (gain) gains[HeroProperty(gain.number("property"))] += gain.value("value");
    }
    HeroProperties properties;
    for (auto [type, value] : gains)
        setValue(&properties, type, value);
    return properties;
}

// Three kinds of formation count for the bonus; standing in one of another kind brings nothing.
static bool isInLineUp(const Player& player, long long heroId) {
    for (const PB_HeroFormation& team : player.record.formations())
        if (team.formationtype() == PB_HeroFormationType::main || team.formationtype() == td ||
            team.formationtype() == arena_defence)
            for (const PB_HeroFormationCell& cell : team.cells())
                if (cell.heroid() == heroId) return true;
    return false;
}

// For heroes of the record. A league copy has the same heroid as its original and would get the
// answer for that one here, so copies use the overload that is told where they stand.
void refresh(Player& player, PB_Hero& hero, HeroProperties* told) {
    refresh(player, hero, isInLineUp(player, hero.heroid()), told);
}

void refresh(Player& player, PB_Hero& hero, bool isInLineUp, HeroProperties* told) {
    // Ids are looked up in the player's bags, and one that isn't found adds nothing. Since values
    // are read afresh, a change to a piece reaches its wearer at his next refresh.
    std::vector<HeroProperties> worn;
    for (long long id : hero.equipments())
        if (const PB_Equipment* piece = findEquipment(player, id)) worn.push_back(piece->equipproperties());
    for (const PB_HeroSpar& place : hero.spars())
        if (const PB_Spar* spar = findSpar(player, place.sparid())) worn.push_back(spar->sparproperties());
    if (isInLineUp) worn.push_back(player.record.awakeformationproperties());
    worn.push_back(unionsOf(player, hero));
    appraise(hero, worn, told);
}

void refresh(Player& player, PB_Hero& hero, HeroProperties* told, Player::Properties* changed) {
    refresh(player, hero, told);
    refreshPower(player, changed);
}

// The player's power is summed up once, after all heroes are done. Only heroes with a changed
// value get an entry.
void refreshAll(Player& player, google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>* heroes,
                Player::Properties* changed) {
    for (PB_Hero& hero : *player.record.mutable_herobag()) {
        HeroProperties told;
        refresh(player, hero, &told);
        if (!told.empty()) changesOf(heroes, hero)->MergeFrom(told);
    }
    refreshPower(player, changed);
}

// Only the main formation counts, and cells without a known hero are skipped. The player's value
// is moved by the difference: with heroes of 1200 and 950 and 2000 stored, that is 150.
void refreshPower(Player& player, Player::Properties* changed) {
    double power = 0;
    for (const PB_HeroFormationCell& cell : formationOf(player, PB_HeroFormationType::main).cells())
        if (const PB_Hero* hero = findHero(player, cell.heroid()))
            power += valueOf(hero->heroproperties(), PB_HeroProperty::fighting);
    const long long difference = (long long)power - player.amountOf(PB_RoleProperty::fighting);
    if (difference != 0) player.change(PB_RoleProperty::fighting, difference, changed);
}

// One entry per hero: a second call for him returns the same list, so changes from several steps
// come together. A call alone already adds the entry, even if nothing follows.
HeroProperties* changesOf(google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>* heroes,
                          const PB_Hero& hero) {
    PB_HeroPropertyNotify* notify = findIn(heroes, &PB_HeroPropertyNotify::heroid, hero.heroid());
    if (!notify) notify = heroes->Add();
    notify->set_heroid(hero.heroid());
    return notify->mutable_herochangedproperties();
}

// Unlike in refresh, told must not be null here; the same goes for teach, which passes its own on.
static void tell(PB_Hero& hero, HeroProperty type, double value, HeroProperties* told) {
    setValue(hero.mutable_heroproperties(), type, value);
    setValue(told, type, value);
}

void teach(Player& player, PB_Hero& hero, int experience, HeroProperties* told, Player::Properties* changed) {
    // The lead learns with the player himself, by way of teachLead.
    if (hero.heroid() == player.record.mainhero()) return;
    // Experience that a hero can't use yet because he may not outgrow the player. It is taken out
    // and set to 0 here, and what is still too much is put back below.
    double& ahead = player.lessonsAhead[hero.heroid()];
    double exp = valueOf(hero.heroproperties(), PB_HeroProperty::exp) + experience + std::exchange(ahead, 0);
    int level = int(valueOf(hero.heroproperties(), PB_HeroProperty::level));
    const int before = level, most = int(player.amountOf(PB_RoleProperty::level));
    // Holds level by reference, so each call in the loop asks for the level reached by then.
    auto needed = [&level] { return tableRow("hero_level_up", level).value("heroExp"); };
    for (; level < most && needed() > 0 && exp >= needed(); level++)
        exp -= needed();
    if (level >= most || needed() <= 0) {
        // If level 10 needs 100 and the player is at 10 too, a hero with 80 who gets 50 stays at
        // 10 with exp 100, and 30 are put aside. Where needed() is 0, exp becomes 0 and nothing is
        // kept.
        if (needed() > 0) ahead = std::max(exp - needed(), 0.0);
        exp = std::min(exp, needed());
    }
    tell(hero, PB_HeroProperty::exp, exp, told);
    // Experience alone doesn't change any other value, so the refresh is left for a new level.
    // That must be set before it, as the growth is read from it.
    if (level == before) return;
    tell(hero, PB_HeroProperty::level, level, told);
    refresh(player, hero, told, changed);
}

// To be called once the player's own exp and level have changed: they are copied to the lead. The
// level is also the limit for the other heroes, so those with experience put aside are taught
// again with 0 more, which uses it up as far as possible.
void teachLead(Player& player, PB_RewardsResult* result) {
    PB_Hero* lead = findHero(player, player.record.mainhero());
    if (!lead) return;
    HeroProperties* told = changesOf(result->mutable_heropropertynotify(), *lead);
    tell(*lead, PB_HeroProperty::exp, double(player.amountOf(PB_RoleProperty::exp)), told);
    tell(*lead, PB_HeroProperty::level, double(player.amountOf(PB_RoleProperty::level)), told);
    refresh(player, *lead, told, result->mutable_roleproperties());
    for (PB_Hero& hero : *player.record.mutable_herobag())
        if (player.lessonsAhead[hero.heroid()] > 0)
            teach(player, hero, 0, changesOf(result->mutable_heropropertynotify(), hero),
                  result->mutable_roleproperties());
}

// The active one, the normal attack, the second to the fourth. A lead's row names those that open with his
// promotions: he comes with the first four of his role.
static std::vector<int> skillsOf(int templateId) {
    const TableRow& row = tableRow("hero", templateId);
    const int active = row.number("roleSkillId");
    std::vector<int> skills = {active, row.number("skillId1")};
    if (const TableRow& role = tableRow("role", {{"heroId", templateId}})) {
        // The active one is in the list already and isn't taken twice. Five is the limit: the two
        // from the hero's row and up to three from here.
        for (int skillId : role.numbers("skillId"))
            if (skillId != active && skills.size() < 5) skills.push_back(skillId);
    } else {
        for (const char* title : {"skillId2", "skillId3", "skillId4"})
            skills.push_back(row.number(title));
    }
    return skills;
}

// Makes a hero who belongs to nobody: he has no heroid, and no unions unless they are given in
// worn. Level, stars and skills are set before appraise, which reads them all.
PB_Hero grownHero(int templateId, int level, int star, int promotion,
                  const std::vector<HeroProperties>& worn) {
    PB_Hero hero;
    hero.set_herotemplateid(templateId);
    setValue(hero.mutable_heroproperties(), PB_HeroProperty::level, level);
    setValue(hero.mutable_heroproperties(), PB_HeroProperty::starLevel, star);
    setValue(hero.mutable_heroproperties(), PB_HeroProperty::advLevel, promotion);
    for (int skillId : skillsOf(templateId)) {
        if (skillId <= 0) continue;
        PB_HeroSkill* skill = hero.add_skills();
        skill->set_skilltemplateid(skillId);
        skill->set_level(level);
    }
    appraise(hero, worn, nullptr);
    return hero;
}

PB_Hero& welcome(Player& player, int templateId) {
    PB_Hero& hero = *player.record.add_herobag();
    hero = grownHero(templateId, 1, 1, 0);
    // Only after the assignment, which replaces the whole message. The refresh needs the id to
    // tell whether he is the lead, and it finds him in the bag already if he counts for a union.
    hero.set_heroid(++player.lastHeroId);
    refresh(player, hero, nullptr);
    return hero;
}

// Zeros are left out, so a value that has dropped to 0 wouldn't overwrite an older one. Callers
// clear the list first.
static void setValues(HeroProperties* properties, Gains gains) {
    gains[PB_HeroProperty::fighting] = powerOf(gains);
    for (auto [type, value] : gains)
        if (value != 0) setValue(properties, type, value);
}

PB_Equipment makeEquipment(Player& player, int templateId) {
    PB_Equipment equipment;
    // Equipment and spars draw from one counter, so an id never stands for both. The piece isn't
    // in the bag yet; that is left to the caller.
    equipment.set_equipid(++player.lastId);
    equipment.set_equiptemplateid(templateId);
    equipment.set_level(1);
    updateEquipment(equipment);
    return equipment;
}

// Rebuilds the properties from template, level, forging and refining. It has to be called after a
// change to one of these, and a wearer needs a refresh afterwards.
void updateEquipment(PB_Equipment& equipment) {
    const int id = equipment.equiptemplateid();
    const TableRow& row = tableRow("equipment", id);
    Gains gains;
    add(gains, row);
    // Rows name the highest level that they are for.
    int done = 0;
    // The rows must come in rising order. At level 35, with rows up to 20 and 50, the first counts
    // 20 times and the second min(50, 35) - 20 = 15 times; then done is 35 and the rest is
    // skipped.
    for (const TableRow& step : tableRows("equipment_level_up")) {
        if (step.number("equipId") != id || done >= equipment.level()) continue;
        const int top = std::min(step.number("level"), equipment.level());
        add(gains, step, top - done);
        done = top;
    }
    // Forging goes by the template, refining by type and quality, which pieces of different
    // templates can share. Both rows hold the total for their stage and are added once.
    add(gains,
        tableRow("equipment_forge_level_up", {{"equipId", id}, {"forgeLevel", equipment.forgelevel()}}));
    add(gains, tableRow("equipment_refine_level_up", {{"level", equipment.refinelevel()},
                                                      {"type", row.number("type")},
                                                      {"quality", row.number("quality")}}));
    equipment.clear_equipproperties();
    setValues(equipment.mutable_equipproperties(), gains);
}

PB_Spar makeSpar(Player& player, int templateId) {
    PB_Spar spar;
    spar.set_sparid(++player.lastId);
    spar.set_spartemplateid(templateId);
    spar.set_level(1);
    updateSpar(spar);
    return spar;
}

void updateSpar(PB_Spar& spar) {
    // The row for the level gives the whole value of a single property, not a step. Without a row
    // the list stays empty, as the old values are cleared first.
    const TableRow& row =
        tableRow("spar_levle_up", {{"sparId", spar.spartemplateid()}, {"level", spar.level()}});
    spar.clear_sparproperties();
    if (row)
        setValues(spar.mutable_sparproperties(),
                  {{HeroProperty(row.number("property")), row.value("value")}});
}
