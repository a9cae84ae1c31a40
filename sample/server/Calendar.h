#pragma once

#include "sample/server/Player.h"

class PB_SignRewardPanel;

// What players are promised for tomorrow, for six o'clock or for Monday. One table (Calendar.cpp) has all of
// it, with the words that promise it.

// Brings him whatever has become due since he last asked for something.
void bringWhatIsDue(Player& player);

// The next moment, from now on, at which the clock shows this time: 1830 for half past six. Seconds.
long long nextTime(int time);
long long nextMonday();  // when it begins
int timeOfDay();         // 1830
// The day of the server's first week, and of events that began with it: the third, when a player is new.
int dayOfWeek(const Player& player);

// Texts name the end of something, players are told what is left of it: in fields that count down a time
// becomes the milliseconds until then, or the seconds where the game expects those.
void countDown(google::protobuf::Message& reply);

// The gifts for signing in, of this month.
PB_SignRewardPanel& signCalendarOf(Player& player);

// What modules do at their times.
void renewStages(Player& player);
void openTrials(Player& player);  // those of today; for new players, too
void renewMissions(Player& player);
void renewDraws(Player& player);
void renewCorps(Player& player);
void renewMarket(Player& player);
void renewSignIn(Player& player);
void bringNewGoods(Player& player);
void payArenaRank(Player& player);
void payDungeonRank(Player& player);
void payLampRockRank(Player& player);
void endRarePost(Player& player);  // on the day that it ends
void endPowerRace(Player& player);
