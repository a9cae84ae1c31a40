#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "engine/Geometry.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "state/RoleInfo.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class PB_BossActivityMatchBoard;
class PB_BossActivityMonsterBoard;
class PB_ReachScoreNotify;
class SC21004;
class SC22212;
class SC22214;
class SC22216;
class SC22218;
struct BossMonsterRewardData;
struct BossScoreRankRewardData;
struct BossScoreRewardData;
struct BossTeamRankRewardData;

using TBF_RoleInfo = RoleInfo;

// Pages of the mode's pop-up, as kShowTeamBossPopUp names them. Those of a boss's end say for what it pays.
struct TeamBossPage {
    enum Page {
        BattleScore = 1,
        Join = 2,
        JoinAndKill = 3,
        JoinAndRank = 4,
        JoinKillAndRank = 5,
        BossRewards = 6,
        ScoreRanking = 7,
        Team = 8,
        TeamRankRewards = 9,
        ScoreRewards = 10,
        ScoreRankRewards = 11,
        VictoryRewards = 12,
        BattlePointItems = 13,
        ReachedScore = 14,
        Rules = 15,
        BuyBattlePoints = 16,
    };
};

// What kTeamBossBoardChanged says has changed.
struct TeamBossBoard {
    enum Change { DamageRanking = 0, Bosses = 1 };
};

struct TBF_BossActivityScoreRankInfo {
    int m_nScore = 0;
    int m_nScoreRank = 0;
    TBF_RoleInfo m_Role;
};

struct TBF_BossActivityTeamMember {
    TBF_RoleInfo m_Role;
    int m_nContributionInTeam = 0;
    int m_nRankInTeam = 0;
};

struct TBF_BossActivityTeam {
    int m_nTeamId = 0;
    std::string m_strTeamName;
    int64_t m_llTeamContribution = 0;
    int m_nOnLineNum = 0;
    int m_nTotalNum = 0;
    int m_nSerialHitNum = 0;
    int m_nSerialHitAddition = 0;
    Countdown m_SerialHitEnd;
};

struct TBF_BossActivityMatch {
    enum Status { During = 1, Win = 2, Failed = 3 };
    int m_nMatchId = 0;  // -1: the player is in no match
    int m_nActivityId = 0;
    int m_nActivityTemplateId = 1;
    int m_nActivitySectionId = 0;
    int m_nStatus = 0;
    Countdown m_End;
    int m_nBuyBpTimes = 0;
    TBF_BossActivityTeam m_SelfTeam;
    TBF_BossActivityTeam m_EnemyTeam;
    TBF_BossActivityTeamMember m_SelfMember;
    std::vector<TBF_BossActivityTeamMember> m_vecTopMember;
};

// What somebody has done to a boss.
struct TBF_BossActivityTeamMemberOnBoss {
    int m_nCamp = 0;  // 1 the player's team, 2 the other one
    TBF_RoleInfo m_Role;
    int64_t m_llDps = 0;
    int m_nRank = 0;
};

// A boss on the board.
struct TBF_BossActivityMonster {
    enum Status { Living = 1, HasReward = 2 };
    int m_nBattleId = 0;
    int m_nLivingStatus = 0;  // 1 fought, 2 new, 3 common
    int m_nStatus = 0;
    Countdown m_End;
    int m_nMonsterTemplateId = 0;
    int64_t m_llCurHp = 0;
    std::vector<TBF_BossActivityTeamMemberOnBoss> m_vecTopMember;
    int m_nBattlePoint = 0;
    Countdown m_Exclusive;  // as long only who has found it can fight it

    // Once its ranking was asked for
    int m_nRank = 0;
    std::vector<TBF_BossActivityTeamMemberOnBoss> m_vecRankMember;
    std::string m_strFinderName;
};

