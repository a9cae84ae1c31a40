/*
 * Lays out spars in a scrolling view and addresses them by index. load() measures the layout, and
 * show() then takes the ids, brings the number of cells in line, refills them and arranges them.
 * m_spars and m_cells run in parallel after that, so an index from a tap fits both. Marks, the
 * chosen frame and the shade are tagged children of a cell, which is why they vanish with each
 * show() and have to be set again.
 */
#include "windows/hero/SparGrid.h"

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

namespace {

constexpr int kColumns = 4;
constexpr int kMarkTag = 684, kChosenTag = 998, kShadeTag = 999;
constexpr int kMarkOrder = 10;

void setPicture(Node* cell, const char* frame, int tag, bool isShown) {
    // The tag tells whether the picture is there already, so repeated calls neither stack it nor
    // fail when there is none to remove.
    if (!isShown) return cell->removeChildByTag(tag);
    if (cell->getChildByTag(tag)) return;
    Sprite* picture = Sprite::createWithFrame(frame);
    if (!picture) return;
    picture->setPosition(cell->getMiddle());
    cell->addChild(picture, 2, tag);
}

}  // namespace

void SparGrid::load(const Form& window, std::function<void(int)> onTap, Find find, float rowsInView) {
    m_rowsInView = rowsInView;
    m_onTap = std::move(onTap);
    m_find = std::move(find);
    m_view = window.find<ScrollView>("herospar/item/list");
    m_origin = window.find("herospar/item/origin")->getPosition();
    // The layout's markers give the steps: one cell to the right, one cell down. y grows upwards,
    // so the row's step is taken as origin minus down and comes out positive.
    m_column = window.find("herospar/item/right")->getPosition().x - m_origin.x;
    m_row = m_origin.y - window.find("herospar/item/down")->getPosition().y;
    // Read before arrange() changes the inner size, since later heights are all reckoned from this
    // one.
    m_height = m_view->getInnerSize().height;
}

void SparGrid::unload() {
    m_onTap = nullptr;
    m_spars.clear();
    m_cells.clear();
}

const HeroSparInstanceData* SparGrid::sparAt(int index) const {
    if (index < 0 || index >= count()) return nullptr;
    return m_find(m_spars[size_t(index)]);
}

Widget* SparGrid::cellAt(int index) const {
    return index >= 0 && index < int(m_cells.size()) ? m_cells[size_t(index)].get() : nullptr;
}

// The cells

void SparGrid::show(const std::vector<int64_t>& spars) {
    if (!m_view) return;
    m_spars = spars;
    // Cells are kept and only the difference is added or removed, always at the end. So a cell's
    // index, fixed in its tag and its click, stays right.
    while (int(m_cells.size()) < count())
        addCell();
    while (int(m_cells.size()) > count()) {
        if (m_cells.back()) m_cells.back()->removeFromParent();
        m_cells.pop_back();
    }
    for (int i = 0; i < count(); ++i) {
        Widget* cell = cellAt(i);
        // Takes the old icon and all marks away. Touch is switched on again below because
        // setLocked() may have switched it off for the spar that was here before.
        cell->removeAllChildren();
        cell->setTouchEnabled(true);
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(sparAt(i));
        icon->setPosition(cell->getMiddle());
        cell->addChild(icon);
    }
    arrange();
}

void SparGrid::addCell() {
    // The size before adding is the new cell's index. The tap handler is copied into the click, so
    // load() has to have set it by now.
    const int index = int(m_cells.size());
    auto* cell = Button::create("herospar_dikuang_03.png", "", "", TextureSource::Frame);
    cell->setName("spar");
    cell->setTag(index);
    cell->setOpacity(0);  // the icon has a picture of its own behind it
    // The window may fill the grid anew meanwhile, or close.
    ::bindClick(cell, [onTap = m_onTap, index] { onTap(index); });
    m_view->addChild(cell);
    m_cells.emplace_back(cell);
}

// From the top down: content that is longer than the layout's moves the first row up.
void SparGrid::arrange() {
    // Rounded up: 9 spars need 3 rows.
    const int rows = (count() + kColumns - 1) / kColumns;
    // With fewer rows than fit, 3 are counted however few there are, so the content doesn't shrink
    // further for one row or none.
    const float counted = float(rows) < m_rowsInView ? 3 : float(rows);
    const float height = float(int(m_height + (counted - m_rowsInView) * m_row));
    // If the layout has 400 with rows of 100 and room for 3.3, 5 rows make the content 570 high
    // and lift the first row by 170. Content shorter than the layout's gives no lift, and the
    // first row stays at the origin.
    const float lift = std::max(height - m_height, 0.0f);
    m_view->setInnerSize({m_view->getInnerSize().width, height});
    for (int i = 0; i < count(); ++i)
        cellAt(i)->setPosition(m_origin +
                               Vec2(m_column * float(i % kColumns), lift - m_row * float(i / kColumns)));
}

// Scrolling

void SparGrid::jumpToTop() const {
    if (m_view) m_view->jumpToTop();
}

void SparGrid::scrollTo(int index) const {
    constexpr float kHalf = 42;  // of a cell
    constexpr float kSeconds = 0.21f;
    const Widget* cell = cellAt(index);
    if (!cell || !m_view) return;
    // The cell's height within the visible part: its place in the content plus how far the content
    // is shifted. At least 42 must be free above and below for it to count as in view.
    const int y = int(cell->getPosition().y + m_view->getInnerPosition().y);
    if (y - kHalf > 0 && y + kHalf < m_view->getContentSize().height) return;
    const float hidden = float((count() + kColumns - 1) / kColumns) - m_rowsInView;
    // Nothing is hidden, so there is nowhere to scroll, and the division below would fail at zero.
    if (hidden <= 0.000001f) return;
    // The row's share of the hidden rows. With 20 spars and room for 3.3 rows, 1.7 are hidden: row
    // 1 gives about 59 percent, and row 3 gives 176, cut to 100.
    const float percent = float(index / kColumns) * 100 / hidden;
    m_view->scrollToPercent(std::clamp(percent, 0.0f, 100.0f), kSeconds, false);
}

// Marks

void SparGrid::setMark(int index, Mark mark) const {
    Widget* cell = cellAt(index);
    if (!cell) return;
    // Removed first even when another mark follows, as the two kinds share a tag but not a
    // picture.
    cell->removeChildByTag(kMarkTag);
    if (mark == Mark::None) return;
    Sprite* picture =
        Sprite::create(mark == Mark::BetterQuality ? "ql_resource/image/common/tisheng_pinzhi.png"
                                                   : "ql_resource/image/common/tisheng_zhanli.png");
    if (!picture) return;
    picture->setPosition(cell->getContentSize().width - 10, cell->getContentSize().height - 35);
    cell->addChild(picture, kMarkOrder, kMarkTag);
}

void SparGrid::setChosen(int index, bool isChosen) const {
    if (Widget* cell = cellAt(index)) setPicture(cell, "herospar_spar_select.png", kChosenTag, isChosen);
}

void SparGrid::setLocked(int index, bool isLocked) const {
    Widget* cell = cellAt(index);
    if (!cell) return;
    // Set in both directions, so unlocking restores touch as well as removing the shade.
    cell->setTouchEnabled(!isLocked);
    setPicture(cell, "herospar_spar_mask.png", kShadeTag, isLocked);
}
