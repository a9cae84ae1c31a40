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

// A hero's values follow from the tables: from his level, stars, promotions, skills and unions, and from what
// he wears. Whoever changes any of that works them out anew; `told` gets those that are different now. They
// include what his lead has awakened for those who stand in a line-up.
void refresh(Player& player, PB_Hero& hero, HeroProperties* told);
// The same, and the player's power, which is that of his main line-up, follows.
void refresh(Player& player, PB_Hero& hero, HeroProperties* told, Player::Properties* changed);
void refreshPower(Player& player, Player::Properties* changed);
// For what concerns several heroes: who has joined, left or risen is in a union with others.
void refreshAll(Player& player, google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>* heroes,
                Player::Properties* changed);
// Where a reply tells of several heroes: the entry that is this one's.
HeroProperties* changesOf(google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>* heroes,
                          const PB_Hero& hero);

// Experience from battles and stories; never beyond the level of his lead. What is too much for now is kept,
// and counts when the lead has risen.
void teach(Player& player, PB_Hero& hero, int experience, HeroProperties* told, Player::Properties* changed);
// The lead learns nothing by himself: he is always as far as the player.
void teachLead(Player& player, PB_RewardsResult* result);

// A new one joins the player. Others may gain by it: refreshAll tells.
PB_Hero& welcome(Player& player, int templateId);
// Somebody else's, without an id. What he wears counts.
PB_Hero grownHero(int templateId, int level, int star, int promotion,
                  const std::vector<HeroProperties>& worn = {});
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
