#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/DailyCount.h"
#include "systems/Remembered.h"
#include "tables/GoodsItem.h"

class PB_CumulativeRewardProgress;
class PB_JourneyEndResult;
class PB_JourneyGroupStatusData;
class PB_JourneyGroupStatusHistory;
class PB_JourneyInfo;
class PB_JourneyProgressData;
class PB_JourneyProgressReward;
class PB_JourneyStatusData;
class PB_Map_DataPacket;
class PB_MonsterInfo;
class PB_Player;
class PB_SingleRewardProgress;
struct JourneyGroupData;
struct JourneySingleData;

namespace JourneyType {
constexpr int Current = -1;  // in questions
constexpr int Normal = 1;
constexpr int Elite = 2;
constexpr int Trial = 3;
constexpr int Awakening = 4;
constexpr int Wanted = 5;
}  // namespace JourneyType

// The journey: chapters of stages, in normal and elite mode, and the trials. Keeps how far the player is, the
// stage that is selected with its map, and what the last battle has brought. Tables call a chapter a group
// and a stage a single journey.
class JourneySceneDataManager : public PlayerState, public vestra_win::Singleton<JourneySceneDataManager> {
public:
    JourneySceneDataManager();
    ~JourneySceneDataManager() override;

    struct StageState {
        int m_nStarLevel = 0;
        DailyCount m_nRemainChallengeTimes;
        DailyCount m_nRemainBuyTimes;
        std::vector<int> m_vecCondition;  // PB_StarConditionType: the stars he has
    };
    struct ChapterState {
        std::vector<int> m_vecReceivedChest;  // 1 to 3
        DailyCount m_nRemainChallengeTimes;   // trials
    };

    // Progress. Types are JourneyType; the next stages and chapters are those of normal and elite mode.
    int getCurrentJourneyType() const { return m_nCurrentType; }
    void setCurrentJourneyType(int type);  // of normal and elite: selects the next stage
    int getMaxJourneyId(int type) const;   // the next stage to fight; -1 when all are passed
    void setMaxJourneyId(int id, int type);
    bool isAllPass(int type) const;
    bool isJourneyHasPass(int id) const;
    bool isNextJourneyIdAndJourneyType(int id, int type) const;
    bool isJourneyCanChallenge(int id) const;  // passed or next, and the player's level is high enough
    const StageState* getJourneySingState(int id) const;  // null before he has fought there
    int64_t getRemainRefreshTime(int type) const;

    // Chapters
    int getMaxChapter() const;
    int getAvailableMaxChapter(int type) const;        // the last one that he can play
    int getChapterLimit(int chapter, int type) const;  // the level it takes
    int getGroupStarNum(int groupId, int type) const;
    const ChapterState* getJourneyGroupState(int groupId,
                                             int type) const;  // -1: the selected stage's chapter
    // Whether a chest can be opened; which 1 to 3, -1 any. The others ask all chapters before or behind.
    bool isChapterHasReward(int chapter, int type, int which) const;
    bool isPreChapterHasReward(int chapter, int type, int which) const;
    bool isNextChapterHasReward(int chapter, int type, int which) const;
    int getJourneyGroupDiamond(int groupId) const;  // 0 not reached, 1 can be taken, 2 taken
    void setJourneyGroupDiamond(int groupId);
    const JourneyGroupData* getGroupDataById(int id, int type) const;
    const JourneyGroupData* getGroupDataByChapter(int chapter, int type) const;
    const JourneyGroupData* getGroupDataByJourneySingleId(int id) const;  // -1: of the selected stage
    std::vector<const JourneySingleData*> getJourneyGroupSingleDataVec(int groupId, int type) const;
    // The stage before; -1 for the first. For -1: the last one that is passed in that mode.
    int getPreSingleIdInMap(int id, int type) const;
    int getPreSingeleId(int id) const;  // the same, but -1 for -1
    int getSweedNeedVipLv() const;      // from which VIP level on stages can be swept

