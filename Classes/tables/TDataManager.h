#pragma once

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// The lines of a table by the ids that stand in them, in ascending order.
class IdIndex {
public:
    struct Line {
        int id;
        unsigned int length;
        const char* text;
        void* row;  // null until somebody asks for it
    };

    void clear();
    void add(int id, const char* text, unsigned int length);
    // Once after the last line: of several with the same id the first one stays.
    void finish();

    unsigned int size() const { return unsigned(m_lines.size()); }
    Line* at(unsigned int position) { return position < m_lines.size() ? &m_lines[position] : nullptr; }
    Line* find(int id);

private:
    std::vector<int> m_ids;
    std::vector<Line> m_lines;
};

// A table of rows with an id, reached by its record:
//     const SoundData* click = TDataManager<SoundData>::m_pMySelf->GetDataByID(6);
//
// Loading checks every line. A row is made of its line when it is asked for the first time, for most rows
// never are, and stays where it is until the table is loaded again after an update: keep ids, not pointers.
template <class T>
class TDataManager : public IDataManager, public vestra_win::Singleton<TDataManager<T>> {
public:
    using Data = T;
    using IDataManager::IDataManager;

    // Null when there is no such row.
    const T* GetDataByID(int id) const { return Row(m_index.find(id)); }
    // Position 0 is the row with the smallest id; null behind the last one.
    const T* GetDataByIndex(unsigned int index) const { return Row(m_index.at(index)); }
    const T* GetDataByPos(unsigned int position) const { return GetDataByIndex(position); }
    unsigned int GetDataNumber() const { return m_index.size(); }
    bool HasData(int id) const { return m_index.find(id) != nullptr; }  // without making the row

    // For a table that completes the rows of this one while it loads.
    T* EditDataByID(int id) { return Row(m_index.find(id)); }

    std::string GetName() override { return m_bLoadFromDB ? T::table().name() : T::table().path(); }
    int GetSize() override { return int(m_index.size() * sizeof(T)); }

    void Destroy() override {
        m_index.clear();
        m_rows.clear();
        ReleaseText();
    }
    int LoadData(char* line, unsigned int length) override {
        int id = int(m_index.size());  // for a table without ids
        if (!CheckRow(T::table(), line, length, id)) return 0;
        m_index.add(id, line, length);
        return 1;
    }
    void LoadAllDataFinish() override { m_index.finish(); }

private:
    bool KeepsText() const override { return true; }

    T* Row(IdIndex::Line* line) const {
        if (!line) return nullptr;
        if (!line->row) {
            T& row = m_rows.emplace_back();
            row.m_nId = line->id;
            T::table().read(line->text, line->length, &row);
            line->row = &row;
        }
        return static_cast<T*>(line->row);
    }

    mutable IdIndex m_index;
    mutable std::deque<T> m_rows;
};
