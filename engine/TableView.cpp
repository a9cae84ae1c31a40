/*
 * Shows a long list with nodes for just the rows in view. reloadData() asks the source for the row
 * heights and sums them up in m_edges; nothing appears before its first call. showVisibleCells()
 * looks up the rows in view there, moves cells that left to m_used and asks the source for the
 * missing ones. It runs after a reload, after a change of offset and in each update().
 */
#include "engine/TableView.h"

#include "engine/Log.h"

namespace engine {

TableView* TableView::create(TableSource* source, Size size) {
    return make<TableView>(source, size);
}

bool TableView::init(TableSource* source, Size size) {
    m_source = source;
    if (!ScrollView::init()) return false;
    setContentSize(size);
    return true;
}

void TableView::setTopDown(bool topDown) {
    if (topDown == m_topDown) return;
    m_topDown = topDown;
    if (getCellCount() > 0) reloadData();
}

void TableView::reloadData() {
    while (!m_shown.empty())
        putAway(m_shown.size() - 1);
    m_edges.assign(1, 0);
    int count = m_source ? m_source->numberOfCells(this) : 0;
    // Heights of 40 and 60 give the edges 0, 40 and 100. Negative heights count as 0, because the
    // search for visible rows needs ascending edges.
    for (int i = 0; i < count; ++i)
        m_edges.push_back(m_edges.back() + std::max(0.0f, m_source->cellSize(this, i).height));
    setInnerSize({0, m_edges.back()});
    showVisibleCells();
}

float TableView::placeOf(int index) const {
    float height = getContainerHeight();
    if (m_topDown) return height - m_edges[size_t(index) + 1];
    return height - m_edges.back() + m_edges[size_t(index)];
}

void TableView::showVisibleCells() {
    if (getCellCount() == 0 || !m_source) return;
    // What the view shows, counted along the rows.
    float height = getContainerHeight();
    float low = -m_inner->getPositionY(), high = low + getContentSize().height;
    float from = m_topDown ? height - high : low - (height - m_edges.back());
    float to = m_topDown ? height - low : high - (height - m_edges.back());
    // With ten rows of 100 and 0 to 300 in view this gives rows 0 to 3: a row that just touches
    // the far edge counts, too. Pulled past an end, the nearest row stays.
    auto rowAt = [this](float place) {
        auto edge = std::upper_bound(m_edges.begin(), m_edges.end(), place);
        return std::clamp(int(edge - m_edges.begin()) - 1, 0, getCellCount() - 1);
    };
    int first = rowAt(from), last = rowAt(to);

    // Backwards, since putAway() erases from m_shown, and before the loop below, so that the freed
    // cells can serve the new rows.
    for (size_t i = m_shown.size(); i-- > 0;)
        if (m_shown[i]->m_index < first || m_shown[i]->m_index > last) putAway(i);
    for (int i = first; i <= last && i < getCellCount(); ++i) {
        if (cellIfShown(i)) continue;
        Ref<TableCell> cell = m_source->cellAt(this, i);
        if (!cell) {
            log("The table \"%s\" got no cell for row %d", getName().c_str(), i);
            return;
        }
        cell->m_index = i;
        cell->setAnchorPoint({});
        cell->setPosition(0, placeOf(i));
        m_shown.push_back(cell);
        m_inner->addChild(cell);
    }
}

void TableView::putAway(size_t shown) {
    Ref<TableCell> cell = m_shown[shown];
    m_shown.erase(m_shown.begin() + long(shown));
    cell->stopAllActions();
    m_inner->removeChild(cell, false);  // what moves inside it goes on when it is shown again
    cell->reset();
    // Set after reset(), which can still ask for the old index.
    cell->m_index = -1;
    m_used.push_back(cell);
}

TableCell* TableView::dequeueCell() {
    if (m_used.empty()) return nullptr;
    Ref<TableCell> cell = m_used.back();
    m_used.pop_back();
    // m_used no longer holds the cell, so something else must until the table takes it.
    keepUntilFrameEnd(cell);
    return cell;
}

TableCell* TableView::cellIfShown(int index) const {
    for (const Ref<TableCell>& cell : m_shown)
        if (cell->m_index == index) return cell;
    return nullptr;
}

void TableView::setContentOffset(Vec2 offset) {
    m_inner->setPosition(offset);
    showVisibleCells();
}

void TableView::update(float dt) {
    ScrollView::update(dt);
    showVisibleCells();  // actions and scripts move the container, too
    if (m_toldPlace == m_inner->getPosition()) return;
    // Stored before the call: if the delegate moves the container itself, the next update reports
    // that as well.
    m_toldPlace = m_inner->getPosition();
    if (m_delegate) m_delegate->scrolled(this);
}

bool TableView::isDraggedBy(const Touch& touch) {
    return m_scrollEnabled && ScrollView::isDraggedBy(touch);
}

void TableView::onTapped() {
    if (isDragging() || !m_delegate) return;
    Vec2 finger = m_inner->toLocal(getTouchEndPosition());
    for (const Ref<TableCell>& cell : m_shown) {
        float low = placeOf(cell->m_index),
              height = m_edges[size_t(cell->m_index) + 1] - m_edges[size_t(cell->m_index)];
        // A point on the edge between two rows belongs to the upper one.
        if (finger.y < low || finger.y >= low + height) continue;
        // Held here because the delegate may reload the table, which empties m_shown and leaves
        // `cell` dangling.
        Ref<TableCell> touched = cell;
        m_delegate->cellTouched(this, touched);
        return;
    }
}

}  // namespace engine
