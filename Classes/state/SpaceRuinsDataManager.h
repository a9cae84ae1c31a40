/*
 * Holds one expedition through the space ruins: the opponent, the player's wounded heroes, the
 * progress, the chests and the sweep. Messages write it through the update methods, while plain
 * setters let callers change single values in between. The next updateSessionInfo overwrites such
 * a value if its message carries the field. Getters that return references or pointers show the
 * live state, so what they point to can change or vanish with an update.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/LineUp.h"
#include "state/PlayerState.h"
#include "state/RivalHeroes.h"
#include "systems/DailyCount.h"
#include "tables/GoodsItem.h"

// Declared only, as they are used here just by reference; that keeps the message headers out of
// every file that includes this one.
class PB_ExpeditionHeroStatus;
class PB_ExpeditionSectionInfo;
class PB_ExpeditionSweepReward;
class PB_Player;

// The space ruins: layer by layer, with heroes who keep their wounds.
class SpaceRuinsDataManager : public PlayerState, public vestra_win::Singleton<SpaceRuinsDataManager> {
public:
    // What a hero carries from one fight to the next. An entry with 0 hp differs from a missing
    // entry, which stands for a hero without a reported status.
    struct HeroStatus {
        int m_nHp = 0;
        int m_nEnergy = 0;
    };
    // updateSessionInfo fills this by position, so a change in the order of members must be made
    // there too.
    struct Opponent {
        int64_t m_llId = 0;
        std::string m_strName;
        int64_t m_llFighting = 0;
        std::vector<HeroView> m_vecHero;  // the lead first
    };
    // What a layer gives. Reward sections count as layers: positions are not the numbers of the tables.
    struct LayerTip {
        // Gold is worked out from the hard level and the layer, Fixed comes straight from the
        // table, and RewardSection carries no amount.
        enum Kind { Gold = 0, Fixed = 1, RewardSection = 2 };
        // Counted from 1 through layers and reward sections together; 0 marks an unknown one.
        int m_nPosition = 0;
        // The layer's number in the tables. A reward section has the same number as the layer it
        // follows, so this alone doesn't tell them apart.
        int m_nStage = 0;
        int m_nKind = 0;
        int64_t m_llAmount = 0;
    };

    const Opponent& getEnemyInfo() const { return m_opponent; }
    const std::string& getEnenmyName() const { return m_opponent.m_strName; }
    int getEneymyLv() const;
    const HeroStatus* getSelfHeroDataById(int64_t heroId) const;  // null for who hasn't fought yet
    void updateSelfHeroData(const google::protobuf::RepeatedPtrField<PB_ExpeditionHeroStatus>& statuses);
    const std::vector<int64_t>& getFormationList() const { return m_vecFormation; }
    void setFormationList(std::vector<int64_t> heroIds) { m_vecFormation = std::move(heroIds); }

    int getCurrentStage() const { return m_nCurrentStage; }
    int getMaxStage() const { return m_nMaxStage; }
    int getStageState() const { return m_nStageState; }  // 1 new, 2 beaten, 3 its chest taken
    void setStageState(int value) { m_nStageState = value; }
    bool isPassAllStage() const;
    int getSectionType() const { return m_nSectionType; }  // 1 a layer, 2 a reward section
    int getRemainTimes() const { return m_nRemainTimes.left(); }
    void setRemainTimes(int value) { m_nRemainTimes = value; }
    void setOpenexpeditionpanelmode(int value) { m_nOpenMode = value; }
    void updateSessionInfo(const PB_ExpeditionSectionInfo& info);

    // Chests and sweeps
    int getFreeOpenTims() const { return m_nFreeOpenTimes; }
    void setFreeOpenTimes(int value) { m_nFreeOpenTimes = value; }
    int getAdvOpenTims() const { return m_nAdvOpenTimes; }
    void setAdvOpenTimes(int value) { m_nAdvOpenTimes = value; }
    int getAdvOpenCost() const { return m_nAdvOpenCost; }
    void setAdvOpenCost(int value) { m_nAdvOpenCost = value; }
    const std::vector<GoodsItem>& getRewardPreview() const { return m_vecRewardPreview; }
    const std::vector<GoodsItem>& getShowRewardData() const { return m_vecShowReward; }
    void setShowRewardData(std::vector<GoodsItem> rewards) { m_vecShowReward = std::move(rewards); }
    const std::vector<std::vector<GoodsItem>>& getShowSweepRewardData() const { return m_vecSweepReward; }
    void setShowSweepRewardData(const google::protobuf::RepeatedPtrField<PB_ExpeditionSweepReward>& rewards);
    int getSweepTargetlayer() const { return m_nSweepTargetLayer; }
    // Lasts until a session message brings a sweep record again.
    void forgetSweep() { m_nSweepTargetLayer = 0; }  // he walks
    int getSweepItemId() const;
    int getMaxSweepLayer() const;  // as far as the tickets lead
    // The last layer reached and the tickets for all layers from the current one up to it. If even
    // the current layer is too dear, it holds that layer's price, so compare the count with the
    // stock before taking it as payable.
    struct SweepCost {
        int m_nLayer = 0;
        int m_nItemId = 0;
        int m_nItemCount = 0;
    };
    SweepCost getNeedSweepTickedFromCurrent(int targetLayer) const;

    int getCurrentLayerLv() const;
    std::vector<LayerTip> getLayerTips() const;
    LayerTip getLayerTipById(int position) const;  // all 0 for an unknown one
    // Passes the stage as a position, so the current stage has to count reward sections as well.
    LayerTip getCurrentLayerTip() const { return getLayerTipById(m_nCurrentStage); }

    // The battle
    const std::vector<ArenaHero>& getEnemyHeroData() const { return m_vecEnemyHero; }
    void setEnemyHeroData(std::vector<ArenaHero> heroes) { m_vecEnemyHero = std::move(heroes); }
    std::map<int64_t, engine::Vec2> getMineStandPos(int formationType) const;  // by hero id
    std::map<int64_t, engine::Vec2> getEnemyStandPos() const;                  // by place in getEnemyHeroData

    void LoadPlayer(const PB_Player& player) override;

    // Agreed with callers elsewhere
    HeroStatus* getSelfHeroDataMutableById(int64_t heroId);
    void setCurrentStage(int value) { m_nCurrentStage = value; }
    void setMaxStage(int value) { m_nMaxStage = value; }
    int getHardLv() const { return m_nHardLv; }  // the player level it is made for
    bool getSweepEnable() const { return m_bSweepEnable; }
    bool getHasExpeditionCoinReward() const { return m_bHasCoinReward; }
    int getOpenexpeditionpanelmode() const { return m_nOpenMode; }  // a PB_OpenExpeditionPanelMode

private:
    Opponent m_opponent;
    // Set apart from m_opponent, by setEnemyHeroData alone; a session update doesn't touch it.
    std::vector<ArenaHero> m_vecEnemyHero;
    // By hero id. Each updateSessionInfo empties it, which ends the life of pointers from
    // getSelfHeroDataById and its mutable twin.
    std::map<int64_t, HeroStatus> m_mapSelfHero;
    std::vector<int64_t> m_vecFormation;
    std::vector<GoodsItem> m_vecRewardPreview;
    // Holds what a caller last handed over, whereas the preview above follows the session.
    std::vector<GoodsItem> m_vecShowReward;
    std::vector<std::vector<GoodsItem>> m_vecSweepReward;
    int m_nCurrentStage = 0;
    int m_nMaxStage = 0;
    int m_nStageState = 0;
    int m_nSectionType = 0;
    // Chooses both the group of layers and the base gold in the layer tips.
    int m_nHardLv = 0;
    // Written by the player's record as well as by session messages; the later one counts.
    DailyCount m_nRemainTimes;
    bool m_bSweepEnable = false;
    bool m_bHasCoinReward = false;
    int m_nOpenMode = 0;
    int m_nFreeOpenTimes = 0;
    int m_nAdvOpenTimes = 0;
    int m_nAdvOpenCost = 0;
    int m_nSweepTargetLayer = 0;
};

// Doesn't check the pointer, so the manager must exist before the first call. Don't keep the
// reference: StateManagers::Reset replaces the object.
inline SpaceRuinsDataManager& ruins() {
    return *SpaceRuinsDataManager::m_pMySelf;
}
