#include "tables/TDataManager.h"

void IdIndex::clear() {
    m_ids.clear();
    m_lines.clear();
}

void IdIndex::add(int id, const char* text, unsigned int length) {
    m_ids.push_back(id);
    m_lines.push_back({id, length, text, nullptr});
}

void IdIndex::finish() {
    // Nearly all tables stand in order: looking at their ids is enough.
    if (std::adjacent_find(m_ids.begin(), m_ids.end(), std::greater_equal<>()) == m_ids.end()) return;
    auto less = [](const Line& a, const Line& b) { return a.id < b.id; };
    auto same = [](const Line& a, const Line& b) { return a.id == b.id; };
    std::stable_sort(m_lines.begin(), m_lines.end(), less);
    m_lines.erase(std::unique(m_lines.begin(), m_lines.end(), same), m_lines.end());
    m_ids.resize(m_lines.size());
    std::transform(m_lines.begin(), m_lines.end(), m_ids.begin(), [](const Line& line) { return line.id; });
}

IdIndex::Line* IdIndex::find(int id) {
    if (m_ids.empty()) return nullptr;
    // Most tables have no gaps: the row is where its id says.
    size_t guess = size_t(int64_t(id) - m_ids.front());
    if (guess < m_ids.size() && m_ids[guess] == id) return &m_lines[guess];

    // Halving without branches takes half the time of std::lower_bound.
    const int* at = m_ids.data();
    for (size_t left = m_ids.size(); left > 1;) {
        size_t half = left / 2;
        at += half * size_t(at[half - 1] < id);
        left -= half;
    }
    return *at == id ? &m_lines[at - m_ids.data()] : nullptr;
}
