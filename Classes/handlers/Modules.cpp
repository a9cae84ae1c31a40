/*
 * Registers the tables of all modules with the packet factory manager, which must exist by then. A
 * new module needs its table declared in Modules.h and listed here, or its replies stay without a
 * handler.
 */
#include "handlers/Modules.h"

#include "handlers/Replies.h"

void provideReplyHandlers() {
    // The list holds pointers, so the tables are not copied while it is walked.
    for (const PacketFactoryTable* module : {
             &kSessionReplies,        &kItemReplies,        &kFormationReplies, &kJourneyReplies,
             &kHeroReplies,           &kEquipReplies,       &kMailReplies,      &kTowerDefenceReplies,
             &kLotteryReplies,        &kTeamBossReplies,    &kAwakeReplies,     &kArenaReplies,
             &kShopReplies,           &kSparReplies,        &kCorpsReplies,     &kCorpsDungeonReplies,
             &kWelfareReplies,        &kMissionReplies,     &kChatReplies,      &kRankingReplies,
             &kSpaceRuinsReplies,     &kMirrorSpaceReplies, &kWorldBossReplies, &kNewServerReplies,
             &kMarketActivityReplies, &kRechargeReplies,    &kHeroSuiteReplies, &kWantedMissionReplies,
             &kCloneBattleReplies,    &kHeroLeagueReplies,
         })
        PacketFactoryManager::m_pMySelf->AddFactoryTable(*module);
}
