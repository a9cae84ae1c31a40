#pragma once

// The world boss's beach. Its window opens and closes with events of the other modes.
namespace EventId {

constexpr int kWorldBossRefreshed = 450;
constexpr int kWorldBossArrived = 451;  // the boss and the players come onto the beach
constexpr int kWorldBossReviveLater = 455;
constexpr int kShowWorldBossPopUp = 461;  // opens the pop-up: "0" reviving, "1" rewards by rank, "2" rules
constexpr int kCloseWorldBossPop = 462;   // when it shows that page, or without one

}  // namespace EventId
