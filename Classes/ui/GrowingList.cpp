#include "ui/GrowingList.h"

void GrowingList::fill(int count, std::function<void(const Form&, int)> fillIn, int whichTemplate) {
    m_count = count;
    m_template = whichTemplate;
    m_fillIn = std::move(fillIn);
    m_frames = 0;
    const int atOnce = std::min(count, std::max(m_pace.atOnce, m_list.count()));
    m_list.fill(std::vector<int>(size_t(std::max(atOnce, 0)), m_template), m_fillIn);
}

void GrowingList::tick() {
    if (m_list.count() >= m_count || ++m_frames % m_pace.frames != 0) return;
    for (int i = 0; i < m_pace.more && m_list.count() < m_count; ++i) {
        const int index = m_list.count();
        m_fillIn(m_list.add(m_template), index);
    }
}

void GrowingList::clear() {
    m_count = 0;
    m_list.clear();
    if (m_list.list()) m_list.list()->jumpToTop();
}
