#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "state/RivalHeroes.h"
#include "tables/GoodsItem.h"

// What the hero league's tables and pages show.

struct FormationData {
    int m_nFormationType = 0;
    std::vector<HeroView> m_vecHero;  // the lead first
    int64_t m_llFighting = 0;
};

// A player in one of its tables.
struct H_PlayerData {
    int64_t m_llRoleId = 0;
    int m_nEntryNumber = 0;
    std::string m_strRoleName;
    int64_t m_llArmyGroupId = -1;
    std::string m_strArmyGroupName;
    int64_t m_llDamage = 0;
    int m_nScore = 0;
    int m_nMainHeroId = -1;  // the template that stands for him
    int m_nRoleType = -1;
    int m_nAwakeLevel = -1;
    int64_t m_llFighting = 0;
    int m_nMatchTimes = 0;
};

// A group of the top 16, or the finals.
struct StruHeroLeagueLittleTeam {
    std::vector<H_PlayerData> m_vecPlayer;
    int64_t m_llWinnerId = -1;  // as long as nobody is known to have won it
};

struct StruPlayerIconData {
    int64_t m_llRoleId = 0;
    std::string m_strRoleName;
    int m_nRoleType = 0;
    int m_nAwakeLevel = 0;
};

// A match of the preliminaries.
struct StruHaiXuanItemData {
    std::string m_strAttacker;
    std::string m_strDefender;
    int m_nVictories = 0;
    int m_nLosses = 0;
    int m_nScore = 0;
    int64_t m_llLogTime = 0;
    std::string m_strDescription;
};

// The player's own group.
struct GroupData {
    enum Result { None = 0, Won = 3, Lost = 4, Draw = 5 };
    struct PlayerData {
        int64_t m_llRoleId = 0;
        std::string m_strRoleName;
        int m_nRoleType = 0;
        int m_nAwakeLevel = 0;
        int m_nEntryNumber = 0;
        int64_t m_llDamage = 0;
        int m_nScore = 0;
        int m_nLeagueRank = 0;  // the player's own
        int64_t m_llFighting = 0;
        Result m_eResult = None;  // of the player against him
        int m_nVictories = 0;
        int m_nLosses = 0;
        std::map<int, FormationData> m_mapFormation;  // of the current opponent, by type
        std::vector<bool> m_vecBattleRecord;          // likewise
    };
    std::vector<PlayerData> m_vecPlayer;
    PlayerData* GetDataById(int64_t roleId);  // null when he isn't in it
    void LeagueSort();                        // the best first
};
bool HeroSortCompare(const GroupData::PlayerData& left, const GroupData::PlayerData& right);

struct StruGuessLayoutData {
    struct StruGuessItemData {
        std::string m_strLabel;
        int64_t m_llRoleId = 0;
        std::string m_strRoleName;
        float m_fOdds = 0;
    };
    bool m_bGuessable = false;
    int64_t m_llGuessedRoleId = -1;
    int m_nGuessingModel = -1;  // a PB_LeagueGuessingModel
    int m_nCommonGold = 0;
    int m_nAdvancedGold = 0;
    std::vector<StruGuessItemData> m_vecItem;
};

// Items for rewards.
struct LeagueExchange {
    int m_nId = 0;
    GoodsItem m_Consumed;
    GoodsItem m_Reward;
};
