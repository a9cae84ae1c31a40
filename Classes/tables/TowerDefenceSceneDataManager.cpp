/*
 * Holds what tower defence knows between a server reply and the battle or window that shows it:
 * the map, the fighters, their statistics, the ranks and two lists of rewards. The setters copy
 * whole messages out of a reply, so the reply may go afterwards. Most getters hand out references
 * into that store, and the next set, clear or sync changes what a caller sees through them. The
 * fighters are merged one by one by their sprite id, while the other lists are replaced as a
 * whole.
 */
#include "tables/TowerDefenceSceneDataManager.h"

#include "PBMapDataPacket.pb.h"
#include "records/TowerDefence.pb.h"
#include "tables/MapData.h"
#include "tables/TowerDefenceTables.h"

using google::protobuf::RepeatedPtrField;

// The header only declares the message classes, so the members that need their full definitions
// live here, behind a pointer.
struct TowerDefenceSceneDataManager::Messages {
    PB_Map_DataPacket map;
    std::vector<PB_Sprite> fighters;
    std::vector<PB_TDSpriteStatistics> statistics;
    std::vector<PB_TDRankData> ranks;
    std::vector<PB_Reward> enterRewards;
    std::vector<PB_Reward> finishRewards;

    // Replacing in place keeps each id in the list once and leaves the order of arrival untouched.
    // GetFighterData relies on the first, as it stops at the first match.
    void store(const PB_Sprite& fighter) {
        for (PB_Sprite& known : fighters) {
            if (known.spriteid() != fighter.spriteid()) continue;
            known = fighter;
            return;
        }
        fighters.push_back(fighter);
    }
};

TowerDefenceSceneDataManager::TowerDefenceSceneDataManager() : m_pMessages(std::make_unique<Messages>()) {}
// Defaulted here and not in the header, because unique_ptr can only delete Messages where the type
// is complete.
TowerDefenceSceneDataManager::~TowerDefenceSceneDataManager() = default;

// Without the table or its row 1 the map stays as it was, which is an empty message before the
// first successful call.
void TowerDefenceSceneDataManager::Init() {
    const auto* modes = TDataManager<TowerDefenceData>::m_pMySelf;
    const TowerDefenceData* mode = modes ? modes->GetDataByID(1) : nullptr;
    if (mode) m_pMessages->map = UtilityHelpFunction::loadMapdataPacket(mode->m_strMapData);
}

const PB_Map_DataPacket& TowerDefenceSceneDataManager::getMapDataPacket() const {
    return m_pMessages->map;
}

void TowerDefenceSceneDataManager::AddDamage(int amount) {
    // A long battle can do more than the report to the server holds.
    int64_t total = int64_t(m_nTotalDamage) + amount;
    // The sum is made in 64 bits because an int would overflow before it could be clamped. With
    // 2147483000 done, another 1000 gives 2147483647 and not 2147484000; a sum below 0 becomes 0.
    m_nTotalDamage = int(std::clamp<int64_t>(total, 0, std::numeric_limits<int>::max()));
}

void TowerDefenceSceneDataManager::SyncHeroData(const RepeatedPtrField<PB_BattleHero>& heroes) {
    for (const PB_BattleHero& hero : heroes)
        m_pMessages->store(hero.sprite());
}

void TowerDefenceSceneDataManager::SyncBuildingData(const PB_BattleBuilding& building) {
    m_pMessages->store(building.sprite());
}

void TowerDefenceSceneDataManager::SyncBuildingData(const RepeatedPtrField<PB_BattleBuilding>& buildings) {
    for (const PB_BattleBuilding& building : buildings)
        SyncBuildingData(building);
}

void TowerDefenceSceneDataManager::ResetFighterData() {
    m_pMessages->fighters.clear();
}

const std::vector<PB_Sprite>& TowerDefenceSceneDataManager::getFighters() const {
    return m_pMessages->fighters;
}

// The caller may change the fighter through the pointer. It points into the vector, so don't keep
// it over a sync, which may append and move the elements, or over ResetFighterData.
PB_Sprite* TowerDefenceSceneDataManager::GetFighterData(int64_t spriteId) {
    for (PB_Sprite& fighter : m_pMessages->fighters)
        if (fighter.spriteid() == spriteId) return &fighter;
    return nullptr;
}

// Replaces the statistics of the wave before, so a fighter that is missing in the new list counts
// as 0 in getDamageById and getBeHurtById.
void TowerDefenceSceneDataManager::setFighterDamageData(
    const RepeatedPtrField<PB_TDSpriteStatistics>& statistics) {
    m_pMessages->statistics.assign(statistics.begin(), statistics.end());
}

int TowerDefenceSceneDataManager::getDamageById(int64_t spriteId) const {
    for (const PB_TDSpriteStatistics& entry : m_pMessages->statistics)
        if (entry.spriteid() == spriteId) return entry.totaldps();
    return 0;
}

int TowerDefenceSceneDataManager::getBeHurtById(int64_t spriteId) const {
    for (const PB_TDSpriteStatistics& entry : m_pMessages->statistics)
        if (entry.spriteid() == spriteId) return entry.totalhurt();
    return 0;
}

void TowerDefenceSceneDataManager::LoadRankInfo(const RepeatedPtrField<PB_TDRankData>& ranks) {
    m_pMessages->ranks.assign(ranks.begin(), ranks.end());
}

const std::vector<PB_TDRankData>& TowerDefenceSceneDataManager::getRankInfo() const {
    return m_pMessages->ranks;
}

void TowerDefenceSceneDataManager::setEnterShowReward(const RepeatedPtrField<PB_Reward>& rewards) {
    m_pMessages->enterRewards.assign(rewards.begin(), rewards.end());
}

const std::vector<PB_Reward>& TowerDefenceSceneDataManager::getEnterShowReward() const {
    return m_pMessages->enterRewards;
}

void TowerDefenceSceneDataManager::cleanEnterShowReward() {
    m_pMessages->enterRewards.clear();
}

void TowerDefenceSceneDataManager::setFinishReward(const RepeatedPtrField<PB_Reward>& rewards) {
    m_pMessages->finishRewards.assign(rewards.begin(), rewards.end());
}

const std::vector<PB_Reward>& TowerDefenceSceneDataManager::getFinishReward() const {
    return m_pMessages->finishRewards;
}
