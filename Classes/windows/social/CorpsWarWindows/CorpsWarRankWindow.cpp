/*
 * Shows four tabs of a war's ranking, filled with examples. Every change goes through selectTab(),
 * which marks the tab, shows its page, empties both lists and fills the one that the tab needs, if
 * any. onLoad() has to set up the lists before it selects the first tab. Both fighter tabs show
 * the same rows.
 */
#include "windows/social/CorpsWarWindows/CorpsWarRankWindow.h"

#include "state/Texts.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "windows/social/CorpsWarWindows/CorpsWarTabs.h"

namespace {

// kTabs stands last and so gives the number of tabs. A new tab belongs before it, with its page at
// the same place in kPages.
enum Tab { Corps, AllFighters, OwnFighters, Rewards, kTabs };
constexpr int kCorpsRows = 3, kFighterRows = 50;

// By tab, with the list that stands in each: fighters share a page, and rewards have none yet.
const std::string kPages[kTabs] = {"Image_26", "Image_26_1", "Image_26_1", "Image_26_0"};

void fillInCorps(const Form& row, int index) {
    const WarExample example = warExample(index);
    // Examples count from 0 but ranks from 1, so index 0 is shown as 1.
    row.setText("BitmapLabel_24", index + 1);
    showBadge(row.find("badge"), index + 1);
    row.setText("name", example.corps);
    row.setText("value_0", example.level);
    row.setText("value_1", example.power);
    row.setText("value_2", clockText(example.seconds));
}

void fillInFighter(const Form& row, int index) {
    const WarExample example = warExample(index);
    row.setText("BitmapLabel_24", index + 1);
    getHeroIcon(row.find("Panel_197"), example.role, example.level, 3);
    row.setText("name", example.name);
    row.setText("value_0", example.corps);
    row.setText("value_1", example.power);
}

}  // namespace

CorpsWarRankWindow::CorpsWarRankWindow() : IWindow("CorpsWarRankWindow") {
    handle({
        {EventId::kShowCorpsWarRanking, Opens},
        {EventId::kCloseCorpsWarRanking, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsWarRankWindow::onLoad() {
    bindClick("back", [] { PushEvent(EventId::kCloseCorpsWarRanking); });
    m_corps = TemplateList(*this, "ListView_21");
    m_fighters = GrowingList(TemplateList(*this, "ListView_21_1"), {5, 3, 2});
    for (int tab = 0; tab < kTabs; ++tab)
        part(warTab(tab)).bindClick("Button_122", [this, tab] { selectTab(tab); });
    selectTab(Corps);
}

void CorpsWarRankWindow::selectTab(int tab) {
    showWarTab(*this, kTabs, tab);
    // The button of the chosen tab is the one that is not bright.
    for (int i = 0; i < kTabs; ++i)
        part(warTab(i)).find("Button_122")->setBright(i != tab);
    // Compares names, not positions, because the fighters' page stands in the array twice. By
    // position, the second pass would hide the page again that the first had just shown for
    // AllFighters.
    for (const std::string& page : kPages)
        setShown(page, page == kPages[tab]);
    // Both are emptied, not just the one to be filled, so the rewards tab leaves no rows behind in
    // either.
    m_corps.clear();
    m_fighters.clear();
    if (tab == Corps) m_corps.fill(kCorpsRows, fillInCorps);
    if (tab == AllFighters || tab == OwnFighters) m_fighters.fill(kFighterRows, fillInFighter);
}
