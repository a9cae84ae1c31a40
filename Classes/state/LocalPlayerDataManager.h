#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/HeartUpdateTag.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "systems/NetSystem.h"

class PB_ActStrongView;
class PB_LogicParam;
class PB_Player;
class PB_RewardsResult;
class PB_RoleProperty;
class SC21004;
class SC21022;

// The player himself: who he is, what he has in coins and points, and the heartbeat that keeps all of the
// game's state fresh. Properties and rewards that the server sends go through here and nowhere else.
class LocalPlayerDataManager : public PlayerState,
                               public INetPlayer,
                               public vestra_win::Singleton<LocalPlayerDataManager> {
public:
    LocalPlayerDataManager();
    ~LocalPlayerDataManager() override;

    // A player enters the game: forgets the last one, everywhere, and hands the record to all managers. The
    // lobby comes next.
    void InitPlayerData(const PB_Player& player);
    // The player leaves. Also what the login has brought is gone.
    void Logout();

    // Each pushes the events of what it changes. A list that raises the player's level leaves a note for the
    // window that celebrates it, see needLevelUpShow.
    void UpdatePlayerProperty(const PB_RoleProperty& property);
    void UpdatePlayerProperty(const google::protobuf::RepeatedPtrField<PB_RoleProperty>& properties);
    // Coins, heroes, items, equipment and spars that a reward has brought.
    void LoadRewardsResultData(const PB_RewardsResult& result);

    // The login
    std::string GetPlayerSessionId() override { return m_login.sessionId; }
    void SetPlayerSessionId(const std::string& value) { m_login.sessionId = value; }
    long long GetPlayerAccountId() override { return m_login.accountId; }
    void SetPlayerAccountId(long long value) { m_login.accountId = value; }
    void SetPlatformAccountId(const std::string& value) { m_login.platformAccountId = value; }
    void setChannelId(const std::string& value) { m_login.channelId = value; }
    void SetPlayerUUID(const std::string& value) { m_login.uuid = value; }

    // Who he is
    long long GetPlayerRoleId() override { return m_player.roleId; }
    int64_t GetPlayerId() const { return m_player.playerId; }  // 0 before he has entered the game
    void SetPlayerId(int64_t value) { m_player.playerId = value; }
    // Also the section of his settings on this device.
    std::string GetPlayerId_String() const { return std::to_string(m_player.playerId); }
    int GetPlayerType() const { return m_player.type; }  // a PB_RoleTye: which lead he has chosen
    void SetPlayerType(int value) { m_player.type = value; }
    const std::string& GetPlayerName() const { return m_player.name; }
    void SetPlayerName(const std::string& value) { m_player.name = value; }
    int64_t GetMainHeroID() const { return m_player.mainHeroId; }  // -1 none
    void SetMainHeroID(int64_t value) { m_player.mainHeroId = value; }
    const std::string& getArmyName() const { return m_player.armyName; }  // his corps; empty without one
    void setArmyName(const std::string& value) { m_player.armyName = value; }
    std::string getRoleCreateTime() const;  // seconds since the epoch

    // How far he has come
    int GetPlayerLevel() const { return m_player.level; }
    void SetPlayerLevel(int value);  // tells the platform, but not of the first one
    int64_t GetPlayerExp() const { return m_player.exp; }
    int64_t GetPlayerMaxExp() const { return m_player.maxExp; }
    int GetPlayerVIP() const { return m_player.vipLevel; }
    void SetPlayerVIP(int value);
    int64_t GetPlayerVIPExp() const { return m_player.vipExp; }
    int64_t GetPlayerCombatPower() const { return m_player.combatPower; }

    // What he has
    int64_t GetPlayerGold() const { return m_player.gold; }
    void SetPlayerGold(int64_t value) { m_player.gold = value; }
    int64_t GetPlayerGoldIngot() const { return m_player.goldIngot; }  // diamonds
    void SetPlayerGoldIngot(int64_t value) { m_player.goldIngot = value; }
    int64_t GetPlayerHeroSpar() const { return m_player.sparEnergy; }
    void SetPlayerHeroSpar(int64_t value) { m_player.sparEnergy = value; }
    int64_t getMedalAmount() const { return m_player.courageMedals; }
    int64_t getArenaPointsAmount() const { return m_player.arenaPoints; }
    int64_t GetExpeditionCoin() const { return m_player.expeditionCoin; }
    int64_t GetHeroFragCoin() const { return m_player.heroCoin; }
    int64_t GetWangtedCoin() const { return m_player.wantedCoin; }
    int64_t GetCorpsCoin() const { return m_player.corpsCoin; }
    void SetCorpsCoin(int64_t value) { m_player.corpsCoin = value; }

    // Energy and battle points come back with time.
    int64_t GetPlayerEnergy() const { return m_player.energy; }
    void SetPlayerEnergy(int64_t value) { m_player.energy = value; }
    int64_t GetPlayerMaxEnergy() const { return m_player.maxEnergy; }
    void SetPlayerMaxEnergy(int64_t value) { m_player.maxEnergy = value; }
    int GetPlayerEnergyBuyTimes() const { return m_player.energyBuyTimes; }
    void SetPlayerEnergyBuyTimes(int value) { m_player.energyBuyTimes = value; }
    void SetPlayerEnergyRefreshTime(int64_t milliseconds);
    int64_t GetPlayerEnergyLeftRefreshTime() const;  // milliseconds until the next one, -1 when none comes
    int GetPlayerEnergyPerNeedTime() const { return m_player.energyInterval; }
    int64_t GetPlayerBP() const { return m_player.battlePoints; }
    void SetPlayerBP(int64_t value) { m_player.battlePoints = value; }
    double GetPlayerBPRefreshTime() const {
        return double(m_player.battlePointRefresh.milliseconds()) / 1000;
    }

    // Red dots
    HeartUpdateTag& getHeartUpdateTag() { return m_player.tag; }
    const HeartUpdateTag& getHeartUpdateTag() const { return m_player.tag; }
    bool getHasArenaHistoryChange() const { return m_player.hasArenaHistoryChange; }
    void clearHasArenaHistoryChange() { m_player.hasArenaHistoryChange = false; }
    // The app stores' review switches some functions off: what the server says of this one, 0 nothing.
    int GetFuncLimit(int functionId) const;

    // A level that was reached and is still to be celebrated.
    struct LevelUpInfo {
        bool m_bNeedShow = false;
        int m_nOldLevel = 0;
        int m_nNewLevel = 0;
        int64_t m_llOldMaxEnergy = 0;
        int64_t m_llNewMaxEnergy = 0;
    };
    bool needLevelUpShow() const { return m_player.levelUp.m_bNeedShow; }
    const LevelUpInfo& getPlayerLevelUpInfo() const { return m_player.levelUp; }
    void cleanPlayerLevelUpInfo() { m_player.levelUp = {}; }

    // While a show runs, amounts and power change behind it: the first holds back the notification until the
    // second is called; the third shows the power gained meanwhile, see SettingKey::kHoldBackPower.
    void delayNotifyPlayerChangeProperty() { m_player.isNotifyDelayed = true; }
    void notifyPlayerChangeProperty();
    void showPowerDiffDelayShow();

    // Handed from the leaderboard to the pop-up that shows a player.
    struct PlayerSimpleInfo {
        int64_t m_llId = 0;
        int m_nValue1 = 0;
        int m_nValue2 = 0;
        int m_nValue3 = 0;
        std::string m_strName;
    };
    const PlayerSimpleInfo& getPlayerSimpleInfo() const { return m_player.simpleInfo; }
    void setPlayerSimpleInfo(int64_t id, int value1, int value2, int value3, const std::string& name) {
        m_player.simpleInfo = {id, value1, value2, value3, name};
    }

    // Records kept as they came.
    const PB_LogicParam& getPbLogicParam() const { return *m_logicParam; }
    const PB_ActStrongView& getPbActStrongView() const { return *m_actStrongView; }
    const SC21022& getPbBuyGold() const { return *m_buyGold; }  // the last purchase of gold
    void setPbBuyGold(const SC21022& reply);

    std::deque<std::string>& getAdvertPics() { return m_player.advertPics; }  // shown one after the other
    int64_t getWorldBossSceneEntryTime() const { return m_player.worldBossEntryTime; }  // milliseconds
    int64_t getWorldBossSceneExitTime() const { return m_player.worldBossExitTime; }

    // For the makers of the game: battles show the areas in which fighters hit each other.
    int getCollisionAreaViable() const { return m_collisionAreaVisible; }

    void LoadPlayer(const PB_Player& player) override;
    void LoadHeartbeat(const SC21004& reply) override;
    // Sends the heartbeat every minute, and at once when energy has come back.
    void Tick() override;
    void UpdateBeatHeartPacket();

    // Agreed with callers elsewhere
    const std::string& GetPlatformAccountId() const { return m_login.platformAccountId; }
    const std::string& GetChannelId() const { return m_login.channelId; }
    const std::string& GetPlayerUUID() const { return m_login.uuid; }
    void SetPlayerRoleId(int64_t value) { m_player.roleId = value; }
    void setRoleCreateTime(int64_t milliseconds) { m_player.roleCreateTime = milliseconds; }
    void SetPlayerExp(int64_t value) { m_player.exp = value; }
    void SetPlayerMaxExp(int64_t value) { m_player.maxExp = value; }
    void SetPlayerVIPExp(int64_t value) { m_player.vipExp = value; }
    void SetPlayerCombatPower(int64_t value) { m_player.combatPower = value; }
    void setMedalAmount(int64_t value) { m_player.courageMedals = value; }
    void setArenaPointsAmount(int64_t value) { m_player.arenaPoints = value; }
    void SetExpeditionCoin(int64_t value) { m_player.expeditionCoin = value; }
    void SetHeroFragCoin(int64_t value) { m_player.heroCoin = value; }
    void SetWangtedCoin(int64_t value) { m_player.wantedCoin = value; }
    void SetPlayerEnergyPerNeedTime(int value) { m_player.energyInterval = value; }
    void SetPlayerBPRefreshTime(double seconds) {
        m_player.battlePointRefresh = Countdown(int64_t(seconds * 1000));
    }
    void setHasArenaHistoryChange(bool value) { m_player.hasArenaHistoryChange = value; }
    void setCollisionAreaViable(int value) { m_collisionAreaVisible = value; }

private:
    struct Login {
        std::string sessionId;
        int64_t accountId = 0;
        std::string platformAccountId;
        std::string channelId;
        std::string uuid;
    };
    struct Player {
        int64_t roleId = 0;
        int64_t playerId = 0;
        int type = 0;
        std::string name;
        int64_t mainHeroId = -1;
        std::string armyName;
        int64_t roleCreateTime = 0;

        int level = 0;
        int64_t exp = 0;
        int64_t maxExp = 0;
        int vipLevel = 0;
        int64_t vipExp = 0;
        int64_t combatPower = 0;
        int64_t heldBackPower = 0;

        int64_t gold = 0;
        int64_t goldIngot = 0;
        int64_t sparEnergy = 0;
        int64_t courageMedals = 0;
        int64_t arenaPoints = 0;
        int64_t expeditionCoin = 0;
        int64_t heroCoin = 0;
        int64_t wantedCoin = 0;
        int64_t corpsCoin = 0;

        int64_t energy = 0;
        int64_t maxEnergy = 0;
        int energyBuyTimes = 0;
        int energyInterval = 0;
        Countdown energyRefresh;
        int64_t battlePoints = 0;
        Countdown battlePointRefresh;

        std::map<int, long long> namedBy;  // the latest request whose reply has named it, by PB_RoleProperty

        HeartUpdateTag tag;
        bool hasArenaHistoryChange = false;
        std::map<int, int> functionLimits;
        LevelUpInfo levelUp;
        bool isNotifyDelayed = false;
        PlayerSimpleInfo simpleInfo;
        std::deque<std::string> advertPics;
        int64_t worldBossEntryTime = 0;
        int64_t worldBossExitTime = 0;

        bool hasHeartbeat = false;  // from entering the game until leaving it
        int heartbeatFrames = 0;
    };

    void Forget();
    void ApplyProperty(const PB_RoleProperty& property);
    void ChangeCombatPower(int64_t power);

    Login m_login;
    Player m_player;
    std::unique_ptr<PB_LogicParam> m_logicParam;
    std::unique_ptr<PB_ActStrongView> m_actStrongView;
    std::unique_ptr<SC21022> m_buyGold;
    int m_collisionAreaVisible = 0;
};

inline LocalPlayerDataManager& localPlayer() {
    return *LocalPlayerDataManager::m_pMySelf;
}
