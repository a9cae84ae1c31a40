#pragma once

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// Finds rows by id, and by position in ascending order of their ids.
class IdIndex {
public:
    void clear();
    void add(int id, void* row) { m_entries.push_back({id, row}); }
    // Once after the last row: of rows with the same id the one added first stays.
    void finish();

    unsigned int size() const { return unsigned(m_entries.size()); }
    void* at(unsigned int position) const { return position < size() ? m_entries[position].row : nullptr; }
    void* find(int id) const;

private:
    struct Entry {
        int id;
        void* row;
    };
    std::vector<Entry> m_entries;
};

// A table of rows with an id, reached by its record:
//     const SoundData* click = TDataManager<SoundData>::m_pMySelf->GetDataByID(6);
// Rows stay where they are until the table is reloaded after an update: keep ids, not pointers.
template <class T>
class TDataManager : public TableRows<T>, public vestra_win::Singleton<TDataManager<T>> {
public:
    using Data = T;
    using TableRows<T>::TableRows;

    // Null when there is no such row.
    const T* GetDataByID(int id) const { return static_cast<const T*>(m_index.find(id)); }
    // Position 0 is the row with the smallest id; null behind the last one.
    const T* GetDataByIndex(unsigned int index) const { return static_cast<const T*>(m_index.at(index)); }
    const T* GetDataByPos(unsigned int position) const { return GetDataByIndex(position); }
    unsigned int GetDataNumber() const { return m_index.size(); }

    // For a table that completes the rows of this one while it loads.
    T* EditDataByID(int id) { return static_cast<T*>(m_index.find(id)); }

    int GetSize() override { return int(m_index.size() * sizeof(T)); }
    void Destroy() override {
        m_index.clear();
        TableRows<T>::Destroy();
    }
    void LoadAllDataFinish() override { m_index.finish(); }

private:
    bool AddRow(T& row) override {
        // A table without ids: its rows are numbered.
        if (m_bNumbered) row.m_nId = int(m_index.size());
        m_index.add(row.m_nId, &row);
        return true;
    }

    const bool m_bNumbered = !T::table().hasColumn("id");
    IdIndex m_index;
};
