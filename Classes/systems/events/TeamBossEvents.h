#pragma once

// Events of the team boss's main window and of its rewards. Those of its bosses and battles stand in
// "AdventureEvents.h".
namespace EventId {

constexpr int kTeamBossChanged = 316;
constexpr int kReopenTeamBoss = 318;         // after a link
constexpr int kShowTeamBossRewards = 340;    // opens what there is to win in the period
constexpr int kReopenTeamBossRewards = 341;  // after a link
constexpr int kCloseTeamBossRewards = 342;
constexpr int kTeamBossRewardsBack = 343;

}  // namespace EventId
