/*
 * Holds the clone battle's team panel and the heroes of its fight. Each panel replaces the team,
 * while the one before is kept for comparison, and also decides the reminder in the player's
 * heartbeat tags. For the fight, setHeroData gives the heroes ids, and the formation and standing
 * places are worked out from these, so it has to run first.
 */
#include "state/CloneBattleManager.h"

#include "messages/Session.pb.h"
#include "records/CloneBattle.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"

int64_t ms_llArenaPlayerUId = 102000;
int64_t ms_llArenaHeroUId = 103000;

static constexpr int kTeamSize = 5;

void CloneBattleManager::LoadHeartbeat(const SC21004& reply) {
    // A heartbeat without the field leaves the state as it was.
    if (reply.has_iscloneteam()) m_bInTeam = reply.iscloneteam();
}

void CloneBattleManager::InitPanelData(const PB_ClonePanel& panel) {
    // Copied before m_vecTeam is cleared below, as the old members would be lost otherwise.
    std::map<int64_t, _CloneBattleTeamHeroData_> before;
    for (const _CloneBattleTeamHeroData_& member : m_vecTeam)
        before.emplace(member.m_llRoleId, member);

    m_vecTeam.clear();
    int ownTimes = 0;
    for (const PB_CloneRoleHero& hero : panel.rolehero()) {
        m_vecTeam.push_back({hero.roleid(), hero.rolename(), hero.heroid(), hero.herolv(), hero.starlv(),
                             hero.awakelv(), hero.times()});
        if (hero.roleid() == localPlayer().GetPlayerId()) ownTimes = hero.times();
    }
    // The same holds after any panel that left the team empty.
    if (before.empty())  // nobody counts as new in the first panel
        for (const _CloneBattleTeamHeroData_& member : m_vecTeam)
            before.emplace(member.m_llRoleId, member);
    m_mapPreviousTeam = std::move(before);

    m_bRewardOk = panel.clonerewardview().isok();
    m_nRewardTarget = panel.clonerewardview().target();
    m_vecReward = toGoods(panel.clonerewardview().rewards());
    m_bAuto = panel.isauto();
    m_nMaxTarget = panel.maxtargetarget();
    m_nHeroId = panel.heroid();
    // True only for a full team in which the player has fights left: with a maximum of 3, 2 fights
    // give true and 3 give false.
    localPlayer().getHeartUpdateTag().battleClone =
        int(m_vecTeam.size()) == kTeamSize && ownTimes < m_nMaxTarget;
    m_bInTeam = true;
}

void CloneBattleManager::setHeroData(std::vector<ArenaHero> heroes) {
    m_mapBattleHero.clear();
    for (size_t i = 0; i < heroes.size(); i++) {
        // The place in the list is added to the base: a main hero at place 0 gets 102000 and the
        // others at 1 and 2 get 103001 and 103002, as long as the bases have their initial values.
        // The flag must be read before the hero is moved away in the next line.
        int64_t first = heroes[i].m_bMainHero ? ms_llArenaPlayerUId : ms_llArenaHeroUId;
        m_mapBattleHero.emplace(first + int64_t(i), std::move(heroes[i]));
    }
}

const ArenaHero* CloneBattleManager::getArenaHeroDataByUId(int64_t id) const {
    auto hero = m_mapBattleHero.find(id);
    return hero == m_mapBattleHero.end() ? nullptr : &hero->second;
}

std::vector<int64_t> CloneBattleManager::GetFormationList() const {
    std::vector<int64_t> ids;
    // The map runs by id, so the order in which heroes are inserted doesn't depend on how they
    // were sent.
    for (auto& [id, hero] : m_mapBattleHero)
        insertByAttackDistance(
            ids, id, [this](int64_t id) { return attackDistance(m_mapBattleHero.at(id).m_nTemplateId); });
    return ids;
}

std::map<int64_t, engine::Vec2> CloneBattleManager::getMineStandPos() const {
    std::vector<StandingHero> heroes;
    for (int64_t id : GetFormationList())
        heroes.push_back({id, m_mapBattleHero.at(id).m_nTemplateId});
    return arenaStandPositions(heroes, Side::Own);
}

std::map<int64_t, engine::Vec2> CloneBattleManager::getEnemyStandPos() const {
    return {{0, {920, 200}}};
}
