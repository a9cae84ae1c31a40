#pragma once

#include "systems/PacketFactoryManager.h"

// The handlers of each module, in its own source, with the opcodes that they answer to.
extern const PacketFactoryTable kSessionReplies;         // 10001, 11002, 11004, 20000, 21002 to 21036
extern const PacketFactoryTable kItemReplies;            // 21202 to 21208
extern const PacketFactoryTable kFormationReplies;       // 21302, 21418
extern const PacketFactoryTable kJourneyReplies;         // 21402 to 21412, 21420 to 21432
extern const PacketFactoryTable kHeroReplies;            // 21502 to 21506, 21902 to 21918
extern const PacketFactoryTable kEquipReplies;           // 21602 to 21618
extern const PacketFactoryTable kMailReplies;            // 21702 to 21708
extern const PacketFactoryTable kTowerDefenceReplies;    // 21802 to 21816
extern const PacketFactoryTable kLotteryReplies;         // 22102, 22104, 24502 to 24508
extern const PacketFactoryTable kTeamBossReplies;        // 22202 to 22220, 22422 to 22426
extern const PacketFactoryTable kAwakeReplies;           // 22302 to 22314
extern const PacketFactoryTable kArenaReplies;           // 22402 to 22420
extern const PacketFactoryTable kShopReplies;            // 22502 to 22508, 22702, 22704
extern const PacketFactoryTable kSparReplies;            // 22602 to 22614
extern const PacketFactoryTable kCorpsReplies;           // 22802 to 22836, 22854, 22856
extern const PacketFactoryTable kCorpsDungeonReplies;    // 22838 to 22852
extern const PacketFactoryTable kWelfareReplies;         // 22902 to 22908
extern const PacketFactoryTable kMissionReplies;         // 23002 to 23010, 23102, 23104
extern const PacketFactoryTable kChatReplies;            // 23202
extern const PacketFactoryTable kRankingReplies;         // 23302 to 23316
extern const PacketFactoryTable kSpaceRuinsReplies;      // 23402 to 23420
extern const PacketFactoryTable kMirrorSpaceReplies;     // 23502 to 23516
extern const PacketFactoryTable kWorldBossReplies;       // 23602 to 23614
extern const PacketFactoryTable kNewServerReplies;       // 23702 to 23712, 24602, 24604
extern const PacketFactoryTable kMarketActivityReplies;  // 23802 to 23882
extern const PacketFactoryTable kRechargeReplies;        // 23902 to 23910
extern const PacketFactoryTable kHeroSuiteReplies;       // 24002, 24004
extern const PacketFactoryTable kWantedMissionReplies;   // 24102 to 24110
extern const PacketFactoryTable kCloneBattleReplies;     // 24202 to 24226
extern const PacketFactoryTable kHeroLeagueReplies;      // 24402 to 24432
