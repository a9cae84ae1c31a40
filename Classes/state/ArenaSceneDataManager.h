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
#include "systems/Countdown.h"
#include "systems/DailyCount.h"

class PB_ArenaBattleHistory;
class PB_ArenaListElement;
class PB_ArenaPlayerShowListElement;
class PB_Map_DataPacket;
class PB_Player;

// A player in the arena's lists.
struct struChallengeItem {
    int64_t m_llId = 0;
    int m_nRank = 0;
    std::string m_strName;
    int64_t m_llFighting = 0;
    bool m_bChallenge = false;        // can be challenged
    int m_nGroup = 6;                 // 1 diamond to 6 iron
    std::vector<HeroView> m_vecHero;  // the lead first
    int m_nMainHeroLevel = 0;
};

// The arena: whom the player can challenge, what it costs, and the rival of the battle.
class ArenaSceneDataManager : public PlayerState, public vestra_win::Singleton<ArenaSceneDataManager> {
public:
    ArenaSceneDataManager();
    ~ArenaSceneDataManager() override;

    // What the player wants: a place in the challenge list, or one of these.
    enum Choice { Sweep = -1, Promotion = -2, AsBefore = -3 };
    // Does the next step towards it: buys a challenge, waits or pays for the end of a wait, shows the rival,
    // sweeps. Replies go on with AsBefore.
    void autoEnterArenaBattle(int choice);
    bool isAutoEntering() const { return m_bAutoEnter; }
    void endAutoEntering() { m_bAutoEnter = false; }

    const std::vector<struChallengeItem>& getChallengeList() const { return m_vecChallenge; }
    void setChallengeItem(const google::protobuf::RepeatedPtrField<PB_ArenaPlayerShowListElement>& list);
    void cleanChallengeItem();
    const struChallengeItem* getMineChallengeItem() const;  // null when he isn't in the list
    const struChallengeItem& getEnemyChallengeItem() const { return m_rival; }
    void setEnemyRankdingIdx(int choice);
    void setCurrentRival(const PB_ArenaListElement& rival);

    int getLeftTimes() const { return m_nLeftTimes.left(); }
    void setLeftTimes(int value) { m_nLeftTimes = value; }
    bool getCanPromoted() const { return m_bCanPromoted; }
    void setCanPromoted(bool value) { m_bCanPromoted = value; }
    float getChallengeCD() const { return float(m_challengeCountdown.milliseconds()) / 1000; }  // seconds
    void setChallengeCD(float seconds) { m_challengeCountdown = Countdown(int64_t(seconds * 1000)); }
    void setMaxBuyTimes(int value) { m_nMaxBuyTimes = value; }
    void setBuyTimes(int value) { m_nBuyTimes = value; }
    void setBuyTimesCost(int value) { m_nBuyTimesCost = value; }
    int getCurrentRanking() const { return m_nCurrentRanking; }
    void setCurrentRanking(int value) { m_nCurrentRanking = value; }
    int getHistoryMaxRankding() const { return m_nHistoryMaxRanking; }
    void setHistoryMaxRankding(int value) { m_nHistoryMaxRanking = value; }
    int getCurrentGroup() const { return m_nCurrentGroup; }
    void setCurrentGroup(int value) { m_nCurrentGroup = value; }
    int getHistoryMaxGroup() const { return m_nHistoryMaxGroup; }
    void setHistoryMaxGroup(int value) { m_nHistoryMaxGroup = value; }
    int getRankingDiamondReward() const { return m_nRankingDiamondReward; }  // of the last battle
    void setRankingDiamondReward(int value) { m_nRankingDiamondReward = value; }
    int getRankingScoreInc() const { return m_nRankingScoreInc; }
    void setRankingScoreInc(int value) { m_nRankingScoreInc = value; }
    const google::protobuf::RepeatedPtrField<PB_ArenaBattleHistory>& getArenaChallengeHistorty() const;
    void setArenaChallengeHistorty(const google::protobuf::RepeatedPtrField<PB_ArenaBattleHistory>& history);
    bool isArenaHasRedTip() const;

    // The battle
    const std::vector<ArenaHero>& getEnemyHeroData() const { return m_vecEnemyHero; }
    void setEnemyHeroData(std::vector<ArenaHero> heroes) { m_vecEnemyHero = std::move(heroes); }
    std::map<int64_t, engine::Vec2> getMineStandPos(int formationType) const;  // by hero id
    std::map<int64_t, engine::Vec2> getEnemyStandPos() const;                  // by place in getEnemyHeroData
    void loadSecneMap(const std::string& name);
    const PB_Map_DataPacket& getMapData() const;

    void LoadPlayer(const PB_Player& player) override;

    // Agreed with callers elsewhere
    int getEnemyRankingIdx() const { return m_nRivalIndex; }
    int getMaxBuyTimes() const { return m_nMaxBuyTimes; }
    int getBuyTimes() const { return m_nBuyTimes; }
    int getBuyTimesCost() const { return m_nBuyTimesCost; }

private:
    struct Messages;

    std::vector<struChallengeItem> m_vecChallenge;
    int m_nMineIndex = -1;
    struChallengeItem m_rival;
    int m_nRivalIndex = 0;
    bool m_bAutoEnter = false;
    DailyCount m_nLeftTimes;
    bool m_bCanPromoted = false;
    Countdown m_challengeCountdown;
    int m_nMaxBuyTimes = 0;
    int m_nBuyTimes = 0;
    int m_nBuyTimesCost = 0;
    int m_nCurrentRanking = 0;
    int m_nHistoryMaxRanking = 0;
    int m_nCurrentGroup = 6;
    int m_nHistoryMaxGroup = 6;
    int m_nRankingDiamondReward = 0;
    int m_nRankingScoreInc = 0;
    std::vector<ArenaHero> m_vecEnemyHero;
    std::unique_ptr<Messages> m_messages;
};

inline ArenaSceneDataManager& ladder() {
    return *ArenaSceneDataManager::m_pMySelf;
}
