#pragma once

#include "ui/IWindow.h"
#include "windows/social/CorpsBroadWindow/CorpsApplicantsPage.h"
#include "windows/social/CorpsBroadWindow/CorpsLogPage.h"
#include "windows/social/CorpsBroadWindow/CorpsMembersPage.h"
#include "windows/social/CorpsBroadWindow/CorpsRankingPage.h"

// The hall of the player's corps: who belongs to it, who wants to, how it stands among the others, and what
// has happened. The server is asked whenever a tab is touched, and its reply shows the page.
class CorpsBroadWindow : public IWindow {
public:
    CorpsBroadWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum Tab { Members, Applicants, Ranking, Log, Count };

    void showPage(int tab);
    void ask(int tab);
    void light(int chosen);
    void UpdateTab();

    int m_tab = Members;
    int m_shownChange = 0;  // of the members
    CorpsMembersPage m_members;
    CorpsApplicantsPage m_applicants;
    CorpsRankingPage m_ranking;
    CorpsLogPage m_log;
};
