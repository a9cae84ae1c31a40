#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// What can be known about a war, in three lists with two fighters in a row.
class CorpsWarInforWindow : public IWindow {
public:
    CorpsWarInforWindow();

protected:
    void onLoad() override;

private:
    void selectTab(int tab);
    void turnPage(int page);

    TemplateList m_rows;
    int m_page = 1;
};
