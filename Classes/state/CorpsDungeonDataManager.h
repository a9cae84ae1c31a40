#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class SC22838;
class SC22840;
class SC22842;
class SC22844;
class SC22848;
class SC22850;
class SC22852;

struct CorpsDungeonChapterDetailNode {
    int m_nBossId = 0;  // a monster
    std::string m_strBossName;
    std::string m_strBossPicture;
    std::string m_strText;
    std::vector<int> m_vecBossSkill;
    int64_t m_llHp = 0;
    int64_t m_llMaxHp = 0;
    float m_fHpPercent = 0;

    std::string m_strBestRoleName;  // who has done most at once
    std::string m_strBestCorpsName;
    int64_t m_llBestDamage = 0;
    struct Hero {
        int m_nTemplateId = 0;
        int m_nLevel = 0;
        int m_nStarLevel = 0;
    };
    std::vector<Hero> m_vecBestHero;

    struct StepReward {
        int m_nPercent = 0;  // of the boss's life
        GoodsItem m_Reward;
    };
    std::vector<StepReward> m_vecStepReward;
    std::vector<GoodsItem> m_vecKillReward;
    std::vector<GoodsItem> m_vecFirstReward;
    bool m_bFirstClear = false;
    int m_nBattleTimes = 0;
    int m_nMaxBattleTimes = 0;
    bool m_bRewardReady = false;
    bool m_bCanFight = false;
};

// A stage of the corps dungeon.
struct CorpsDungeonChapterNode {
    int m_nStage = 0;  // its number, from 1
    std::string m_strPicture;
    std::string m_strFirstClearName;
    CorpsDungeonChapterDetailNode m_Detail;

    struct ClearData {
        int64_t m_llClearTime = 0;
        std::string m_strClearTime;
        std::string m_strCorpsName;
        int m_nIconTemplateId = 0;
    };
    std::vector<ClearData> m_vecClear;
    struct DamageData {
        std::string m_strRoleName;
        int64_t m_llDamage = 0;
        int m_nRoleType = 0;
        int m_nRoleLevel = 0;
    };
    std::vector<DamageData> m_vecDamage;  // the most first
};

// The corps dungeon: a chain of bosses whose wounds all members share. The corps fights the one of its
// progress; those before are beaten, those behind untouched.
class CorpsDungeonDataManager : public PlayerState, public vestra_win::Singleton<CorpsDungeonDataManager> {
public:
    struct RecordData {
        GoodsItem m_Reward;
        std::string m_strRoleName;
        std::string m_strText;
    };

    std::vector<CorpsDungeonChapterNode>& getStages() { return m_vecStage; }
    CorpsDungeonChapterNode* GetStage(int stage);  // null for an unknown number
    std::vector<RecordData> m_vecRecord;
    int m_nSelectedStage = -1;  // the windows set it before they ask for its lists or its boss
    int m_nCorpsProgress = 0;
    int m_nRoleProgress = 0;
    Countdown m_StageReset;
    Countdown m_BattleReset;
    Countdown m_Frozen;
    bool m_bFrozen = false;      // the board is to be asked for again when m_Frozen has run out
    int64_t m_llLastDamage = 0;  // of the last battle
    std::vector<GoodsItem> m_vecLastReward;

    void InitData();  // all stages as the tables have them
    void updateCorpsGungeonBoard(const SC22838& board);
    void updateCorpsGungeonChapterData(const SC22844& reply);
    void updateCorpsGungeonChapterData(const SC22848& reply);
    void updateCorpsGungeonCleardData(const SC22842& reply);
    void updateCorpsGungeonRecordData(const SC22840& reply);
    void updateCorpsGungeonData(const SC22850& reply);
    void updateCorpsGungeonData(const SC22852& reply);

private:
    std::vector<CorpsDungeonChapterNode> m_vecStage;
};

inline CorpsDungeonDataManager& corpsDungeon() {
    return *CorpsDungeonDataManager::m_pMySelf;
}
