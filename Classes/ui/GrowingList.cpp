#include "ui/GrowingList.h"

const GrowingList::Pace GrowingList::kRarelyLong = {50, 5, 1};

void GrowingList::fill(int count, std::function<void(const Form&, int)> fillIn, int whichTemplate) {
    m_count = count;
    m_template = whichTemplate;
    m_fillIn = std::move(fillIn);
    m_frames = 0;
    const int atOnce = std::min(count, std::max(m_pace.atOnce, m_list.count()));
    m_list.fill(std::vector<int>(size_t(std::max(atOnce, 0)), m_template), m_fillIn);
}

// Far from its end a long list waits for the player.
static bool isEndFar(engine::ListView& list) {
    constexpr int kManyRows = 300;
    constexpr float kViews = 3;
    return list.getItemCount() >= kManyRows && list.getDirection() == engine::Direction::Vertical &&
           -list.getInnerPosition().y > kViews * list.getContentSize().height;
}

void GrowingList::tick() {
    if (m_list.count() >= m_count || ++m_frames % m_pace.frames != 0) return;
    if (m_list.list() && isEndFar(*m_list.list())) return;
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
