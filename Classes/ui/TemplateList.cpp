/*
 * Takes template rows out of a layout, keeps them on a hidden node inside the list and makes the
 * visible rows by cloning them. The constructors find or replace the list and shelve the
 * templates. fill limits the number of rows, and fillAll empties the list, has each clone filled
 * in and restores the scroll position. List and templates are held weakly, so once the window has
 * gone fill does nothing and add gives a loose row.
 */
#include "ui/TemplateList.h"

#include "engine/Log.h"

using namespace engine;

// More than one frame should make. A GrowingList has them all.
static constexpr size_t kMostRows = 300;

// Where the layout has a plain scrolling view, a list takes its place.
static ListView* findList(const Form& window, const std::string& name) {
    constexpr float kMargin = 10;
    auto* view = window.findIfThere<ListView>(name) ? nullptr : window.findIfThere<ScrollView>(name);
    if (!view) return window.find<ListView>(name);
    auto* list = ListView::create();
    list->copyAllFrom(view);
    list->setItemsMargin(kMargin);
    // The list is added at the view's depth before the view goes, since the parent is reached
    // through the view.
    view->getParent()->addChild(list, view->getLocalZ());
    view->removeFromParent();
    return list;
}

TemplateList::TemplateList(const Form& window, const std::string& list,
                           const std::vector<std::string>& templates)
    : m_list(findList(window, list)) {
    std::vector<Ref<Widget>> rows;
    for (const std::string& name : templates)
        rows.emplace_back(window.find(name));
    shelve(rows);
}

TemplateList::TemplateList(const Form& window, const std::string& list, int templates)
    : m_list(findList(window, list)) {
    std::vector<Ref<Widget>> rows;
    for (int i = 0; i < templates && i < m_list->getItemCount(); ++i)
        rows.emplace_back(m_list->getItem(i));
    if (int(rows.size()) < templates) log("%s has no row to copy", list.c_str());
    shelve(rows);
}

// They live hidden in the list, and end with it.
void TemplateList::shelve(const std::vector<Ref<Widget>>& templates) {
    Node* shelf = Node::create();
    shelf->setName(std::string(kShelf));
    shelf->setVisible(false);
    for (const Ref<Widget>& row : templates) {
        m_templates.push_back(row);
        // The caller's Ref keeps the row alive between its old parent and the shelf; m_templates
        // holds it only weakly.
        row->removeFromParent(false);
        shelf->addChild(row);
    }
    m_list->removeAllItems();
    // Added as a plain node and not as an item, so the shelf doesn't count as a row and clear
    // leaves the templates where they are.
    m_list->Node::addChild(shelf, 0);
}

void TemplateList::clear() {
    if (m_list) m_list->removeAllItems();
}

Form TemplateList::add(int whichTemplate) {
    Widget* model = whichTemplate >= 0 && whichTemplate < int(m_templates.size())
                        ? m_templates[size_t(whichTemplate)].get()
                        : nullptr;
    if (!m_list || !model) {
        log("A row without a list or a template");
        // The caller still gets a form to work on, but this row stands in no list.
        return Form(Widget::create());
    }
    Widget* row = model->clone();
    row->setVisible(true);
    m_list->pushBackItem(row);
    return Form(row);
}

void TemplateList::fill(int count, const std::function<void(const Form&, int)>& fillIn) {
    fill(std::vector<int>(size_t(std::max(count, 0)), 0), fillIn);
}

void TemplateList::fill(const std::vector<int>& templates,
                        const std::function<void(const Form&, int)>& fillIn) {
    if (templates.size() <= kMostRows) return fillAll(templates, fillIn);
    if (m_list) log("%s shows %zu of %zu rows", m_list->getName().c_str(), kMostRows, templates.size());
    fillAll({templates.begin(), templates.begin() + kMostRows}, fillIn);
}

void TemplateList::fillAll(const std::vector<int>& templates,
                           const std::function<void(const Form&, int)>& fillIn) {
    if (!m_list) return;
    auto hidden = [this] { return m_list->getInnerSize().height - m_list->getContentSize().height; };
    // The inner position is counted from the bottom, so the distance from the top is kept instead.
    // With 1000 of content in a view of 400, 600 are hidden, and position -500 is 100 from the
    // top. If the content grows to 1200, 800 are hidden and the new position is 100 - 800 = -700.
    float fromTop = m_list->getInnerPosition().y + hidden();
    float fromLeft = m_list->getInnerPosition().x;
    clear();
    for (size_t i = 0; i < templates.size(); ++i)
        fillIn(add(templates[i]), int(i));
    // Must come before hidden() is asked again, as the second answer has to be measured with the
    // new rows.
    m_list->refresh();
    m_list->setInnerPosition({fromLeft, fromTop - hidden()});
}
