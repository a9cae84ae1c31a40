#include "sample/server/Heroes.h"

#include <cmath>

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

static void add(Gains& gains, const TableRow& row, double times = 1) {
    for (auto& [title, type] : kColumns)
        gains[type] += row.value(title) * times;
}

static double powerOf(const Gains& gains) {
    static const std::map<HeroProperty, double> weights = {
        {PB_HeroProperty::maxHp, 0.1},     {PB_HeroProperty::attack, 2},
        {PB_HeroProperty::magicAttack, 2}, {PB_HeroProperty::defend, 2},
        {PB_HeroProperty::magicDefend, 2}, {PB_HeroProperty::hit, 0.05},
        {PB_HeroProperty::dodge, 0.1},     {PB_HeroProperty::crit, 0.1},
        {PB_HeroProperty::tenacity, 0.1},  {PB_HeroProperty::starLevel, 100},
        {PB_HeroProperty::advLevel, 50},
    };
    double power = 0;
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

PB_HeroFormation& formationOf(Player& player, PB_HeroFormationType type) {
    if (auto* found = findIn(player.record.mutable_formations(), &PB_HeroFormation::formationtype, type))
        return *found;
    PB_HeroFormation& formation = *player.record.add_formations();
    formation.set_formationtype(type);
    return formation;
}

double valueOf(const HeroProperties& properties, HeroProperty type) {
    for (const PB_HeroProperty& property : properties)
        if (property.type() == type) return property.value();
    return 0;
}

void setValue(HeroProperties* properties, HeroProperty type, double value) {
    PB_HeroProperty* property = findIn(properties, &PB_HeroProperty::type, type);
    if (!property) property = properties->Add();
    property->set_type(type);
    property->set_value(float(value));
}

double addValues(PB_Hero& hero, const Gains& gains, HeroProperties* told) {
    const double power = powerOf(gains);
    Gains all = gains;
    all[PB_HeroProperty::fighting] = power;
    for (auto [type, gain] : all) {
        if (gain == 0) continue;
        const double value = std::max(0.0, valueOf(hero.heroproperties(), type) + gain);
        setValue(hero.mutable_heroproperties(), type, value);
        setValue(told, type, value);
    }
    return power;
}

void improve(Player& player, PB_Hero& hero, const Gains& gains, HeroProperties* told,
             Player::Properties* changed) {
    const double power = addValues(hero, gains, told);
    const PB_HeroFormation& team = formationOf(player, PB_HeroFormationType::main);
    for (const PB_HeroFormationCell& cell : team.cells())
        if (cell.heroid() == hero.heroid() && power != 0)
            player.change(PB_RoleProperty::fighting, (long long)power, changed);
}

Gains operator-(const Gains& gains) {
    Gains negative;
    for (auto [type, gain] : gains)
        negative[type] = -gain;
    return negative;
}

Gains gainsOf(const HeroProperties& properties) {
    Gains gains;
    for (const PB_HeroProperty& property : properties)
        if (property.type() != PB_HeroProperty::fighting) gains[property.type()] += property.value();
    return gains;
}

Gains difference(const HeroProperties& now, const HeroProperties& before) {
    Gains gains = gainsOf(now);
    for (auto [type, value] : gainsOf(before))
        gains[type] -= value;
    return gains;
}

static void setValues(HeroProperties* properties, Gains gains) {
    gains[PB_HeroProperty::fighting] = powerOf(gains);
    for (auto [type, value] : gains)
        if (value != 0) setValue(properties, type, value);
}

Gains growthOf(const PB_Hero& hero) {
    static const std::pair<const char*, HeroProperty> columns[] = {
        {"growUpHp", PB_HeroProperty::maxHp},
        {"growUpAttack", PB_HeroProperty::attack},
        {"growUpMagicAttack", PB_HeroProperty::magicAttack},
        {"growUpDefend", PB_HeroProperty::defend},
        {"growUpMagicDefend", PB_HeroProperty::magicDefend},
    };
    const int id = hero.herotemplateid();
    const int star = int(valueOf(hero.heroproperties(), PB_HeroProperty::starLevel));
    const int promotion = int(valueOf(hero.heroproperties(), PB_HeroProperty::advLevel));
    Gains growth;
    for (auto& [title, type] : columns)
        growth[type] =
            tableRow("hero_star_level_up", {{"heroId", id}, {"star", star}}).value(title) +
            tableRow("hero_adv_level_up", {{"heroId", id}, {"advanceLevel", promotion}}).value(title);
    return growth;
}

void teach(Player& player, PB_Hero& hero, int experience, HeroProperties* told, Player::Properties* changed) {
    double exp = valueOf(hero.heroproperties(), PB_HeroProperty::exp) + experience;
    while (true) {
        const int level = int(valueOf(hero.heroproperties(), PB_HeroProperty::level));
        const double needed = tableRow("hero_level_up", level).value("heroExp");
        if (level >= player.amountOf(PB_RoleProperty::level) || needed <= 0) exp = std::min(exp, needed);
        if (exp < needed || needed <= 0 || level >= player.amountOf(PB_RoleProperty::level)) break;
        exp -= needed;
        Gains gains = growthOf(hero);
        gains[PB_HeroProperty::level] = 1;
        improve(player, hero, gains, told, changed);
    }
    setValue(hero.mutable_heroproperties(), PB_HeroProperty::exp, exp);
    setValue(told, PB_HeroProperty::exp, exp);
}

PB_Hero grownHero(int templateId, int level, int star) {
    const TableRow& row = tableRow("hero", templateId);
    PB_Hero hero;
    hero.set_herotemplateid(templateId);
    Gains gains = {{PB_HeroProperty::level, level},
                   {PB_HeroProperty::starLevel, star},
                   {PB_HeroProperty::attack_speed, row.value("attackSpeed")},
                   {PB_HeroProperty::move_speed, row.value("moveSpeed")},
                   {PB_HeroProperty::crit_damage_multiplier, 2}};
    add(gains, row);
    setValues(hero.mutable_heroproperties(), gains);
    for (auto [type, growth] : growthOf(hero))
        gains[type] += growth * (level - 1);
    setValues(hero.mutable_heroproperties(), gains);
    for (const char* title : {"roleSkillId", "skillId1", "skillId2", "skillId3", "skillId4"}) {
        if (row.number(title) <= 0) continue;
        PB_HeroSkill* skill = hero.add_skills();
        skill->set_skilltemplateid(row.number(title));
        skill->set_level(level);
    }
    return hero;
}

PB_Hero makeHero(Player& player, int templateId) {
    PB_Hero hero = grownHero(templateId, 1, std::max(1, tableRow("hero", templateId).number("star")));
    hero.set_heroid(++player.lastId);
    return hero;
}

PB_Equipment makeEquipment(Player& player, int templateId) {
    PB_Equipment equipment;
    equipment.set_equipid(++player.lastId);
    equipment.set_equiptemplateid(templateId);
    equipment.set_level(1);
    updateEquipment(equipment);
    return equipment;
}

void updateEquipment(PB_Equipment& equipment) {
    const int id = equipment.equiptemplateid();
    const TableRow& row = tableRow("equipment", id);
    Gains gains;
    add(gains, row);
    // Rows name the highest level that they are for.
    int done = 0;
    for (const TableRow& step : tableRows("equipment_level_up")) {
        if (step.number("equipId") != id || done >= equipment.level()) continue;
        const int top = std::min(step.number("level"), equipment.level());
        add(gains, step, top - done);
        done = top;
    }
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
    const TableRow& row =
        tableRow("spar_levle_up", {{"sparId", spar.spartemplateid()}, {"level", spar.level()}});
    spar.clear_sparproperties();
    if (row)
        setValues(spar.mutable_sparproperties(),
                  {{HeroProperty(row.number("property")), row.value("value")}});
}