// The team boss fight: two teams hunt bosses on a shared board for some days. Keeps the match with both
// teams, the rankings, the board, and the battle that is under way. Tables change with the period.
class TeamBossFightDataManager : public PlayerState, public vestra_win::Singleton<TeamBossFightDataManager> {
public:
    // The match
    const TBF_BossActivityMatch& getMatch() const { return m_match; }
    bool IsNoJoinTheMatch() const { return m_match.m_nMatchId == -1; }
    bool IsRunningOfTheMatch() const;
    Countdown m_NextStart;  // of the next match
    int m_nSerialVictoryNum = 0;
    TBF_BossActivityScoreRankInfo m_SelfScoreRank;
    std::vector<TBF_BossActivityScoreRankInfo> m_vecTopScoreRank;
    std::vector<TBF_BossActivityScoreRankInfo> m_vecHistoryScoreRank;
    void updateTeamBossFigthMatchBoard(const PB_BossActivityMatchBoard& board);
    void SetBuyBpTimes(int times) { m_match.m_nBuyBpTimes = times; }

    // Lists that were asked for
    struct ScoreRankPage {
        int m_nPageIndex = 0;
        int m_nMaxPage = 0;
        int m_nRank = 0;  // the player's
        std::vector<TBF_BossActivityScoreRankInfo> m_vecMember;
    } m_ScoreRankPage;
    struct TeamPage {
        std::string m_strTeamName;
        int m_nRank = 0;
        int m_nOnLineNum = 0;
        int m_nTotalNum = 0;
        std::vector<TBF_BossActivityTeamMember> m_vecMember;
    } m_TeamPage;
    int m_nTeamInfoCamp = 0;   // whose team was asked for: 1 his own, 2 the other
    int m_nScoreRankType = 1;  // which ranking by points: CS22217::current or history
    void updateScoreRankInfo(const SC22218& reply);
    void updateTeamRankInfo(const SC22214& reply);

    // The board. A boss goes by its battle id; -1 none.
    const std::vector<TBF_BossActivityMonster>& getMonsters() const { return m_vecMonster; }
    const TBF_BossActivityMonster* GetMonster(int battleId) const;
    Countdown m_BoardMatchEnd;
    Countdown m_AutoRefresh;
    int m_nRefreshGoldIngot = 0;
    int m_nSelectedBattleId = -1;  // whose rankings or rewards are shown; the windows set it
    void updateTeamBossFigthBossBoard(const PB_BossActivityMonsterBoard& board);
    void updateTeamBossFightDpsRankInfo(const SC22216& reply);

    // The battle. The windows set the first three, the battle the two after them.
    int m_nBattleId = 0;             // -1: battle points were bought for no battle
    int m_nSelectedBattlePoint = 0;  // 1, 3 or kQuickBattle
    std::string m_strMonsterName;
    bool m_bBossKilled = false;
    int64_t m_llSentDamage = 0;
    int m_nMonsterTemplateId = 0;
    int64_t m_llMonsterHp = 0;
    std::string m_strMapData;
    struct HeroPlus {
        float m_fPlus = 0;
        int m_nFixPlus = 0;
    };
    std::map<int64_t, HeroPlus> m_mapHeroPlus;  // what heroes do more, by id
    int m_nSerialHitPlus = 0;                   // and what all of them do
    int m_nBpPlus = 0;
    int m_nBattleRewardScore = 0;  // of the last battle
    static constexpr int kMaxBattlePoint = 6;
    static constexpr int kQuickBattle = 4;  // for so many points the boss is beaten without a fight
    void AskForBattle() const;              // the one that was chosen

    // A boss's end, as its pop-up shows it. The pop-up forgets it when it closes: m_BossResult = {}.
    struct BossResult {
        int m_nRank = 0;
        int m_nRankScore = -1;  // -1: none, see the tables
        int m_nKillScore = -1;
        int m_nJoinScore = -1;
        std::vector<GoodsItem> m_vecReward;
        int m_nMonsterTemplateId = 0;
    } m_BossResult;
    int updatePopWindow(const SC22212& reply);  // answers the TeamBossPage, and takes the boss off the board

