#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// The pop-up of the hero league, a page for each: how a finalist has fought, somebody's three line-ups, the
// scores of a group, the rules, what the ranks bring, and the exchange.
class HeroLeaguePopWindow : public IWindow {
public:
    HeroLeaguePopWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Page { NoPage, Matches, Teams, Scores, Rules, RankRewards, Exchange };

    void showPage();
    void showMatches();
    void showTeams();
    void showScores();
    void showExchange();
    void showCurrencies();

    int m_page = NoPage;
    int m_group = -1;  // whose scores
    TemplateList m_matches;
    TemplateList m_teams;
    TemplateList m_scores;
    TemplateList m_rewards;
    TemplateList m_offers;
};
