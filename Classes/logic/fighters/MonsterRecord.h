#pragma once

#include "logic/fighters/FighterObject.h"
#include "tables/MonsterTables.h"

// What all fighters of the monster table have in common: monsters, buildings, traps, sweepers, people to be
// protected.

// His properties, from his row and that of his looks. Null and a log line for an unknown id.
const MonsterItemData* LoadFighterData(FighterObject::FighterProp& prop, int monsterId);

// How he behaves; null when there is nothing special about him.
const AiConfigData* getAiConfig(const MonsterItemData& row);

// The bar over his head: full of life, without energy.
void addMonsterTopBar(FighterObject& fighter);