    // Rewards for points, shown one after the other
    struct ReachScoreReward {
        int m_nScore = 0;
        std::vector<GoodsItem> m_vecReward;
    };
    bool HasReachScoreReward() const { return !m_queReachScore.empty(); }
    ReachScoreReward GetReachScoreReward();  // the next one, which leaves the queue; empty when there is none
    void updateTeamBossFightReachScoreReward(
        const google::protobuf::RepeatedPtrField<PB_ReachScoreNotify>& rewards);

    // Flags between replies and windows
    bool getRewardRefresh() const { return m_bRewardRefresh; }  // a boss has left the board
    void setRewardRefresh(bool value) { m_bRewardRefresh = value; }
    bool getSendBeatHeart() const { return m_bSendBeatHeart; }
    void setSendBeatHeart(bool value) { m_bSendBeatHeart = value; }
    bool getShowAnimal() const { return m_bShowAnimal; }  // the team is new
    void setShowAnimal(bool value) { m_bShowAnimal = value; }
    bool getUpdateMatchBroad() const { return m_bUpdateMatchBoard; }  // the window is open and asked for it
    void setUpdateMatchBroad(bool value) { m_bUpdateMatchBoard = value; }

    // What heartbeats say
    bool m_bActivityOpen = false;
    bool m_bInMatch = false;
    int64_t m_llHeartbeatActivityId = 0;
    int64_t m_llNextMonsterStartTime = 0;  // milliseconds since the epoch
    int64_t m_llNextMonsterEndTime = 0;
    void setCurrentSessionId(int64_t value) { m_llSectionId = value; }
    void LoadHeartbeat(const SC21004& reply) override;

    // Tables of the current period. Scores are -1 where there is no row; -1 as monster means the one of the
    // battle.
    int GetCurrentPeriodId() const;  // 0 without tables
    int GetScoreForKillReward(int monsterTemplateId) const;
    int GetScoreForEndReward(int monsterTemplateId) const;
    int GetBossRankScoreByMonsterAndRank(int monsterTemplateId, int rank) const;
    int GetBattleRewardByBattlePointAndTemplateId(int battlePoint, int monsterTemplateId) const;
    std::string GetMonsterIconPathByTemplateId(int monsterTemplateId) const;
    std::vector<GoodsItem> GetBossRewardPreview(int monsterTemplateId) const;  // what he drops, beside scores
    std::vector<GoodsItem> GetRewardVecForCompleteTimes(int wins) const;
    int GetRewardMaxCountForCompleteTimes() const;
    int GetScoreRankMaxCount() const;
    const BossScoreRankRewardData* GetScoreRankDataByPos(int position) const;  // null behind the last
    int GetScoreRewardMaxCount() const;
    const BossScoreRewardData* GetScoreRewardDataByPos(int position) const;
    int GetTeamRankRewardMaxCount() const;
    const BossTeamRankRewardData* GetTeamRankRewardDataByPos(int position) const;
    struct BigReward {
        int m_nScore = -1;  // -1: there is none left
        GoodsItem m_Reward;
    };
    BigReward GetNextBigReward() const;
    static engine::Vec2 GetMonsterPositionByMapName(const std::string& map);
    static std::vector<engine::Vec2> GetHeroPositionVecByMapName(const std::string& map);

    // Agreed with callers elsewhere
    int64_t getCurrentSessionId() const { return m_llSectionId; }

private:
    TBF_BossActivityMatch m_match;
    bool m_bHasNewBoard = false;  // since the last heartbeat
    std::vector<TBF_BossActivityMonster> m_vecMonster;
    std::deque<ReachScoreReward> m_queReachScore;
    int64_t m_llSectionId = -1;
    bool m_bRewardRefresh = false;
    bool m_bSendBeatHeart = false;
    bool m_bShowAnimal = false;
    bool m_bUpdateMatchBoard = false;
};

inline TeamBossFightDataManager& teamBoss() {
    return *TeamBossFightDataManager::m_pMySelf;
}
