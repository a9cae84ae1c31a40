#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/LineUp.h"
#include "state/PlayerState.h"
#include "state/RivalHeroes.h"
#include "state/RoleInfo.h"
#include "tables/GoodsItem.h"

class PB_AssistHistoryRecord;
class PB_ImageSpaceProgress;
class PB_InvitationRecord;
class SC21004;
class SC23502;

// How far somebody is in the mirror space.
struct MSProgress {
    MSProgress() = default;
    explicit MSProgress(const PB_ImageSpaceProgress& message);

    int64_t m_llRoleId = -1;
    int64_t m_llFinishNum = -1;              // positions he has won
    std::vector<int> m_vecReceivedPosition;  // whose boxes he has opened
    int m_nRemainAssistTimes = -1;
    int m_nInvitationSize = -1;
};

struct MirrorSpaceInvitationRecord : RoleInfo {
    int64_t m_llInviteTime = -1;
    MSProgress m_Progress;
};

struct MirrorSpaceHelpRecord : RoleInfo {
    int64_t m_llAssistTime = -1;
    int m_nAssistTotalTimes = -1;
};

// The mirror space: the player fights mirror images, asks others for help and helps them.
class MirrorSpaceDataManager : public PlayerState, public vestra_win::Singleton<MirrorSpaceDataManager> {
public:
    // The red dots, as CorpsDataManager::getRemindForFunctions numbers them.
    static constexpr int kReminder = 1;
    static constexpr int kHelpReminder = 2;  // somebody has asked him for help

    bool m_bInvited = false;  // he has asked for help
    const MSProgress& getProgress() const { return m_progress; }
    void setReceivedPositions(std::vector<int> positions);
    int m_nRemainAssistTimes = 0;
    std::vector<GoodsItem> m_vecAssistReward;  // of the last battle for somebody else

    void updateMirrorSpaceBroadData(const SC23502& reply);
    void updateTip(const PB_ImageSpaceProgress& progress);
    void updateTip() const;  // works out the red dots anew, see CorpsDataManager

    const std::vector<MirrorSpaceInvitationRecord>& getInviteRecords() const { return m_vecInvitation; }
    void updateInviteRecords(const google::protobuf::RepeatedPtrField<PB_InvitationRecord>& records);
    const std::vector<MirrorSpaceHelpRecord>& getHelpRecords() const { return m_vecHelp; }
    void updateHelpRecords(const google::protobuf::RepeatedPtrField<PB_AssistHistoryRecord>& records);

    // The battle
    const std::vector<ArenaHero>& getBattleHeroData() const { return m_vecBattleHero; }
    void setBattleHeroData(std::vector<ArenaHero> heroes) { m_vecBattleHero = std::move(heroes); }
    std::map<int64_t, engine::Vec2> getEnemyStandPos() const;  // by place in getBattleHeroData

    void LoadHeartbeat(const SC21004& reply) override;

private:
    MSProgress m_progress;
    std::vector<MirrorSpaceInvitationRecord> m_vecInvitation;
    std::vector<MirrorSpaceHelpRecord> m_vecHelp;
    std::vector<ArenaHero> m_vecBattleHero;
};

inline MirrorSpaceDataManager& mirrors() {
    return *MirrorSpaceDataManager::m_pMySelf;
}
