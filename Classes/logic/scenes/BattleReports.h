#pragma once

#include <cstdint>

// What the server is told when a battle is over. Each mode has its own request; BattleModes.cpp says which.
// The story and tower defence report more, and their referees do it.
namespace BattleReport {

void awakening(bool won);
void wanted(bool won);
void arena(bool won);
void mirrorSpace(bool won);
void spaceRuins(bool won);  // with everybody's wounds: he goes on with them
void cloneBattle(bool won);
void heroLeague(bool won);  // with the damage done, which decides a draw

// Of a boss whom others fight as well, with the damage that the player has done.
void teamBoss(bool won, int64_t damage);
void teamBossDamage(int64_t damage);
void worldBoss(bool won, int64_t damage);
void worldBossDamage(int64_t damage);
void corpsDungeon(bool won, int64_t damage);

}  // namespace BattleReport
