#pragma once

#include "engine/ListView.h"
#include "ui/Form.h"

// A list whose rows are copies of templates that stand in the layout:
//     m_mails = TemplateList(*this, "ListView_8", {"Image_9"});          // in onLoad
//     m_mails.fill(int(mails.size()), [&](const Form& row, int i) {      // whenever they have changed
//         row.setText("Label_12", mails[size_t(i)].title());
//         row.bindClick("Image_9", [this, i] { open(i); });
//     });
// Copies have the names of their template, so a row finds itself by it.
class TemplateList {
public:
    TemplateList() = default;
    // Takes the templates away and empties the list. Both are found in the window, where a plain scrolling
    // view will do for a list.
    TemplateList(const Form& window, const std::string& list, const std::vector<std::string>& templates);
    // Where templates have no name of their own, they are the first rows of the list.
    TemplateList(const Form& window, const std::string& list, int templates = 1);

    // A row for each number from 0 on, 300 at most: what a server may make longer is a GrowingList. The
    // player stays where he has scrolled to.
    void fill(int count, const std::function<void(const Form& row, int index)>& fillIn);
    // The same with several kinds of rows: for each one the number of its template.
    void fill(const std::vector<int>& templates,
              const std::function<void(const Form& row, int index)>& fillIn);
    // Or one by one.
    void clear();
    Form add(int whichTemplate = 0);

    int count() const { return m_list ? m_list->getItemCount() : 0; }
    Form row(int index) const { return Form(m_list ? m_list->getItem(index) : nullptr); }
    engine::ListView* list() const { return m_list; }  // null when the window has closed

private:
    friend class GrowingList;
    void fillAll(const std::vector<int>& templates,
                 const std::function<void(const Form& row, int index)>& fillIn);
    void shelve(const std::vector<engine::Ref<engine::Widget>>& templates);

    engine::Weak<engine::ListView> m_list;
    std::vector<engine::Weak<engine::Widget>> m_templates;
};
