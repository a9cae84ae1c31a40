#pragma once

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/EquipItemManager.h"
#include "state/HeroData.h"
#include "state/HeroLeagueRecords.h"
#include "state/LineUp.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "systems/Remembered.h"

class PB_HeroProperty;
class PB_HeroPropertyNotify;
class PB_LeagueExchange;
class PB_LeagueFinalsMatchPanel;
class PB_LeagueGuessingPanel;
class PB_LeagueHero;
class PB_LeagueMatchDetail;
class PB_LeagueParticipatorInfo;
class PB_LeagueParticipatorPanel;
class PB_LeaguePlayer;
class PB_LeagueTop16MatchPanel;
class SC24402;
class SC24412;

// The hero league, a tournament that comes again and again. One side of this is its schedule: sign-up,
// preliminaries, top 16, finals, with guesses and an exchange beside them. The other is the player's heroes
// in it: copies that stand in three line-ups of their own (FormationType::League1 to 3), or in none (-1), and
// share his equipment and spars: each piece can be worn once in every line-up.
class HeroLeagueDataManager : public PlayerState, public vestra_win::Singleton<HeroLeagueDataManager> {
public:
    // The schedule
    enum Stage { NoStage = -1, SignUp = 0, Suspended = 1, Preliminaries = 2, Top16 = 4, Finals = 5 };
    Stage m_eStage = NoStage;
    int m_nLeagueCircle = 0;
    int getCurrentLeagueCircle() const { return m_nLeagueCircle; }
    bool m_bAcceptable = false;  // he can sign up
    std::string m_strSignUpTime;
    std::vector<H_PlayerData> m_vecLastTop3;
    std::vector<StruHaiXuanItemData> m_vecPreliminaries;
    const std::vector<StruHeroLeagueLittleTeam>& get16To4GroupData() const { return m_vecTop16; }
    const StruHeroLeagueLittleTeam& get4To1GroupData() const { return m_finals; }
    const std::vector<StruPlayerIconData>& getLast4To1GroupData() const { return m_vecLastTop4; }
    int64_t m_llLastChampionId = -1;
    int m_nLastLeagueCircle = -1;

    // The player's matches
    int64_t m_llStartMatchTime = 0;
    Countdown m_StartMatchCountdown;
    bool m_bEmbattleable = false;  // line-ups can still be changed
    GroupData m_group;
    int64_t m_llOpponentId = 0;
    std::vector<int64_t> m_vecOpponentMet;
    bool m_bLastBattleWon = false;
    std::vector<GoodsItem> m_vecBattleReward;

    // Pages about others
    int m_nSelectedFinalist = -1;  // his place in the finals' group; the window sets it before it asks
    H_PlayerData m_finalist;
    struct Rival : H_PlayerData {
        int m_nVictories = 0;
        int m_nLosses = 0;
        GroupData::Result m_eResult = GroupData::Draw;
    };
    std::vector<Rival> m_vecFinalistRival;
    struct Participator {
        int m_nEntryNumber = 0;
        int64_t m_llRoleId = 0;
        std::string m_strRoleName;
        std::vector<FormationData> m_vecFormation;
    } m_participator;

    StruGuessLayoutData m_guess;
    std::vector<LeagueExchange> m_vecExchange;
    const std::vector<int>& GetExchangeItems() const { return m_vecExchangeItem; }  // that he can pay with
    int64_t GetExchangeItemAmount(int itemId) const;                                // the player has
    void addExchangeItem(int itemId);

    void updateLobbyData(const SC24402& reply);
    void set16To4GroupData(const PB_LeagueTop16MatchPanel& panel);
    void set4To1GroupData(const PB_LeagueFinalsMatchPanel& panel);
    void setLast4To1GroupData(const SC24412& reply);
    void updaetParticipatorData(const PB_LeagueParticipatorPanel& panel);
    void updateFinalDetail(const PB_LeagueMatchDetail& detail);
    void updateFormationInfo(const PB_LeagueParticipatorInfo& info);
    void updateLeagueGuessData(const PB_LeagueGuessingPanel& panel);
    void updateLeagueExchangeData(const google::protobuf::RepeatedPtrField<PB_LeagueExchange>& exchanges);

