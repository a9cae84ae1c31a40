#pragma once

#include <string>

// The functions of the game that open for a player one after the other.
namespace FunctionId {
constexpr int EliteJourney = 1;
constexpr int FormationPlace2 = 2;  // to 5
constexpr int FormationPlace5 = 5;
constexpr int EquipRaise = 6;
constexpr int EquipForge = 7;
constexpr int EquipRefine = 8;
constexpr int HeroLevel = 9;
constexpr int HeroSkill = 10;
constexpr int HeroStar = 11;
constexpr int HeroAdvance = 12;
constexpr int TowerDefence = 13;
constexpr int Trial1 = 14;  // to 17
constexpr int TeamBoss = 18;
constexpr int Arena = 19;
constexpr int DailyMissions = 20;
constexpr int Achievements = 21;
constexpr int SignIn = 22;
constexpr int OnlineReward = 23;
constexpr int LevelReward = 24;
constexpr int LoginReward = 25;
constexpr int Spars = 26;
constexpr int Awakening = 27;
constexpr int Corps = 28;
constexpr int SpaceRuins = 29;
constexpr int WorldBoss = 30;
constexpr int MirrorSpace = 31;
constexpr int Lottery = 32;
constexpr int HeroCompound = 33;
constexpr int EquipFuse = 34;
constexpr int GrowthFund = 36;
constexpr int AllPeopleReward = 37;
constexpr int EquipInherit = 39;
constexpr int FragmentDecompose = 40;
constexpr int WantedMissions = 41;
constexpr int CloneBattle = 42;
constexpr int HeroLeague = 43;
constexpr int ArenaMenu = 45;
constexpr int Events = 46;  // the menu that leads to them
constexpr int Trials = 47;
constexpr int Welfare = 49;
}  // namespace FunctionId

namespace UtilityHelpFunction {

// Whether the player has come far enough for a function. An unknown one is closed.
bool isFunctionOpen(int functionId);

}  // namespace UtilityHelpFunction

std::string lockHint(int functionId);  // what it takes

// Whether a function is open to the player. If not, a tip says what it takes.
bool isOpenOrTell(int functionId);
