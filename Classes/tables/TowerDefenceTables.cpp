/*
 * Ties the columns of the tower defence tables to the fields of their rows and answers the lookups
 * that go beyond a plain id. Cells that pack several values have readers of their own: they split
 * the text at semicolons into pieces, and a position once more at the comma. A reader returns
 * false when a piece can't be read. The number given to COLUMN_READ reaches the reader as its last
 * argument, so that one function can serve several columns. The order of kBuildings decides which
 * piece or column belongs to which building.
 */
#include "tables/TowerDefenceTables.h"

#include "tables/FieldText.h"

using fieldText::nextPiece;
using fieldText::number;
using TowerDefenceId::kBuildings;

// "120,45" becomes x 120 and y 45. When only y is no number, x has already been written, so the
// point counts only if this returns true.
static bool readPoint(std::string_view text, engine::Vec2& point) {
    std::string_view x, y;
    return nextPiece(text, ',', x) && nextPiece(text, ',', y) && number(x, point.x) && number(y, point.y);
}

// `first` is the building of the first piece.
static bool readPositions(TowerDefenceData& row, std::string_view text, int first) {
    std::string_view piece;
    bool read = true;
    // With first = 1, "10,20;30,40" places buildings 100100 and 100101. The others get no entry in
    // the map, so a reader of it must expect ids that are missing.
    for (size_t i = first; i < std::size(kBuildings) && nextPiece(text, ';', piece); i++)
        read &= readPoint(piece, row.m_mapBuildingPosition[kBuildings[i]]);
    // Text that is left over means more pieces than buildings, and the cell is refused. Fewer
    // pieces are accepted.
    return read && text.empty();
}

static bool readWaves(TowerDefenceData& row, std::string_view text, int) {
    std::string_view piece;
    bool read = true;
    // The main building has no piece in the cell. Waves count from 1, so 0 lets it be called from
    // the start, and the pieces begin with the second building: "3;5" opens 100100 at wave 3 and
    // 100101 at wave 5.
    row.m_mapBuildingWave[TowerDefenceId::kMainBuilding] = 0;
    for (size_t i = 1; i < std::size(kBuildings) && nextPiece(text, ';', piece); i++)
        read &= number(piece, row.m_mapBuildingWave[kBuildings[i]]);
    return read && text.empty();
}

TABLE(TowerDefenceData, "towerdefence") {
    COLUMN(m_nId);
    table.add(Column("unused1"));
    table.add(Column("unused2"));
    COLUMN(m_strText);
    COLUMN(m_strMapData).prefix("ql_resource/mapdata/");
    SKIPPED_NUMBER("unused3");
    table.add(Column("unused4"));
    table.add(Column("unused5"));
    COLUMN(m_nBaseMonsterId).link("monster");
    COLUMN(m_BasePosition);
    COLUMN(m_vecHeroPosition);
    // This column and the next fill the same map: the first gives the main building, the second
    // the four others.
    COLUMN_READ("mainBuildingPosition", readPositions, 0);
    COLUMN_READ("buildingPosition", readPositions, 1);
    COLUMN_READ("buildingWave", readWaves, 0);
    COLUMN(m_nHeroRightLimit);
    COLUMN(m_nWaveNumber);
}

enum WaveColumn { Ids, Positions, Text };

template <WaveColumn column>
static bool readWave(TowerDefenceMonsterData& row, std::string_view text, int variant) {
    // The row is created with three entries, so variant must be 0 to 2.
    TowerDefenceMonsterData::_MonsterData_& wave = row.m_vecMonsterData[variant];
    std::string_view piece;
    bool read = true;
    if (column == Text) wave.m_strText = text;
    // The text is taken whole above, so semicolons in it survive. For ids and positions the
    // element is added before its piece is read; the n-th piece is therefore the n-th element in
    // both lists, which keeps a monster and its position together.
    while (column != Text && nextPiece(text, ';', piece))
        read &= column == Ids ? number(piece, wave.m_vecMonsterId.emplace_back())
                              : readPoint(piece, wave.m_vecPosition.emplace_back());
    return read;
}

