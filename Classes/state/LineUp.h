#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/Geometry.h"

struct ArenaHero;

// How heroes line up for battle.

// How far a hero reaches with his first skill, a combo's first phase included; 0 for an unknown one. Lists of
// heroes are ordered by it, the nearest first.
int attackDistance(int heroTemplateId);

// Puts an id where it belongs in a list that is ordered by attack distance; equal ones keep the order in
// which they came. `distanceOf` tells the distance of an id.
template <class DistanceOf>
void insertByAttackDistance(std::vector<int64_t>& ids, int64_t id, DistanceOf distanceOf) {
    auto place = ids.begin();
    while (place != ids.end() && distanceOf(*place) <= distanceOf(id))
        ++place;
    ids.insert(place, id);
}
// The same for a list in which the farthest comes first.
template <class DistanceOf>
void insertByAttackDistanceDescending(std::vector<int64_t>& ids, int64_t id, DistanceOf distanceOf) {
    auto place = ids.begin();
    while (place != ids.end() && distanceOf(*place) >= distanceOf(id))
        ++place;
    ids.insert(place, id);
}

// Where the heroes of one side stand, in design points. A side has three rows of three places. Each hero goes
// to the row of his template; rows that are too full spill into their neighbours.
struct StandingHero {
    int64_t m_llKey = 0;  // an own hero's id, or a rival's place in the list: the result goes by it
    int m_nTemplateId = 0;
};
enum class Side { Own, Enemy };
std::map<int64_t, engine::Vec2> arenaStandPositions(const std::vector<StandingHero>& heroes, Side side);
std::map<int64_t, engine::Vec2> spaceRuinsStandPositions(const std::vector<StandingHero>& heroes, Side side);

// A rival's heroes by their places in the list, from 0.
std::vector<StandingHero> standingHeroes(const std::vector<ArenaHero>& heroes);
std::vector<StandingHero> ownStandingHeroes(int formationType);  // by their own ids
