#pragma once

#include "tables/TDataManager.h"

// What a hero is before a player has him: his template.
struct HeroItemData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    int m_nQuality = 0;
    int m_nAptitude = 0;    // lists begin with the greatest
    int m_nProfession = 0;  // 1 to 5
    int m_nAvatarId = -1;
    float m_fScale = 0;
    int m_nDiscoverRange = 0;
    int m_nSoulId = -1;    // the item that is his fragment
    int m_nSoulCount = 0;  // needed to call him, and what a second one turns into
    int m_nMaxHp = 0;
    int m_nAttack = 0;
    int m_nDefend = 0;
    int m_nMagicAttack = 0;
    int m_nMagicDefend = 0;
    int m_nHit = 0;
    int m_nDodge = 0;
    int m_nCrit = 0;
    int m_nTenacity = 0;
    int m_nSunder = 0;
    int m_nParry = 0;
    float m_fAttackSpeed = 0;
    int m_nMoveSpeed = 0;
    int m_nRoleSkillId = -1;                             // the skill that costs energy
    std::array<int, 4> m_arrSkillId = {-1, -1, -1, -1};  // the first is the normal attack; -1 none
    // Which of the four he uses: first once in this order, then this one again and again. -1 does nothing.
    std::vector<int> m_vecOpeningOrder;
    std::vector<int> m_vecLoopOrder;
    std::string m_strSort;
    std::string m_strDescription;
    std::vector<std::string> m_vecFeature;  // two pictures of what he is good at
    int m_nFormationRow = 0;                // 1 to 3
    std::string m_strText;
    int m_nFightField = 0;     // how near an enemy must be to be fought
    int m_nFollowOffsetX = 0;  // his place beside the leader
    float m_fFollowToleranceX = 0;
    float m_fFollowToleranceY = 0;
    int m_nMovableField = 0;      // how far he goes from the leader
    int m_nDisplayAvatarId = -1;  // the figure of his reflection; -1: his own
    bool m_bCallable = false;     // listed among the heroes that can be called
};

// Names the heroes in the log that have skills which don't exist, or that are to use some in turn which can't
// be. The heroes are there all the same.
class HeroItemDataManager : public TDataManager<HeroItemData> {
public:
    using TDataManager<HeroItemData>::TDataManager;

    int LoadData(char* line, unsigned int length) override;
};

// A spar's template.
struct HeroSparData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::string m_strDescription;
    std::string m_strRecommendation;
    std::string m_strIcon;
    int m_nQuality = 0;
    int m_nType = 0;  // a hero wears one of each type
    int m_nKind = 0;  // 2: neither worn nor made into others
};

// How many spars a player can carry up to a level.
struct HeroSparBagSizeData : IData {
    static const Table& table();
    int m_nLevel = 0;
    int m_nSize = 0;
};

class HeroSparBagSizeDataManager : public TableRows<HeroSparBagSizeData>,
                                   public vestra_win::Singleton<HeroSparBagSizeDataManager> {
public:
    using TableRows::TableRows;

    // Of the first row whose level is not below the player's; behind the last row that one's.
    int GetBagSizeByLevel(int playerLevel) const;
};
