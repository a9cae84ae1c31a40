#pragma once

#include "protobuf/RepeatedPtrField.h"
#include "sample/server/Player.h"

class PB_AchieveDetail;

// What missions of the day ask for, by the ids of daily_mission. Whoever lets a player do one of these counts
// it.
enum class Deed {
    Stage = 1,  // of the story, won
    EliteStage,
    Bottle,
    TeamBoss,
    WorldBoss,
    Arena,
    LampRock,
    Trial,
    Ruins,
    Gold,
    Spars,
    Wanted,
    CorpsDungeon
};
void count(Player& player, Deed deed, int times = 1);

// How far a player has come in what achievements count: the rows of achieve_type.
int progressOf(Player& player, int achieveType);
constexpr int kWavesHeld = 9;                // such a row: at Lamp Rock
bool hasAchieved(Player& player);            // something that hasn't been paid yet
bool hasMissionRewards(Player& player);      // of the day
bool hasTrial(Player& player, int trialId);  // that he can fight today
// The state of achievements: those taken stay so, the others follow the progress. `table` says what they
// need.
void updateFeats(Player& player, const char* table,
                 google::protobuf::RepeatedPtrField<PB_AchieveDetail>* feats);
