#pragma once

#include <string>

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

struct CorpsData;

// For who belongs to no corps yet: the list of all of them to apply to, a search by name or number, and the
// way to found one.
class CorpsListWindow : public IWindow {
public:
    CorpsListWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void UpdateList();
    void chooseTab(bool isSearching);
    void showRows(const Form& panel, TemplateList& list);
    void fillIn(const Form& row, const CorpsData& corps);
    void search();
    void askForFound(int page) const;

    TemplateList m_all;
    TemplateList m_found;
    bool m_isSearching = false;
    bool m_hasSearched = false;  // since the tab was opened
    std::string m_name;          // what was searched for last
    int m_number = 0;
};
