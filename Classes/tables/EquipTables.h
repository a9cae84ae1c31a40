#pragma once

#include "tables/GoodsItem.h"
#include "tables/RowGroups.h"
#include "tables/TDataManager.h"

// What a piece of equipment adds to the properties of who wears it.
struct EquipProperties {
    static const int kLast = 11;  // the properties from maximum hit points (1) to parry
    double m_arrValue[kLast + 1] = {};

    // Adds the values above 0 to a sum by property id.
    void AddTo(std::map<int, double>& sum) const;
};

// A kind of equipment.
struct EquipData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::string m_strIcon;
    int m_nQuality = 0;
    int m_nAptitude = 0;
    std::string m_strSort;  // of equal pieces the greater text comes first
    int m_nType = 0;        // 1 weapon, 2 armour, 3 boots, 4 bracers, 5 necklace, 6 ring
    EquipProperties m_Properties;
};

// What it costs to raise equipment by a level.
struct EquipLevelUpConsume : IData {
    static const Table& table();
    int m_nLevel = 0;  // it has before
    int m_nType = 0;
    int m_arrGold[7] = {};  // by quality, from 1
};

class EquipLevelUpConsumeDataManager : public RowGroups<EquipLevelUpConsume>,
                                       public vestra_win::Singleton<EquipLevelUpConsumeDataManager> {
public:
    using RowGroups::RowGroups;
    // In gold; 0 when the table knows no such step.
    int GetCostByLTQ(int level, int type, int quality) const;
};

// What a piece gains with a level.
struct EquipLevelUp : IData {
    static const Table& table();
    int m_nEquipId = 0;
    int m_nLevel = 0;  // it has afterwards
    EquipProperties m_Properties;
};

class EquipLevelUpDataManager : public RowGroups<EquipLevelUp>,
                                public vestra_win::Singleton<EquipLevelUpDataManager> {
public:
    using RowGroups::RowGroups;
    const Group& GetDataById(int equipId) const { return GetGroup(equipId); }
    // The step that leads on from a level; null at the end.
    const EquipLevelUp* GetCostByIL(int equipId, int level) const;
};

// What it takes to forge a piece to a forge level, and what it gains.
struct EquipForgeLevelUp : IData {
    static const Table& table();
    int m_nEquipId = 0;
    int m_nForgeLevel = 0;
    std::vector<GoodsItem> m_vecCost;  // items
    int m_nGold = 0;
    EquipProperties m_Properties;
};

class EquipForgeLevelUpDataManager : public RowGroups<EquipForgeLevelUp>,
                                     public vestra_win::Singleton<EquipForgeLevelUpDataManager> {
public:
    using RowGroups::RowGroups;
    const Group& GetDataById(int equipId) const { return GetGroup(equipId); }
    const EquipForgeLevelUp* GetDataByID_ForgetLevel(int equipId, int forgeLevel) const {
        return FindRow(equipId, &EquipForgeLevelUp::m_nForgeLevel, forgeLevel);
    }
};

// What it takes to refine equipment of a type and quality to a level, and what it gains.
struct EquipRefiningData : IData {
    static const Table& table();
    int m_nId = 0;
    int m_nLevel = 0;
    int m_nType = 0;
    int m_nQuality = 0;
    int m_nGold = 0;
    int m_nItemId = 0;
    int m_nItemCount = 0;
    float m_fSuccessRate = 0;       // 1 is certain
    float m_fLuckySuccessRate = 0;  // with the lucky gem
    float m_fLossRate = 0;          // that a failure costs a level
    EquipProperties m_Properties;
};

class EquipRefiningDataManager : public TableRows<EquipRefiningData>,
                                 public vestra_win::Singleton<EquipRefiningDataManager> {
public:
    using TableRows::TableRows;
    const EquipRefiningData* GetDataById(int level, int type, int quality) const;
    int GetMaxRefiningLevel() const { return m_nMaxLevel; }
    void Destroy() override;

private:
    bool AddRow(EquipRefiningData& row) override;

    std::set<int> m_setId;
    int m_nMaxLevel = 0;
};
