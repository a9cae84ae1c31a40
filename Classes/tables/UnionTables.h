#pragma once

#include "tables/RowGroups.h"

// Unions: bonds that make a hero stronger. One between heroes is active when the player has all of its
// members; one with equipment is active when the hero wears a piece out of its group.

struct HeroUnionData : IData {
    static const Table& table();
    int m_nHeroId = 0;   // who gains by it
    int m_nGroupId = 0;  // the rows of HeroUnionGroupData that describe the gain
    std::vector<int> m_vecMember;
    std::string m_strName;
};

// What a union brings, a row for each star from 1.
struct HeroUnionGroupData : IData {
    static const Table& table();
    int m_nGroupId = 0;
    std::string m_strDescription;
};

class HeroUnionGroupDataManager : public RowGroups<HeroUnionGroupData>,
                                  public vestra_win::Singleton<HeroUnionGroupDataManager> {
public:
    using RowGroups::RowGroups;
    const Group* GetItemById(int groupId) const { return FindGroup(groupId); }  // null when there is none
};

struct tHeroUnionData {
    const HeroUnionData* m_pData = nullptr;
    bool m_bActive = false;
    int m_nStar = 0;  // the fewest that a member has
};

// Some questions have a flag `shown`: they then count the heroes that the player has been shown, in place of
// those that he has, and stars don't matter. That is for the show in which a new hero arrives.
class HeroUnionDataManager : public RowGroups<HeroUnionData>,
                             public vestra_win::Singleton<HeroUnionDataManager> {
public:
    using RowGroups::RowGroups;
    const Group* GetItemById(int heroId) const { return FindGroup(heroId); }  // null when he has none

    // The unions of a hero, by their groups.
    std::vector<tHeroUnionData> GetHeroUnionById(int heroId, bool shown) const;
    // Who has an active union with this hero among its members: himself left out, the player's lead and those
    // who are not in the main formation as well. Once for every such union.
    std::vector<int> GetCanActiveUnionHeroList(int heroId, bool shown) const;
    // Whether his arrival makes any union active, one of his own or of another hero.
    bool IsCanHeroUnionActive(int heroId) const;
};

struct HeroEquipUnionData : IData {
    static const Table& table();
    int m_nHeroId = 0;
    int m_nGroupId = 0;  // the rows of HeroEquipUnionGroupData
    std::string m_strName;
};

// A piece of equipment that makes a union active, and what it brings then.
struct HeroEquipUnionGroupData : IData {
    static const Table& table();
    int m_nGroupId = 0;
    int m_nEquipId = 0;
    std::string m_strDescription;
};

class HeroEquipUnionGroupDataManager : public RowGroups<HeroEquipUnionGroupData>,
                                       public vestra_win::Singleton<HeroEquipUnionGroupDataManager> {
public:
    using RowGroups::RowGroups;
    const Group* GetItemById(int groupId) const { return FindGroup(groupId); }  // null when there is none
};

struct tHeroEquipUnionData {
    const HeroEquipUnionData* m_pData = nullptr;
    bool m_bActive = false;
    int m_nEquipId = 0;  // that he wears; else the first one that would do
    std::string m_strDescription;
};

class HeroEquipUnionDataManager : public RowGroups<HeroEquipUnionData>,
                                  public vestra_win::Singleton<HeroEquipUnionDataManager> {
public:
    using RowGroups::RowGroups;
    const Group* GetItemById(int heroId) const { return FindGroup(heroId); }  // null when he has none

    // The unions of a hero, by their groups.
    std::vector<tHeroEquipUnionData> GetHeroEquipUnionById(int heroId) const;
};