TABLE(TowerDefenceMonsterData, "towerdefence_monster") {
    COLUMN(m_nId);
    for (int variant = 0; variant < 3; variant++) {
        // Titles count from 1 and the vector from 0: "monsterId1" goes to entry 0.
        std::string number = std::to_string(variant + 1);
        COLUMN_READ("monsterId" + number, readWave<Ids>, variant).closed().link("monster").optional();
        COLUMN_READ("position" + number, readWave<Positions>, variant).closed().optional();
        COLUMN_READ("text" + number, readWave<Text>, variant).optional();
    }
}

// The table has no column for the building ids. They are set here in the order of kBuildings, and
// the columns below fill the same indexes.
TowerDefenceCallBuildingData::TowerDefenceCallBuildingData() {
    for (size_t i = 0; i < std::size(kBuildings); i++)
        m_arrBuilding[i].m_llId = kBuildings[i];
}

const TowerDefenceCallBuildingData::CallBuildingData* TowerDefenceCallBuildingData::GetBuilding(
    int64_t id) const {
    for (const CallBuildingData& building : m_arrBuilding)
        if (building.m_llId == id) return &building;
    return nullptr;
}

TABLE(TowerDefenceCallBuildingData, "towerdefence_callbuilding") {
    COLUMN(m_nId);
    for (size_t i = 0; i < std::size(kBuildings); i++) {
        // The titles run "monsterIdMain", then "monsterId1" to "monsterId4", and likewise for
        // point and diamond.
        std::string number = i == 0 ? "Main" : std::to_string(i);
        COLUMN_AS("monsterId" + number, m_arrBuilding[i].m_nMonsterId).link("monster");
        COLUMN_AS("point" + number, m_arrBuilding[i].m_nPoint);
        COLUMN_AS("diamond" + number, m_arrBuilding[i].m_nDiamond);
    }
}

// The two price tables share these seven columns. COLUMN is given only a field, so the parameters
// must keep the names table and row.
template <class Row>
static void addPrices(Table& table, const Row& row) {
    COLUMN(m_nHeroCure);
    COLUMN(m_nHeroRevive);
    COLUMN(m_nBaseCure);
    COLUMN(m_nMainBuildingCure);
    COLUMN(m_nMainBuildingCall);
    COLUMN(m_nBuildingCure);
    COLUMN(m_nBuildingCall);
}

TABLE(TowerDefenceDefencePointData, "towerdefence_defencepoint") {
    COLUMN(m_nId);
    SKIPPED_NUMBER("unused1");
    SKIPPED_NUMBER("unused2");
    SKIPPED("unused3");
    addPrices(table, row);
}

TABLE(TowerDefenceCostDiamondData, "towerdefence_costdiamond") {
    COLUMN(m_nId);
    addPrices(table, row);
}

TABLE(TowerDefenceBuyChallengeData, "towerdefence_buychallenge") {
    COLUMN(m_nId);
    COLUMN(m_nPrice);
}

TABLE(TowerDefenceRankRewardData, "towerdefence_rankreward") {
    COLUMN(m_nRank).key();
    COLUMN(m_vecReward).optional();
}

// Finds the first row that reaches the rank, so the rows must be in ascending order. With rows for
// 1, 3 and 10, rank 2 gets row 3, rank 5 gets row 10 and rank 11 gets null.
const TowerDefenceRankRewardData* TowerDefenceRankRewardDataManager::GetItemById(int rank) const {
    for (const TowerDefenceRankRewardData& row : m_rows)
        if (row.m_nRank >= rank) return &row;
    return nullptr;
}

TABLE(TowerDefenceWaveRewardData, "towerdefence_wavereward") {
    COLUMN(m_nWaveId).key();
    COLUMN(m_vecReward).optional();
    COLUMN(m_bListed);
}

// Unlike the ranks, a wave must match exactly; one without a row gives null.
const TowerDefenceWaveRewardData* TowerDefenceWaveRewardDataManager::GetItemById(int waveId) const {
    for (const TowerDefenceWaveRewardData& row : m_rows)
        if (row.m_nWaveId == waveId) return &row;
    return nullptr;
}
