/*
 * Reads the three tables of stage groups and ties them to the stages. Normal and elite chapters
 * share one set of columns, trials have their own. For each row Varify first makes sure that its
 * stages exist, then AddRow writes the group's data into them and enters the row in m_groups by
 * id. The stage table therefore has to be loaded before these.
 */
#include "tables/JourneyGroupTables.h"

#include "tables/JourneyTables.h"

// A chapter has up to three chests; a column that is left empty makes none.
static bool readChest(JourneyGroupData& row, std::string_view text, int) {
    row.m_vecChestReward.push_back(utilityFun::ParseGoodsItem(text));
    return true;
}

static void addChapterColumns(Table& table, const JourneyGroupData& row) {
    COLUMN(m_nId);
    COLUMN(m_strName);
    SKIPPED("unused");
    COLUMN(m_MapPosition).split(';');
    COLUMN(m_nChapter);
    COLUMN(m_strDescription).size(256);
    COLUMN(m_nLevel);
    COLUMN(m_vecStageId).link("journey_single");
    for (const char* title : {"chestReward1", "chestReward2", "chestReward3"})
        COLUMN_READ(title, readChest, 0).goods().optional();
    COLUMN(m_DiamondPosition).split(';');
    COLUMN(m_vecDiamondReward);
}

TABLE(JourneyGroupData, "journey_group_normal") {
    addChapterColumns(table, row);
}

TABLE_NAMED(JourneyGroupData, eliteTable, "journey_group_elite") {
    addChapterColumns(table, row);
}

TABLE_NAMED(JourneyGroupData, trialTable, "journey_group_trial") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    SKIPPED("unused1");
    SKIPPED("unused2");
    COLUMN(m_nChapter).optional();
    COLUMN(m_strDescription).size(256);
    COLUMN(m_nLevel).optional();
    COLUMN(m_vecStageId).link("journey_single");
    COLUMN(m_vecOpenDay);
    COLUMN(m_vecStageLabel);
    COLUMN(m_vecStagePicture);
}

const JourneyGroupData* JourneyGroupDataManager::GetDataById(int id) const {
    auto group = m_groups.find(id);
    return group == m_groups.end() ? nullptr : group->second;
}

// Goes through the groups by ascending id, so of several with the same chapter the one with the
// smallest id is found.
const JourneyGroupData* JourneyGroupDataManager::GetDataByChapter(int chapter) const {
    for (auto& [id, group] : m_groups)
        if (group->m_nChapter == chapter) return group;
    return nullptr;
}

const JourneyGroupData* JourneyGroupDataManager::GetDataByPos(unsigned int position) const {
    return position < m_groups.size() ? std::next(m_groups.begin(), position)->second : nullptr;
}

void JourneyGroupDataManager::Destroy() {
    // The index has to go with the rows: it holds pointers into m_rows, which would dangle once
    // those are cleared.
    m_groups.clear();
    TableRows::Destroy();
}

static JourneySingleData* findStage(int id) {
    auto* stages = TDataManager<JourneySingleData>::m_pMySelf;
    return stages ? stages->EditDataByID(id) : nullptr;
}

int JourneyGroupDataManager::Varify(IData* row) {
    for (int stage : static_cast<JourneyGroupData*>(row)->m_vecStageId) {
        if (findStage(stage)) continue;
        RefuseBecause("there is no stage " + std::to_string(stage));
        return 0;
    }
    return 1;
}

bool JourneyGroupDataManager::AddRow(JourneyGroupData& row) {
    row.m_nType = m_nType;
    for (size_t i = 0; i < row.m_vecStageId.size(); i++) {
        // findStage can't give null here, as LoadData calls AddRow only after Varify has found
        // each of these stages.
        JourneySingleData::Group& group = findStage(row.m_vecStageId[i])->m_Group;
        group.m_nId = row.m_nId;
        group.m_nType = row.m_nType;
        group.m_nLevel = row.m_nLevel;
        // A trial leaves chapter, position and count alone. In a chapter with the stages 101, 102
        // and 103, stage 102 gets position 2 of 3.
        if (m_nType == JourneyGroupData::Trial) continue;
        group.m_nChapter = row.m_nChapter;
        group.m_nPosition = int(i + 1);
        group.m_nStageCount = int(row.m_vecStageId.size());
    }
    // False for an id that is already there; LoadData then drops the row without reporting it.
    return m_groups.emplace(row.m_nId, &row).second;
}
