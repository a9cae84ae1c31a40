/*
 * Shows example fighters under three tabs, two to a row, with a page counter. Choosing a tab
 * rebuilds the rows, while turning a page changes the counter and its two buttons. Neither touches
 * the other, so the page number stays when the tab changes.
 */
#include "windows/social/CorpsWarWindows/CorpsWarInforWindow.h"

#include "base/TextFormat.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "windows/social/CorpsWarWindows/CorpsWarTabs.h"

static constexpr int kTabs = 3, kRows = 4, kPages = 2;

CorpsWarInforWindow::CorpsWarInforWindow() : IWindow("CorpsWarInforWindow") {
    handle({
        {EventId::kShowCorpsWarLists, Opens},
        {EventId::kCloseCorpsWarLists, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsWarInforWindow::onLoad() {
    bindClick("back", [] { PushEvent(EventId::kCloseCorpsWarLists); });
    // Has to come before selectTab(), which clears and fills this list.
    m_rows = TemplateList(*this, "ListView_21");
    for (int tab = 0; tab < kTabs; ++tab)
        bindClick(warTab(tab), [this, tab] { selectTab(tab); });
    bindClick("Button_34", [this] { turnPage(m_page - 1); });
    bindClick("Button_35", [this] { turnPage(m_page + 1); });
    selectTab(0);
    turnPage(1);
}

void CorpsWarInforWindow::selectTab(int tab) {
    showWarTab(*this, kTabs, tab);
    for (int i = 0; i < kTabs; ++i)
        part(warTab(i)).setTextColor(
            "Label_9", i == tab ? engine::Color3B(166, 254, 239) : engine::Color3B(11, 168, 211));
    // Emptied and taken back to the top, so that the rows and the scroll position of the former
    // tab do not carry over.
    m_rows.clear();
    m_rows.list()->jumpToTop();
    m_rows.fill(kRows, [tab](const Form& row, int i) {
        for (int half : {0, 1}) {
            const Form fighter = row.part("item_" + std::to_string(half));
            // Each tab has eight examples of its own, four rows of two. Tab 1, row 2, half 1 takes
            // number 8 + 4 + 1 = 13, and the last of tab 2 is 23.
            const WarExample example = warExample(tab * kRows * 2 + i * 2 + half);
            getHeroIcon(fighter.find("icon"), example.role, example.level, 3);
            fighter.setText("Label_27", example.name);
            fighter.part("Label_28_0").setText("value", example.level);
            fighter.part("Label_28_1").setText("value", example.power);
            fighter.part("Label_28_2").setText("value", example.corps);
        }
    });
}

// The list is the same on every page.
void CorpsWarInforWindow::turnPage(int page) {
    // The buttons pass the next number unchecked, and the range is kept here: 0 becomes 1, and 3
    // becomes 2.
    m_page = std::clamp(page, 1, kPages);
    setShown("Button_34", m_page > 1);
    setShown("Button_35", m_page < kPages);
    setText("Label_37", formatText("%d/%d", m_page, kPages));
}
