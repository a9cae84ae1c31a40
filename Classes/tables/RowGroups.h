#pragma once

#include <numeric>
#include <unordered_map>

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// A table whose rows belong together in groups: the levels of a hero, the phases of a combo. The rows of a
// group share the first number of their key, and keep the order of the file.
//
// As with TDataManager, loading checks the lines; the rows of a group are made when it is asked for, and stay
// until the table is loaded again.
template <class T>
class RowGroups : public IDataManager {
public:
    using Group = std::vector<const T*>;
    using IDataManager::IDataManager;

    std::string GetName() override { return m_bLoadFromDB ? T::table().name() : T::table().path(); }
    int GetSize() override { return int(m_lines.size() * sizeof(T)); }
    void Destroy() override {
        m_lines.clear();
        m_order.clear();
        m_nGroupNumber = 0;
        m_groups.clear();
        m_rows.clear();
        ReleaseText();
    }
    int LoadData(char* line, unsigned int length) override {
        int group = 0;
        if (!CheckRow(T::table(), line, length, group)) return 0;
        m_lines.push_back({group, length, line, nullptr});
        return 1;
    }
    void LoadAllDataFinish() override {
        auto less = [this](unsigned int a, unsigned int b) { return m_lines[a].group < m_lines[b].group; };
        m_order.resize(m_lines.size());
        std::iota(m_order.begin(), m_order.end(), 0);
        if (!std::is_sorted(m_order.begin(), m_order.end(), less))
            std::stable_sort(m_order.begin(), m_order.end(), less);
        for (size_t i = 0; i < m_order.size(); i++)
            if (i == 0 || less(m_order[i - 1], m_order[i])) m_nGroupNumber++;
    }

protected:
    unsigned int GetGroupNumber() const { return m_nGroupNumber; }
    unsigned int GetRowNumber() const { return unsigned(m_lines.size()); }

    // By its place in the file; null behind the last one.
    const T* RowAt(unsigned int position) const {
        if (position >= m_lines.size()) return nullptr;
        Line& line = m_lines[position];
        if (!line.row) {
            T& row = m_rows.emplace_back();
            T::table().read(line.text, line.length, &row);
            line.row = &row;
        }
        return line.row;
    }

    // Null when there is no such group.
    const Group* FindGroup(int id) const {
        auto known = m_groups.find(id);
        if (known != m_groups.end()) return &known->second;
        auto at = std::lower_bound(m_order.begin(), m_order.end(), id,
                                   [this](unsigned int line, int id) { return m_lines[line].group < id; });
        if (at == m_order.end() || m_lines[*at].group != id) return nullptr;

        Group& group = m_groups[id];
        for (; at != m_order.end() && m_lines[*at].group == id; ++at)
            group.push_back(RowAt(*at));
        return &group;
    }
    // The same as an empty group.
    const Group& GetGroup(int id) const {
        static const Group none;
        const Group* group = FindGroup(id);
        return group ? *group : none;
    }
    // The first row of a group whose `field` has this value, or null.
    const T* FindRow(int id, int T::*field, int value) const {
        for (const T* row : GetGroup(id))
            if (row->*field == value) return row;
        return nullptr;
    }

private:
    struct Line {
        int group;
        unsigned int length;
        const char* text;
        const T* row;  // null until somebody asks for it
    };

    bool KeepsText() const override { return true; }

    mutable std::vector<Line> m_lines;
    std::vector<unsigned int> m_order;  // the lines by their groups
    unsigned int m_nGroupNumber = 0;
    mutable std::unordered_map<int, Group> m_groups;
    mutable std::deque<T> m_rows;
};
