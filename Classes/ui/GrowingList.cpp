/*
 * Gives a list its first rows at once and the rest in small batches, from a callback that the list
 * view runs. The state is a Growth that the GrowingList and this callback share, and copies of a
 * GrowingList share it too. A row's template number and its index decide what is made; once there
 * are as many rows as templates, the callback has nothing left to do.
 */
#include "ui/GrowingList.h"

struct GrowingList::Growth {
    // Far from its end a long list waits for the player.
    bool isEndFar() const {
        // The inner position is negative while rows lie below: in a view 400 high, growth waits
        // while more than 1200 remain.
        constexpr int kManyRows = 300;
        constexpr float kViews = 3;
        engine::ListView& list = *rows.list();
        return list.getItemCount() >= kManyRows && list.getDirection() == engine::Direction::Vertical &&
               -list.getInnerPosition().y > kViews * list.getContentSize().height;
    }
    bool isWhole() const { return rows.count() >= int(templates.size()); }
    void grow() {
        if (isWhole() || ++frames % pace.frames != 0 || isEndFar()) return;
        for (int i = 0; i < pace.more && !isWhole(); ++i) {
            const int index = rows.count();
            fillIn(rows.add(templates[size_t(index)]), index);
            // An emptied template list counts as whole, which ends the attempts.
            if (rows.count() == index) return templates.clear();  // there is no row to copy
        }
    }

    TemplateList rows;
    Pace pace;
    std::vector<int> templates;
    std::function<void(const Form&, int)> fillIn;
    int frames = 0;
};

const GrowingList::Pace GrowingList::kRarelyLong = {50, 5, 1};

GrowingList::GrowingList(TemplateList list, Pace pace) : m_growth(std::make_shared<Growth>()) {
    m_growth->rows = std::move(list);
    m_growth->pace = pace;
    if (engine::ListView* view = m_growth->rows.list())
        view->schedule("growth", [growth = m_growth](float) { growth->grow(); });
}

void GrowingList::fill(int count, std::function<void(const Form&, int)> fillIn, int whichTemplate) {
    fill(std::vector<int>(size_t(std::max(count, 0)), whichTemplate), std::move(fillIn));
}

void GrowingList::fill(std::vector<int> templates, std::function<void(const Form&, int)> fillIn) {
    if (!list()) return;
    // With 6 at once, 40 rows standing and 55 wanted, 40 come now and 15 by growth; with 25
    // wanted, all 25.
    const size_t atOnce = size_t(std::max(m_growth->pace.atOnce, m_growth->rows.count()));
    m_growth->templates = std::move(templates);
    m_growth->fillIn = std::move(fillIn);
    m_growth->frames = 0;
    const std::vector<int>& all = m_growth->templates;
    m_growth->rows.fillAll({all.begin(), all.begin() + std::ptrdiff_t(std::min(atOnce, all.size()))},
                           m_growth->fillIn);
}

void GrowingList::clear() {
    if (!list()) return;
    m_growth->templates.clear();
    m_growth->rows.clear();
    list()->jumpToTop();
}

bool GrowingList::isWhole() const {
    return !m_growth || m_growth->isWhole();
}

engine::ListView* GrowingList::list() const {
    return m_growth ? m_growth->rows.list() : nullptr;
}
