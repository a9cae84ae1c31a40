#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// Who leads in a war: the corps, their fighters, those of the own corps, and what it brings.
class CorpsWarRankWindow : public IWindow {
public:
    CorpsWarRankWindow();

protected:
    void onLoad() override;

private:
    void selectTab(int tab);

    TemplateList m_corps;
    GrowingList m_fighters;
};
