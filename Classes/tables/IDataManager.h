#pragma once

#include "tables/Columns.h"

#include <deque>
#include <string>
#include <vector>

// A table of static game data in memory. DBSystem creates one of each kind, loads it at the start and again
// after an update, and owns it.
//
// A table file is text: a line of titles, then a row a line. Fields are separated by tabs, lines end with CR
// LF. An empty line ends the table. A row that can't be read is left out and reported; the others are kept.
class IDataManager {
public:
    // loadFromDB: the table lies in the packed tables and goes by its bare name. This build has none, so such
    // a manager fails to load. encrypted: the file is scrambled.
    IDataManager(bool loadFromDB, bool encrypted) : m_bLoadFromDB(loadFromDB), m_bEncrypted(encrypted) {}
    virtual ~IDataManager() = default;
    IDataManager(const IDataManager&) = delete;
    IDataManager& operator=(const IDataManager&) = delete;

    // 1 when the whole table was loaded. Otherwise 0, GetErrors() says why, and what could be read is there.
    virtual int Init();
    virtual void Tick() {}
    virtual void Destroy() {}  // empties the table: it is ready for the next Init
    virtual int Reload();

    virtual int LoadFromFile();
    virtual int LoadFromDB();

    virtual std::string GetName() = 0;
    virtual int GetSize() = 0;  // in bytes, roughly

    // Further checks, 0 refuses: of one row, and of the whole table once all tables are there.
    virtual int Varify(IData* row) { return 1; }
    virtual int VarifyAfterLoadAll() { return 1; }

    // Takes in one row, a line without its line end. 0 refuses it.
    virtual int LoadData(char* line, unsigned int length) = 0;
    virtual void LoadDataFinish(IData* row) {}  // after each row that was taken in
    virtual void LoadAllDataFinish() {}         // after the last one

    // What the last load found wrong, for people: "ql_resource/data/hero.txt, line 12, column 3 (quality):
    // ..."
    const std::vector<std::string>& GetErrors() const { return m_errors; }

protected:
    // Fills a fresh row from a line. On false the reason is noted for the report.
    bool ReadRow(const Table& table, const char* line, unsigned int length, void* row);
    // Only looks at the line; `id` becomes the row's id, if the table has ids.
    bool CheckRow(const Table& table, const char* line, unsigned int length, int& id);
    // For LoadData, Varify and the like: why the row at hand is refused.
    void RefuseBecause(const std::string& reason) { m_reason = reason; }

    // Whether the text of the file stays in memory until the next Init, for rows that are read later.
    virtual bool KeepsText() const { return false; }
    void ReleaseText() { m_text = std::string(); }

    // Notes and logs what is wrong; line 0 stands for the file as a whole.
    void Report(int line, const std::string& problem);

    const bool m_bLoadFromDB;
    const bool m_bEncrypted;

private:
    int LoadText();

    std::string m_text;
    std::vector<std::string> m_errors;
    std::string m_reason;
};

// A table file whose rows stay in the order of the file: the base of every manager that reads its rows by
// their description. What such a manager adds is its own way to find them:
//
//     class HeroAwakeLevelDataManager : public TableRows<HeroAwakeLevelData>,
//                                       public vestra_win::Singleton<HeroAwakeLevelDataManager> {
//     public:
//         using TableRows::TableRows;
//         const HeroAwakeLevelData* GetHeroAwakeData(int awakeLevel, int property) const;
//         void Destroy() override;                       // empties the index as well
//     private:
//         bool AddRow(HeroAwakeLevelData& row) override {
//             return m_index.emplace(std::pair(row.m_nAwakeLevel, row.m_nProperty), &row).second;
//         }
//         std::map<std::pair<int, int>, const HeroAwakeLevelData*> m_index;
//     };
template <class T>
class TableRows : public IDataManager {
public:
    using IDataManager::IDataManager;

    void Destroy() override { m_rows.clear(); }
    std::string GetName() override { return m_bLoadFromDB ? GetTable().name() : GetTable().path(); }
    int GetSize() override { return int(m_rows.size() * sizeof(T)); }

    int LoadData(char* line, unsigned int length) override {
        T& row = m_rows.emplace_back();
        if (!ReadRow(GetTable(), line, length, &row) || !Varify(&row)) {
            m_rows.pop_back();
            return 0;
        }
        if (AddRow(row))
            LoadDataFinish(&row);
        else
            m_rows.pop_back();
        return 1;
    }

protected:
    virtual const Table& GetTable() const { return T::table(); }

    // Puts the row where the look-ups find it; its address lasts until Destroy. False when its key is taken:
    // the first row of a key stays, and this one is dropped.
    virtual bool AddRow(T& row) { return true; }

    std::deque<T> m_rows;
};