    // Heroes
    struct LeagueHerodata {
        HeroData m_Hero;
        int m_nNakedFighting = 0;  // without anything he wears
    };
    bool m_bHasLeaguePlayer = false;
    void updateLeaguePlayer(const PB_LeaguePlayer& player);
    HeroData* GetLeagueHeroData(int64_t heroId, int formationType);  // there, else anywhere; null nowhere
    const HeroData* GetLeagueHeroData(int64_t heroId, int formationType) const;
    std::vector<int64_t> GetFormationHero(int formationType) const;
    void moveHeroFormation(int64_t heroId, int toType, int fromType);  // from -2: wherever he is
    void UpdateHeroProp(int64_t heroId, const PB_HeroProperty& property, int formationType);
    void UpdateHeroProps(const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes,
                         int formationType);
    std::vector<int64_t> GetHerobagDefaultList_League(int formationType) const;
    std::vector<int> getPlayerSkillListOrder(int formationType) const;

    // Equipment
    struct LeagueEquipData {
        int64_t m_llEquipId = 0;
        std::map<int, int64_t> m_mapHero;  // who wears it, by formation type
        bool IsFree(int formationType) const;
    };
    const LeagueEquipData* getLeagueEquipById(int64_t equipId) const;  // null when he doesn't have it
    std::vector<int64_t> getEquipVecByType(int slotType, int formationType) const;  // free ones; 0 all slots
    void bindEquipId_HeroLeague(int64_t heroId, int64_t equipId, int formationType);
    void releaseEquipId_HeroLeague(int64_t equipId, int formationType);
    void setShowData_HeroLeague(int slotType, int formationType);  // the same, best first
    const std::vector<int64_t>& getShowData_HeroLeague() const { return m_vecShow; }
    bool isHeroEquipNeedDoSomeThing_HeroLeague(int64_t heroId, int slotType, int formationType) const;
    bool isHeroEquipNeedDoSomeThing_HeroLeague(int64_t heroId, int formationType) const;
    bool isHeroEquipNeedDoSomeThing_HeroLeague(int formationType) const;
    bool isHeroEquipNeedDoSomeThing_HeroLeague() const;
    bool isHightAptitude_HeroLeague(int64_t heroId, int64_t equipId, int formationType) const;
    bool isHightFighting_HeroLeague(int64_t heroId, int64_t equipId, int formationType) const;
    const std::vector<int64_t>& getDressEquips_HeroLeague() const { return m_vecDressEquips; }
    void setDressEquips_HeroLeague(std::vector<int64_t> ids) { m_vecDressEquips = std::move(ids); }
    void cleanDressEquips_HeroLeague() { m_vecDressEquips.clear(); }

    // The battle
    int m_nCurrentFormation = 101;  // fights next
    const std::vector<ArenaHero>& getEnemyHeroData() const { return m_vecEnemyHero; }
    void setEnemyHeroData(std::vector<ArenaHero> heroes) { m_vecEnemyHero = std::move(heroes); }
    std::map<int64_t, engine::Vec2> getMineStandPos() const;   // by hero id
    std::map<int64_t, engine::Vec2> getEnemyStandPos() const;  // by place in getEnemyHeroData

private:
    void findGroupWinners();
    void InsertHero(const PB_LeagueHero& hero);
    void initLeagueEquipData();

    std::vector<StruHeroLeagueLittleTeam> m_vecTop16;
    StruHeroLeagueLittleTeam m_finals;
    std::vector<StruPlayerIconData> m_vecLastTop4;
    std::vector<int> m_vecExchangeItem;
    std::map<int, std::map<int64_t, LeagueHerodata>> m_mapHero;  // by formation type and id
    std::map<int64_t, LeagueEquipData> m_mapEquip;
    std::vector<int64_t> m_vecShow;
    std::vector<int64_t> m_vecDressEquips;
    std::vector<ArenaHero> m_vecEnemyHero;
    // Red dots are asked for in every frame: see systems/Remembered.h.
    Remembered<bool, int64_t, int, int> m_answers;
};

inline HeroLeagueDataManager& league() {
    return *HeroLeagueDataManager::m_pMySelf;
}
