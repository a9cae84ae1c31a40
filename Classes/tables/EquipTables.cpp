/*
 * Ties the rows of five equipment tables to their columns and looks rows up by level, type,
 * quality or equipment id. Four of the tables end with the property columns that addProperties
 * shares, and these fill the array that AddTo sums up. Level-up and cost rows are searched within
 * a group, refining rows one by one over the whole table. The forge cost is built by two readers:
 * readItems makes the list, and readCounts then completes it.
 */
#include "tables/EquipTables.h"

#include "tables/FieldText.h"

// Defence stands before magic attack.
template <class Row>
static void addProperties(Table& table, const Row& row) {
    static const std::pair<const char*, int> columns[] = {
        {"maxHp", 1}, {"attack", 2}, {"defend", 4},   {"magicAttack", 3}, {"magicDefend", 5}, {"hit", 6},
        {"dodge", 7}, {"crit", 8},   {"tenacity", 9}, {"sunder", 10},     {"parry", 11}};
    for (auto [title, property] : columns)
        table.add(Column(title, &row, row.m_Properties.m_arrValue[property]));
}

// A value of 0 or less makes no entry in the map. Slot 0 belongs to no property, so counting
// starts at 1.
void EquipProperties::AddTo(std::map<int, double>& sum) const {
    for (int property = 1; property <= kLast; property++)
        if (m_arrValue[property] > 0) sum[property] += m_arrValue[property];
}

TABLE(EquipData, "equipment") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    table.add(Column("unused"));
    COLUMN(m_strIcon);
    COLUMN(m_nQuality);
    COLUMN(m_nAptitude);
    COLUMN(m_strSort);
    COLUMN(m_nType);
    addProperties(table, row);
}

TABLE(EquipLevelUpConsume, "equipment_level_up_consume") {
    COLUMN(m_nLevel).key();
    COLUMN(m_nType).key();
    for (int i = 0; i < 7; i++)
        COLUMN_AS("gold" + std::to_string(i + 1), m_arrGold[i]);
}

// Quality 3 reads m_arrGold[2], which the column gold3 fills; the range check keeps the index
// inside the seven slots.
int EquipLevelUpConsumeDataManager::GetCostByLTQ(int level, int type, int quality) const {
    const EquipLevelUpConsume* row = FindRow(level, &EquipLevelUpConsume::m_nType, type);
    return row && quality >= 1 && quality <= 7 ? row->m_arrGold[quality - 1] : 0;
}

TABLE(EquipLevelUp, "equipment_level_up") {
    COLUMN(m_nEquipId).key().link("equipment");
    COLUMN(m_nLevel).key();
    addProperties(table, row);
}

// Takes the first row above the level, so it relies on a group's rows standing in ascending level.
// With steps to 2 and 3, level 2 gives the row for 3.
const EquipLevelUp* EquipLevelUpDataManager::GetCostByIL(int equipId, int level) const {
    for (const EquipLevelUp* row : GetGroup(equipId))
        if (row->m_nLevel > level) return row;
    return nullptr;
}

// A piece without a number still makes an item, with value 0, so that the counts, which go by
// position, meet the right items.
static bool readItems(EquipForgeLevelUp& row, std::string_view text, int) {
    static const int kItem = 6;  // a PB_RewardType
    std::string_view piece;
    while (fieldText::nextPiece(text, ';', piece)) {
        GoodsItem& item = row.m_vecCost.emplace_back(GoodsItem{kItem, 0, 0});
        fieldText::number(piece, item.m_llValue);
    }
    return true;
}

// With two items, "5;6" uses up the text and succeeds, "5;6;7" leaves "7" over and fails, and "5"
// succeeds with the second amount still 0.
static bool readCounts(EquipForgeLevelUp& row, std::string_view text, int) {
    std::string_view piece;
    for (GoodsItem& item : row.m_vecCost)
        if (fieldText::nextPiece(text, ';', piece)) fieldText::number(piece, item.m_llAmount);
    return text.empty();
}

TABLE(EquipForgeLevelUp, "equipment_forge_level_up") {
    COLUMN(m_nEquipId).key().link("equipment");
    COLUMN(m_nForgeLevel).key();
    COLUMN_READ("itemId", readItems, 0).link("item").optional();
    COLUMN_READ("itemCount", readCounts, 0).optional();
    COLUMN(m_nGold);
    addProperties(table, row);
}

TABLE(EquipRefiningData, "equipment_refine_level_up") {
    COLUMN(m_nId);
    COLUMN(m_nLevel);
    COLUMN(m_nType);
    COLUMN(m_nQuality);
    COLUMN(m_nGold);
    COLUMN(m_nItemId).link("item");
    COLUMN(m_nItemCount);
    COLUMN(m_fSuccessRate);
    COLUMN(m_fLuckySuccessRate);
    COLUMN(m_fLossRate);
    addProperties(table, row);
}

const EquipRefiningData* EquipRefiningDataManager::GetDataById(int level, int type, int quality) const {
    for (const EquipRefiningData& row : m_rows)
        if (row.m_nLevel == level && row.m_nType == type && row.m_nQuality == quality) return &row;
    return nullptr;
}

// The ids must go together with the rows: if they stayed, AddRow would return false for the same
// rows when they are loaded again.
void EquipRefiningDataManager::Destroy() {
    m_setId.clear();
    m_nMaxLevel = 0;
    TableRows::Destroy();
}

bool EquipRefiningDataManager::AddRow(EquipRefiningData& row) {
    m_nMaxLevel = std::max(m_nMaxLevel, row.m_nLevel);
    return m_setId.insert(row.m_nId).second;
}
