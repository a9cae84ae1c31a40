#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"

class PB_Map_DataPacket;
class PB_RankView;
class SC23602;
class SC23612;

// The world boss, whom all players fight together.
class WorldBossSceneDataManager : public PlayerState,
                                  public vestra_win::Singleton<WorldBossSceneDataManager> {
public:
    WorldBossSceneDataManager();
    ~WorldBossSceneDataManager() override;

    int m_nBossId = -1;
    int64_t m_llBossTotalHp = -1;
    int64_t m_llBossHp = -1;
    int64_t m_llBossDamage = -1;
    bool m_bCanEntryScene = false;
    Countdown m_ActivityStart;
    static constexpr int64_t kEnded = -1;
    static constexpr int64_t kBegun = -2;     // the windows' own
    static constexpr int64_t kEndShown = -3;  // this one, too
    int64_t m_llActivityStartMark = kEnded;   // one of these, or the time as the server sent it
    // Whether he can be fought. The time runs on whether or not somebody looks.
    bool isFightOpen() const;

    // Against him: reviving, and inspiring for more damage
    Countdown m_HeroRevive;
    int m_nHeroReviveCost = -1;
    int m_nHeroFreeReviveCount = 0;
    float m_fInspireAddition = 0;
    int m_nInspireCost = -1;
    int m_nInspireItemId = -1;
    int m_nRemainInspireTimes = -1;

    // Who has done how much
    int m_nMyDamageRank = -1;
    int64_t m_llMyDamageValue = -1;
    struct RankEntry {
        int64_t m_llId = -1;
        std::string m_strName;
        int64_t m_llValue = -1;
        int m_nRoleType = 1;
        int m_nAwakeLevel = -1;
        int m_nRoleLevel = -1;
    };
    std::vector<RankEntry> m_vecRank;
    bool m_bRankBoardOpen = false;  // the window's

    // Stand-ins that fill the battlefield
    struct Robot {
        std::string m_strName;
        int m_nRoleType = 1;
        int m_nAwakeLevel = -1;
    };
    std::vector<Robot> m_vecRobot;

    // The battle
    enum Result { None = -1, Lost = 0, Won = 1 };
    Result m_eResult = None;  // it has decided; the reply to its last report shows the page
    int64_t m_llSentDamage = 0;
    bool m_bEnteringBattle = false;  // the scene has asked for one
    const PB_Map_DataPacket& getMapData() const;

    void updateBroad(const SC23602& board);
    // Answers whether the player is on his way into the scene, which happens once for every board.
    bool updateSycBloodAndMyRank(const SC23612& sync);
    void updateRankView(const google::protobuf::RepeatedPtrField<PB_RankView>& views);

private:
    bool m_bBoardPending = false;
    mutable std::unique_ptr<PB_Map_DataPacket> m_map;  // read when it is asked for
};

inline WorldBossSceneDataManager& worldBoss() {
    return *WorldBossSceneDataManager::m_pMySelf;
}
