#pragma once

#include <memory>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "systems/DailyCount.h"

class PB_BattleBuilding;
class PB_BattleHero;
class PB_Map_DataPacket;
class PB_Reward;
class PB_Sprite;
class PB_TDRankData;
class PB_TDSpriteStatistics;

// Where the player stands in tower defence: the coming wave, what he has for it, and how his heroes and
// buildings came out of the last one. Replies of the server write it, the battle and its windows read it.
class TowerDefenceSceneDataManager : public vestra_win::Singleton<TowerDefenceSceneDataManager> {
public:
    TowerDefenceSceneDataManager();
    ~TowerDefenceSceneDataManager();

    // Reads the map of the mode, before a battle.
    void Init();
    const PB_Map_DataPacket& getMapDataPacket() const;

    int getWaveId() const { return m_nWaveId; }  // from 1; -1 when the last one is won
    void setWaveId(int value) { m_nWaveId = value; }
    int getRandId() const { return m_nRandId; }  // which of its three groups of monsters comes
    void setRandId(int value) { m_nRandId = value; }
    int getRemainTimes() const { return m_nRemainTimes.left(); }  // challenges left today
    void setRemainTimes(int value) { m_nRemainTimes = value; }
    int getContribution() const { return m_nContribution; }  // points that pay for help between the waves
    void setContribution(int value) { m_nContribution = value; }
    int getGoldIngotCostTimes() const { return m_nGoldIngotCostTimes; }  // how often diamonds did
    void setGoldIngotCostTimes(int value) { m_nGoldIngotCostTimes = value; }
    int getSceneStatus() const { return m_nSceneStatus; }  // a PB_TDSceneStatus
    void setSceneStatus(int value) { m_nSceneStatus = value; }
    int getMyRank() const { return m_nMyRank; }
    void setMyRank(int value) { m_nMyRank = value; }
    int getVipResetTimes() const { return m_nVipResetTimes.number(); }  // challenges bought today
    int getVipResetTimes(int allowed) const { return m_nVipResetTimes.doneOf(allowed); }
    void setVipResetTimes(int value) { m_nVipResetTimes = value; }
    int getResetCost() const { return m_nResetCost; }  // of the next one
    void setResetCost(int value) { m_nResetCost = value; }

    // What the player's side has done to the monsters.
    int getTotalDamage() const { return m_nTotalDamage; }
    void AddDamage(int amount);
    void ResetDamage() { m_nTotalDamage = 0; }

    // His fighters by their ids, as the server or the last wave has left them. A later one replaces an
    // earlier one.
    void SyncHeroData(const google::protobuf::RepeatedPtrField<PB_BattleHero>& heroes);
    void SyncBuildingData(const PB_BattleBuilding& building);
    void SyncBuildingData(const google::protobuf::RepeatedPtrField<PB_BattleBuilding>& buildings);
    void ResetFighterData();
    const std::vector<PB_Sprite>& getFighters() const;  // in the order in which they came
    PB_Sprite* GetFighterData(int64_t spriteId);        // null when there is none

    // What each has dealt and taken in the last wave; 0 for an unknown id.
    void setFighterDamageData(const google::protobuf::RepeatedPtrField<PB_TDSpriteStatistics>& statistics);
    int getDamageById(int64_t spriteId) const;
    int getBeHurtById(int64_t spriteId) const;

    void LoadRankInfo(const google::protobuf::RepeatedPtrField<PB_TDRankData>& ranks);
    const std::vector<PB_TDRankData>& getRankInfo() const;

    // What waves skipped at the start have brought, shown when the battle is entered; what the last wave has;
    // and the points that came with either.
    void setEnterShowReward(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards);
    const std::vector<PB_Reward>& getEnterShowReward() const;
    void cleanEnterShowReward();
    void setFinishReward(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards);
    const std::vector<PB_Reward>& getFinishReward() const;
    int getRewardPoint() const { return m_nRewardPoint; }
    void setRewardPoint(int value) { m_nRewardPoint = value; }

private:
    struct Messages;
    const std::unique_ptr<Messages> m_pMessages;

    int m_nWaveId = 1;
    int m_nRandId = 0;
    DailyCount m_nRemainTimes;
    int m_nContribution = 0;
    int m_nGoldIngotCostTimes = 0;
    int m_nSceneStatus = 0;
    int m_nTotalDamage = 0;
    int m_nMyRank = 0;
    DailyCount m_nVipResetTimes;
    int m_nResetCost = 0;
    int m_nRewardPoint = 0;
};

inline TowerDefenceSceneDataManager& towerDefence() {
    return *TowerDefenceSceneDataManager::m_pMySelf;
}
