#pragma once

#include "sample/server/Player.h"

// How far a player has come in what achievements count: the rows of achieve_type.
int progressOf(Player& player, int achieveType);
// The state of achievements: those taken stay so, the others follow the progress. `table` says what they
// need.
void updateFeats(Player& player, const char* table,
                 google::protobuf::RepeatedPtrField<PB_AchieveDetail>* feats);
