/*
 * Keeps rows in order and places them one behind the other inside the scrolled inner node. Each
 * row is both a child of m_inner and an entry in m_items, which alone decides the order. Changes
 * to rows, margin or size only set m_stale; the next update() or visit() then lays everything out
 * once through refresh().
 */
#include "engine/ListView.h"

#include "engine/Log.h"

namespace engine {

// Rows may show something beside themselves, such as a badge on a corner.
static constexpr float kOverhang = 100;

void ListView::addChild(Node* child, int z) {
    auto* item = dynamic_cast<Widget*>(child);
    if (!item) {
        ScrollView::addChild(child, z);
        return;
    }
    item->setLocalZ(z);
    pushBackItem(item);
}

void ListView::pushBackItem(Widget* item) {
    insertItem(item, getItemCount());
}

void ListView::insertItem(Widget* item, int index) {
    if (!item) {
        log("\"%s\": no row to add", getName().c_str());
        return;
    }
    // Holds the row while it has no parent. Its actions and schedules survive the move, as nothing
    // is cleaned up.
    Ref<Widget> kept = item;
    item->removeFromParent(false);
    m_inner->addChild(item, item->getLocalZ());
    // The count is taken after the removal: when the last of three rows is pushed back again,
    // index 3 becomes 2.
    m_items.insert(m_items.begin() + std::clamp(index, 0, getItemCount()), kept);
    m_stale = true;
}

void ListView::removeItem(int index) {
    // The entry in m_items goes in onInnerChildRemoved(). An index beyond the ends gives null,
    // which Node::removeChild() ignores.
    m_inner->removeChild(getItem(index));
}

void ListView::removeLastItem() {
    removeItem(getItemCount() - 1);
}

void ListView::removeAllItems() {
    std::vector<Ref<Widget>> items;
    // With m_items emptied first, onInnerChildRemoved() finds nothing to erase and the loop's own
    // list stays whole.
    items.swap(m_items);
    for (const Ref<Widget>& item : items)
        m_inner->removeChild(item);
    m_stale = true;
}

Widget* ListView::getItem(int index) const {
    return index >= 0 && index < getItemCount() ? m_items[size_t(index)].get() : nullptr;
}

int ListView::getIndex(const Widget* item) const {
    auto place = std::find(m_items.begin(), m_items.end(), item);
    return place == m_items.end() ? -1 : int(place - m_items.begin());
}

void ListView::setItemsMargin(float margin) {
    m_margin = margin;
    m_stale = true;
}

Widget* ListView::pushBackDefaultItem() {
    Widget* item = m_model ? m_model->clone() : nullptr;
    if (!item) {
        log("\"%s\" has no model for its rows", getName().c_str());
        return nullptr;
    }
    item->setVisible(true);
    pushBackItem(item);
    return item;
}

void ListView::onInnerChildRemoved(Node* child) {
    auto place = std::find(m_items.begin(), m_items.end(), child);
    if (place == m_items.end()) return;
    m_items.erase(place);
    m_stale = true;
}

void ListView::setContentSize(Size size) {
    ScrollView::setContentSize(size);
    m_stale = true;
}

void ListView::arrange() {
    bool upright = getDirection() != Direction::Horizontal;
    // Margins lie only between rows. Without the check for an empty list, size() - 1 would wrap
    // around to a huge number.
    float length = m_items.empty() ? 0 : m_margin * float(m_items.size() - 1);
    for (const Ref<Widget>& item : m_items) {
        Size size = item->getContentSize();
        length += upright ? size.height : size.width;
    }
    m_inner->setContentSize(upright ? Size(0, length) : Size(length, 0));
    // The height is read back, since the inner node may settle on another than `length`. Rows hang
    // from the top: heights 50 and 30 with margin 10 in an inner height of 90 put the lower edges
    // at 40 and 0.
    float at = upright ? m_inner->getContentSize().height : 0;
    for (const Ref<Widget>& item : m_items) {
        Size size = item->getContentSize();
        Vec2 place = item->getAnchorPointInPoints();
        if (upright) {
            at -= size.height;
            place.y += at;
            at -= m_margin;
        } else {
            place.x += at;
            at += size.width + m_margin;
        }
        // setPosition() marks the row's whole subtree dirty, so rows that stay put are spared.
        if (place != item->getPosition()) item->setPosition(place);
    }
}

void ListView::arrangeIfNeeded() {
    // Rows may still grow in this frame: refresh() does it again.
    if (m_stale) arrange();
}

void ListView::refresh() {
    arrange();
    m_stale = false;
}

void ListView::update(float dt) {
    if (m_stale) refresh();
    ScrollView::update(dt);
}

void ListView::visit(Renderer& renderer) {
    // Catches changes made after update(), or while the list is paused. A hidden list stays stale
    // until it is shown.
    if (m_stale && isVisible()) refresh();
    ScrollView::visit(renderer);
}

bool ListView::mayBeSeen(const Node* child) const {
    Size view = getContentSize(), size = child->getContentSize();
    // The child's lower-left corner in the list's space, without regard to scale or rotation. In a
    // view 300 high, a row 80 high passes while its corner lies between -180 and 400.
    Vec2 corner = m_inner->getPosition() + child->getPosition() - child->getAnchorPointInPoints();
    return corner.x < view.width + kOverhang && corner.x + size.width > -kOverhang &&
           corner.y < view.height + kOverhang && corner.y + size.height > -kOverhang;
}

void ListView::copySpecialFrom(const Widget* other) {
    if (auto* list = dynamic_cast<const ListView*>(other)) {
        m_margin = list->m_margin;
        m_model = list->m_model;
    }
    ScrollView::copySpecialFrom(other);
}

}  // namespace engine
