/*
 * Finds the handler for a request by asking the table of each module in turn. The tables are
 * defined in other sources and only declared here, so a new module needs both a declaration and an
 * entry in the list below. Game::makeReply asks here once it has read a request, and does without
 * a handler when none is found, as long as the player has a panel for the reply.
 */
#include "sample/server/Player.h"

// The handlers of each module, in its own source. What has none is answered by its text alone.
extern const HandlerTable kSessionHandlers;
extern const HandlerTable kItemHandlers;
extern const HandlerTable kFormationHandlers;
extern const HandlerTable kJourneyHandlers;  // and wanted missions
extern const HandlerTable kHeroHandlers;
extern const HandlerTable kEquipmentHandlers;
extern const HandlerTable kMailHandlers;
extern const HandlerTable kTowerDefenceHandlers;
extern const HandlerTable kLotteryHandlers;
extern const HandlerTable kTeamBossHandlers;
extern const HandlerTable kAwakeHandlers;
extern const HandlerTable kArenaHandlers;
extern const HandlerTable kShopHandlers;  // and signing in
extern const HandlerTable kSparHandlers;
extern const HandlerTable kCorpsHandlers;
extern const HandlerTable kCorpsBuildingHandlers;
extern const HandlerTable kCorpsDungeonHandlers;
extern const HandlerTable kWelfareHandlers;
extern const HandlerTable kMissionHandlers;
extern const HandlerTable kRankingHandlers;
extern const HandlerTable kSpaceRuinsHandlers;
extern const HandlerTable kMirrorSpaceHandlers;
extern const HandlerTable kWorldBossHandlers;
extern const HandlerTable kNewServerHandlers;
extern const HandlerTable kMarketHandlers;
extern const HandlerTable kRechargeHandlers;  // and hero suites
extern const HandlerTable kCloneBattleHandlers;
extern const HandlerTable kHeroLeagueHandlers;  // line-ups and the exchange
extern const HandlerTable kLeagueBetHandlers;
extern const HandlerTable kLeagueMatchHandlers;  // everything else about it

const Handler* findHandler(unsigned requestOpcode) {
    // Pointers to the tables, so nothing is copied; the list is made once.
    static const HandlerTable* const modules[] = {
        &kSessionHandlers,      &kItemHandlers,        &kFormationHandlers,   &kJourneyHandlers,
        &kHeroHandlers,         &kEquipmentHandlers,   &kMailHandlers,        &kTowerDefenceHandlers,
        &kLotteryHandlers,      &kTeamBossHandlers,    &kAwakeHandlers,       &kArenaHandlers,
        &kShopHandlers,         &kSparHandlers,        &kCorpsHandlers,       &kCorpsBuildingHandlers,
        &kCorpsDungeonHandlers, &kWelfareHandlers,     &kMissionHandlers,     &kRankingHandlers,
        &kSpaceRuinsHandlers,   &kMirrorSpaceHandlers, &kWorldBossHandlers,   &kNewServerHandlers,
        &kMarketHandlers,       &kRechargeHandlers,    &kCloneBattleHandlers, &kHeroLeagueHandlers,
        &kLeagueMatchHandlers,  &kLeagueBetHandlers,
    };
    // The first match counts: if two modules handled the same opcode, the later one in the list
    // would never be called.
    for (const HandlerTable* module : modules) {
        auto found = module->find(requestOpcode);
        // This points into a table that is constant and lives as long as the program, so callers
        // may keep it.
        if (found != module->end()) return &found->second;
    }
    return nullptr;
}
