#pragma once

#include <unordered_map>

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// A table whose rows belong together in groups: the levels of a hero, the phases of a combo. `key` is the
// field that the rows of a group share; within a group they keep the order of the file.
template <class T, int T::*key>
class RowGroups : public TableRows<T> {
public:
    using Group = std::vector<const T*>;
    using TableRows<T>::TableRows;

    void Destroy() override {
        m_groups.clear();
        TableRows<T>::Destroy();
    }

protected:
    // Null when no row has this key.
    const Group* FindGroup(int id) const {
        auto group = m_groups.find(id);
        return group == m_groups.end() ? nullptr : &group->second;
    }
    // The same as an empty group.
    const Group& GetGroup(int id) const {
        static const Group none;
        const Group* group = FindGroup(id);
        return group ? *group : none;
    }
    unsigned int GetGroupNumber() const { return unsigned(m_groups.size()); }

    // The first row of a group whose `field` has this value, or null.
    const T* FindRow(int id, int T::*field, int value) const {
        for (const T* row : GetGroup(id))
            if (row->*field == value) return row;
        return nullptr;
    }

    bool AddRow(T& row) override {
        m_groups[row.*key].push_back(&row);
        return true;
    }

private:
    std::unordered_map<int, Group> m_groups;
};
