#pragma once

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// A chapter of the story, or a kind of trial: a row of stages.
struct JourneyGroupData : IData {
    static const Table& table();  // the normal chapters
    static const Table& eliteTable();
    static const Table& trialTable();

    enum Type { Normal = 1, Elite = 2, Trial = 3 };

    int m_nId = -1;
    int m_nType = -1;
    std::string m_strName;
    std::string m_strDescription;  // stands before a chapter's name: "Chapter 3"
    int m_nChapter = 0;            // chapters open one after the other
    int m_nLevel = 0;              // the player needs it
    std::vector<int> m_vecStageId;

    // Chapters
    engine::Vec2 m_MapPosition;
    std::vector<std::vector<GoodsItem>> m_vecChestReward;  // for a third, two thirds and all of its stars
    engine::Vec2 m_DiamondPosition;
    std::vector<GoodsItem> m_vecDiamondReward;

    // Trials
    std::vector<int> m_vecOpenDay;  // 1 to 7
    std::vector<std::string> m_vecStageLabel;
    std::vector<std::string> m_vecStagePicture;
};

// Also writes into every stage to which group it belongs (JourneySingleData::m_Group), so that nobody has to
// search. A group with a stage that doesn't exist is refused.
class JourneyGroupDataManager : public TableRows<JourneyGroupData> {
public:
    const JourneyGroupData* GetDataById(int id) const;
    const JourneyGroupData* GetDataByChapter(int chapter) const;
    unsigned int GetDataNumber() const { return unsigned(m_groups.size()); }
    // Position 0 is the group with the smallest id; null behind the last one.
    const JourneyGroupData* GetDataByPos(unsigned int position) const;

    int Varify(IData* row) override;
    void Destroy() override;

protected:
    JourneyGroupDataManager(const Table& table, int type, bool loadFromDB, bool encrypted)
        : TableRows(loadFromDB, encrypted), m_table(table), m_nType(type) {}

private:
    const Table& GetTable() const override { return m_table; }
    bool AddRow(JourneyGroupData& row) override;

    const Table& m_table;
    const int m_nType;
    std::map<int, const JourneyGroupData*> m_groups;
};

class JourneyGroupNormalDataManager : public JourneyGroupDataManager,
                                      public vestra_win::Singleton<JourneyGroupNormalDataManager> {
public:
    JourneyGroupNormalDataManager(bool loadFromDB, bool encrypted)
        : JourneyGroupDataManager(JourneyGroupData::table(), JourneyGroupData::Normal, loadFromDB,
                                  encrypted) {}
};

class JourneyGroupEliteDataManager : public JourneyGroupDataManager,
                                     public vestra_win::Singleton<JourneyGroupEliteDataManager> {
public:
    JourneyGroupEliteDataManager(bool loadFromDB, bool encrypted)
        : JourneyGroupDataManager(JourneyGroupData::eliteTable(), JourneyGroupData::Elite, loadFromDB,
                                  encrypted) {}
};

class JourneyGroupTrialDataManager : public JourneyGroupDataManager,
                                     public vestra_win::Singleton<JourneyGroupTrialDataManager> {
public:
    JourneyGroupTrialDataManager(bool loadFromDB, bool encrypted)
        : JourneyGroupDataManager(JourneyGroupData::trialTable(), JourneyGroupData::Trial, loadFromDB,
                                  encrypted) {}
};
