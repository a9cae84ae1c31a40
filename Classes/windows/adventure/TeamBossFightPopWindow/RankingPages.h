#pragma once

#include "ui/GrowingList.h"

// Who stands where: the server's ranking by points, page by page, and the members of a team.
class RankingPages {
public:
    void load(const Form& window);
    void showScores(const Form& panel);
    void showTeam(const Form& panel, int camp);  // 1 the player's own, 2 the other

private:
    void lookAtMyself();

    TemplateList m_scores;
    GrowingList m_members;
    bool m_looksAtMe = false;  // the page was asked for because he stands on it
};
