/*
 * Lists the descriptions of the preliminary matches from the league data, one row each, and fills
 * the list anew on opening and on each change event.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueLobbyHaiXuanWindow.h"

#include "state/HeroLeagueDataManager.h"

HeroLeagueLobbyHaiXuanWindow::HeroLeagueLobbyHaiXuanWindow() : LeaguePage("HeroLeagueLobbyHaiXuanWindow") {
    handle({
        {EventId::kShowLeagueAudition, Opens, [this] { showLog(); }},
        {EventId::kLeagueAuditionChanged, WhileOpen, [this] { showLog(); }},
        {EventId::kCloseLeagueAudition, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueLobbyHaiXuanWindow::onLoad() {
    LeaguePage::onLoad();
    m_log = GrowingList(TemplateList(*this, "ListView_14", {"LogText_template"}), GrowingList::kRarelyLong);
}

void HeroLeagueLobbyHaiXuanWindow::showLog() {
    const std::vector<StruHaiXuanItemData> matches = league().m_vecPreliminaries;
    // The lambda holds its own copy of the matches, so it depends neither on the local vector nor
    // on later changes in the manager.
    m_log.fill(int(matches.size()), [matches](const Form& row, int i) {
        row.setText("LogText_time", "");
        row.setText("LogText_Text", matches[size_t(i)].m_strDescription);
    });
}
