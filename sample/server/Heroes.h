#pragma once

#include "sample/server/Player.h"

// Heroes with their equipment and spars, and what all that makes of their values.

using HeroProperty = PB_HeroProperty::PB_HeroPropertyType;
using HeroProperties = google::protobuf::RepeatedPtrField<PB_HeroProperty>;
using Gains = std::map<HeroProperty, double>;

PB_Hero* findHero(Player& player, long long heroId);
PB_Hero* findHeroOfTemplate(Player& player, int templateId);
PB_Equipment* findEquipment(Player& player, long long id);
PB_Spar* findSpar(Player& player, long long id);
PB_Hero* wearerOf(Player& player, long long equipmentId);
PB_Hero* wearerOfSpar(Player& player, long long sparId);
PB_HeroFormation& formationOf(Player& player, PB_HeroFormationType type);

double valueOf(const HeroProperties& properties, HeroProperty type);
void setValue(HeroProperties* properties, HeroProperty type, double value);

// Adds to a hero's values and power; `told` gets the new ones. Answers the power gained.
double addValues(PB_Hero& hero, const Gains& gains, HeroProperties* told);
// The same, and the player's power follows if the hero stands in his main line-up.
void improve(Player& player, PB_Hero& hero, const Gains& gains, HeroProperties* told,
             Player::Properties* changed);
Gains operator-(const Gains& gains);
Gains difference(const HeroProperties& now, const HeroProperties& before);
Gains gainsOf(const HeroProperties& properties);

// Experience from stories; never beyond the level of his lead.
void teach(Player& player, PB_Hero& hero, int experience, HeroProperties* told, Player::Properties* changed);
// What a level more gives him, for his stars and promotions.
Gains growthOf(const PB_Hero& hero);

PB_Hero makeHero(Player& player, int templateId);
PB_Hero grownHero(int templateId, int level, int star);  // without an id
PB_Equipment makeEquipment(Player& player, int templateId);
PB_Spar makeSpar(Player& player, int templateId);
// Their values by level, as the tables have them.
void updateEquipment(PB_Equipment& equipment);
void updateSpar(PB_Spar& spar);

template <class List, class Field>
bool removeFrom(List* list, Field field, long long id) {
    for (int i = 0; i < list->size(); i++) {
        if ((list->Get(i).*field)() != id) continue;
        list->DeleteSubrange(i, 1);
        return true;
    }
    return false;
}
template <class Field>
std::vector<long long> idsOf(const Field& field) {
    return {field.begin(), field.end()};
}
inline bool removeId(google::protobuf::RepeatedField<int64_t>* ids, long long id) {
    for (int i = 0; i < ids->size(); i++) {
        if (ids->Get(i) != id) continue;
        ids->erase(ids->begin() + i);
        return true;
    }
    return false;
}