    // The selected stage. An id without a stage selects none.
    void setJourneySingleId(int id);
    int getJourneySingleId() const;                         // -1 none
    const JourneySingleData* getJourneySingleData() const;  // null none
    const PB_Map_DataPacket& getMapDataPacket() const;      // read when it is asked for

    // The battle
    void setBattleInfo(const PB_JourneyInfo& info);
    const PB_MonsterInfo* getMonsetReward(int64_t objectId) const;  // null for a monster that drops nothing

    struct BattleRewards {
        std::vector<GoodsItem> m_vecJourney;
        std::vector<GoodsItem> m_vecRandom;
        std::vector<GoodsItem> m_vecDrop;
    };
    const BattleRewards& getBattleRewards() const { return m_battleRewards; }  // of the last battle
    void setBattleRewards(BattleRewards rewards) { m_battleRewards = std::move(rewards); }
    // The battles of the last sweep, as the server has settled them.
    const google::protobuf::RepeatedPtrField<PB_JourneyEndResult>& getFastResult() const;

    // What the player has picked up in the running battle. It begins anew with each battle.
    struct PickedUp {
        int64_t m_llGold = 0;
        int64_t m_llOther = 0;  // how many things, whatever they are
    };
    PickedUp& getPickedUp() { return m_pickedUp; }

    // For passing stages, one by one and together.
    const PB_SingleRewardProgress& getJourneyPassReward() const;
    const PB_CumulativeRewardProgress& getJourneyPassRewardCumulative() const;
    void resetJourneyData();  // both are shown, the battle is over

    // Red dots and reminders
    bool getJourneyTip(int type) const;  // a stage that he has not seen yet
    bool getJourneyTip() const;
    bool needShowEquipTips(int id);  // once for each stage: better equipment would help
    bool getNormalNeedUnlockAction() const { return m_bNormalUnlock; }  // a new stage is to be unveiled
    bool getEliteNeedUnlockAction() const { return m_bEliteUnlock; }
    void setNormalNeedUnlockAction(bool value) { m_bNormalUnlock = value; }
    void setEliteNeedUnlockAction(bool value) { m_bEliteUnlock = value; }

    // What replies bring
    void setJourneySingleProgress(const PB_JourneyProgressData& progress);  // never leads back
    void setJourneySingState(const PB_JourneyStatusData& state);
    void addStageResets(int number);  // to what is left of them at every stage, with a better VIP level
    void setJourneyGroupState(const PB_JourneyGroupStatusData& state);
    void setHistoryJourneyGroupState(const PB_JourneyGroupStatusHistory& history);
    void setJourneyEndResult(const PB_JourneyEndResult& result);
    void setFastResult(const google::protobuf::RepeatedPtrField<PB_JourneyEndResult>& results);
    void setJourneyPassReward(const PB_JourneyProgressReward& reward);
    void setJourneyPassReward(const PB_CumulativeRewardProgress& progress);

    void LoadPlayer(const PB_Player& player) override;

private:
    struct Messages;

    int typeOf(int type) const { return type == JourneyType::Current ? m_nCurrentType : type; }
    int* nextIdOf(int type);  // null for other types than normal and elite

    Remembered<bool, int, int, int> m_rewardsBefore;  // by chapter, type and chest
    Remembered<bool, int, int, int> m_rewardsBehind;

    int m_nNextNormalId = -1;
    int m_nNextEliteId = -1;
    int m_nCurrentType = -1;
    int m_nStageId = -1;
    std::map<int, int64_t> m_mapRefreshTime;  // by type
    std::unordered_map<int, StageState> m_mapStage;
    std::map<std::pair<int, int>, ChapterState> m_mapChapter;  // by type and group id
    std::vector<int> m_vecDiamondTaken;
    BattleRewards m_battleRewards;
    PickedUp m_pickedUp;
    bool m_bNormalUnlock = false;
    bool m_bEliteUnlock = false;
    std::unique_ptr<Messages> m_messages;
};

inline JourneySceneDataManager& journey() {
    return *JourneySceneDataManager::m_pMySelf;
}
