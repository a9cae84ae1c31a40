#pragma once

#include <cstdint>
#include <ctime>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "state/RoleInfo.h"
#include "systems/Countdown.h"
#include "systems/DailyCount.h"

class PB_ArmyGroupApplyRecord;
class PB_ArmyGroupBoard;
class PB_ArmyGroupConfig;
class PB_ArmyGroupListBoard;
class PB_ArmyGroupLog;
class PB_ArmyGroupMember;
class PB_ArmyGroupMineBoard;
class SC22816;
class SC22828;
class SC22836;

// A member of a corps, or somebody who wants to be one.
struct CorpsMemberData : RoleInfo {
    enum Post { Leader = 0, Officer = 1, Common = 2 };
    int m_nPost = Common;
    std::string m_strNameRankIndex;  // orders those who are alike
    int64_t m_llContribution = 0;    // of who wants to join: his VIP level
    int64_t m_llApplyTime = -1;      // milliseconds since the epoch
    std::string m_strLastOnline;     // "3 days ago"
};

// A corps, which is what the game calls its guilds. Numbers are -1 where the server hasn't said.
struct CorpsData {
    // The hall, the shop and the gold mine grow by donations. Shop and mine share their donations of a day.
    struct CorpsCanUpgradeBuilding {
        std::string m_strName;
        int m_nExp = 0;
        int m_nMaxExp = 0;
        int m_nPercent = 0;
        DailyCount m_nRemainDonateTimes;
        int m_nMaxDonateTimes = 0;
        int m_nLevel = 1;
    };
    enum RoleStatus { NoMember = 1, Applied = 2, Joined = 3 };

    int64_t m_llId = -1;
    int64_t m_llSequence = 0;  // the number by which players find it
    std::string m_strName;
    std::string m_strCreatorName = "testChiefName";
    int m_nHallLevel = -1;
    int m_nHallExp = -1;
    int m_nHallMaxExp = -1;
    int m_nMaxMembers = -1;
    int64_t m_llFighting = 0;
    int m_nMemberCount = 0;
    std::string m_strRank = "a";  // "a" to "c" are the first three; the others are numbers
    int m_nRoleStatus = NoMember;
    std::string m_strDeclaration;
    std::string m_strNotice;
    int m_nIconTemplateId = -1;
    int m_nApplyLevel = 1;
    int m_nApplyCheck = -1;
    std::vector<CorpsMemberData> m_vecMember;
    std::vector<CorpsMemberData> m_vecApplicant;
    CorpsCanUpgradeBuilding m_Hall;
    CorpsCanUpgradeBuilding m_Shop;
    CorpsCanUpgradeBuilding m_Goldmine;
};

struct CorpsListData {
    std::vector<CorpsData> m_vecCorps;
    int m_nPageIndex = 0;
    int m_nMaxPage = 0;
};

struct CorpsGoldmineBoardData {
    int m_nFreeTimes = 0;
    int m_nAdvancedTimes = 0;
    int64_t m_llPreviousAmount = 0;
    int64_t m_llTotalAmount = 0;
    bool m_bFinished = false;
    bool m_bLucky = false;  // the last dig
};

struct CorpsLogDataType {
    struct TimeData {
        std::tm m_Time = {};
        std::string m_strText;
    };
    struct DateData {
        std::tm m_Date = {};
        std::vector<TimeData> m_vecTime;
    };
    std::vector<DateData> m_vecDate;
};

// The player's corps, and the list of the others. Also keeps the red dots of functions that hang on the
// corps.
class CorpsDataManager : public PlayerState, public vestra_win::Singleton<CorpsDataManager> {
public:
    CorpsData& getCorpsBroad() { return m_corps; }               // his own
    const CorpsMemberData& getMySelf() const { return m_self; }  // in it
    const CorpsListData& getCorpsList() const { return m_list; }
    const std::vector<CorpsLogDataType::DateData>& getCorpsLog() const { return m_log.m_vecDate; }
    CorpsGoldmineBoardData& getCorpsGoldmineBoard() { return m_goldmine; }
    Countdown m_BattleOpen;
    Countdown m_BattleClose;
    Countdown m_Frozen;

    void UpdateCorpsBroadData(const PB_ArmyGroupBoard& board);
    void UpdateCorpsBroadData(const PB_ArmyGroupListBoard& board);
    void UpdateCorpsBroadData(int64_t appliedCorpsId);  // in the list
    // Changed rules count when the server has agreed. Its reply has the texts only; the rest is as it was
    // sent.
    void RememberSentConfig(const PB_ArmyGroupConfig& config);
    void TakeOverSentConfig();
    void UpdateCorpsMemberData(const PB_ArmyGroupMember& member);
    void UpdateMySelfData(const PB_ArmyGroupMember& member);
    void UpdateCorpsApplyRecordData(
        const google::protobuf::RepeatedPtrField<PB_ArmyGroupApplyRecord>& records);
    void UpdateCorpsBroadApplyData(const SC22816& reply);
    void UpdateCorpsLogData(const google::protobuf::RepeatedPtrField<PB_ArmyGroupLog>& logs);
    void DelCorpsMemberById(int64_t roleId);
    void DelCorpsApplyMemberById(int64_t roleId);
    int GetPostByRoleId(int64_t roleId) const;  // -1 for no member
    // Grows whenever somebody comes, goes or has another post: rows and buttons are out of date then.
    int getMemberChanges() const { return m_nMemberChanges; }

    void UpdateCorpsDonateData(const SC22828& reply);
    void UpdateCorpsResearchData(const SC22836& reply);
    void UpdateCorpsGoldmineData(const PB_ArmyGroupMineBoard& board);

    static std::string GetCorpsIconPathByTemplateId(int iconTemplateId);  // empty for an unknown one

    // Which window the boards belong to: 0 the list, 1 the corps' lobby, 2 its board.
    int getTheTypeForOpenWindow() const;
    bool m_bLobbyWindowOpen = false;
    bool m_bBoardWindowOpen = false;

    bool getRemindForFunctions(int id) const;
    void setRemindForFunctions(int id, bool value);
    bool getAllRemind() const;

    // Agreed with callers elsewhere
    bool getIsCorpsBroad() const { return m_bIsCorpsBoard; }  // the last reply was about his own
    void setIsCorpsBroad(bool value) { m_bIsCorpsBoard = value; }
    void UpdateCorpsConfigData(const PB_ArmyGroupConfig& config);

private:
    CorpsData m_corps;
    CorpsMemberData m_self;
    int m_nMemberChanges = 0;
    CorpsListData m_list;
    CorpsLogDataType m_log;
    struct SentConfig {
        int iconTemplateId;
        int applyLevel;
        int applyCheck;
    };
    std::optional<SentConfig> m_sentConfig;
    CorpsGoldmineBoardData m_goldmine;
    bool m_bIsCorpsBoard = false;
    std::map<int, bool> m_mapRemind;
};

inline CorpsDataManager& corps() {
    return *CorpsDataManager::m_pMySelf;
}
