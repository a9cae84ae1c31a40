/*
 * Opens a list of choices under a button and lets its rows drop in one by one. A click makes a new
 * list, sets it up and calls reloadData(), which measures the rows and parks them above the view;
 * the scheduled dropNext() then releases them from the lowest up. A second click, a touch that
 * reaches the box's own listener, or a call from the owner removes the list again.
 */
#include "ui/Dropdownbox.h"

#include "engine/Actions.h"
#include "ui/Form.h"

using namespace engine;

// The list

bool ComboTableView::init(TableSource* source, Size size) {
    m_rows = source;
    return TableView::init(source, size);
}

void ComboTableView::reloadData(float) {
    TableView::reloadData();
    m_next = -1;
    m_height = 0;
    // Ends at the first row that is not shown, with m_next on the lowest shown row and m_height
    // the sum of all of them.
    while (TableCell* cell = cellIfShown(m_next + 1)) {
        ++m_next;
        m_height += m_rows->cellSize(this, m_next).height;
        cell->setPosition(0, getContainerHeight());  // above what can be seen
    }
    m_ready = false;
    schedule("drop", [this](float) { dropNext(); });
}

void ComboTableView::dropNext() {
    // A list without rows gets here on the first run and is unlocked at once.
    if (m_next < 0) {
        unschedule("drop");
        m_ready = true;
        return;
    }
    TableCell* cell = cellIfShown(m_next);
    if (!cell) return;
    // With three rows of 40 in a container 200 high, m_height starts at 120: row 2 lands at 80,
    // row 1 at 120 and row 0 at 160.
    cell->runAction(easeBackOut(engine::moveTo(0.3f, {0, getContainerHeight() - m_height})));
    m_height -= m_rows->cellSize(this, m_next).height;
    --m_next;
}

Node::TouchAnswer ComboTableView::onTouchBegan(const Touch& touch) {
    return m_ready ? TableView::onTouchBegan(touch) : TouchAnswer::Ignore;
}

bool ComboTableView::letsTouchThrough(Vec2 worldPoint) const {
    return m_ready && TableView::letsTouchThrough(worldPoint);
}

// The box

bool Dropdownbox::init(TableSource* source, TableDelegate* delegate, Size listSize,
                       const std::string& normalImage, const std::string& selectedImage,
                       const std::string& contentImage) {
    m_source = source;
    m_delegate = delegate;
    m_listSize = listSize;
    m_button = Button::create(normalImage, selectedImage);
    m_button->setName("Dropdownbox");
    m_button->setAnchorPoint({});
    bindClick(m_button, [this] { OnMenuClick(); });
    addChild(m_button);
    setContent(contentImage);

    auto* touch = TouchListener::create();
    touch->began = [this](const Touch&) {
        closeDropdownBox();  // button and list keep their touches to themselves
        return false;
    };
    addTouchListener(touch);
    return true;
}

void Dropdownbox::setContent(const std::string& image) {
    if (m_content) m_content->removeFromParent();
    m_content = Sprite::create(image);
    if (!m_content) return;
    m_content->setAnchorPoint({});
    addChild(m_content);
}

void Dropdownbox::OnMenuClick() {
    if (isOpen()) {
        closeDropdownBox();
        return;
    }
    if (!m_touchAllowed) return;
    m_list = ComboTableView::create(m_source, m_listSize);
    m_list->setDelegate(m_delegate);
    m_list->setTopDown(true);
    m_list->setPosition(0, -m_listSize.height);
    addChild(m_list, 1);
    // Comes last, since it places the rows of a list that is already set up.
    m_list->reloadData(0.01f);
}

void Dropdownbox::closeDropdownBox() {
    if (!m_list) return;
    m_list->removeFromParent();
    m_list = nullptr;
}
