#include "tables/TDataManager.h"

void IdIndex::clear() {
    m_entries.clear();
}

void IdIndex::finish() {
    auto less = [](const Entry& a, const Entry& b) { return a.id < b.id; };
    if (!std::is_sorted(m_entries.begin(), m_entries.end(), less))
        std::stable_sort(m_entries.begin(), m_entries.end(), less);
    m_entries.erase(std::unique(m_entries.begin(), m_entries.end(),
                                [](const Entry& a, const Entry& b) { return a.id == b.id; }),
                    m_entries.end());
}

void* IdIndex::find(int id) const {
    if (m_entries.empty()) return nullptr;
    // Most tables have no gaps, or few: the row is where its id says.
    size_t guess = size_t(int64_t(id) - m_entries.front().id);
    if (guess < m_entries.size() && m_entries[guess].id == id) return m_entries[guess].row;

    auto entry = std::lower_bound(m_entries.begin(), m_entries.end(), id,
                                  [](const Entry& a, int wanted) { return a.id < wanted; });
    return entry != m_entries.end() && entry->id == id ? entry->row : nullptr;
}
