#pragma once

#include "ui/GrowingList.h"

struct GoodsItem;

// What the period pays: for places in the team and on the server, for points, and for victories in a row. And
// the rules.
class RewardPages {
public:
    void load(const Form& window);

    void showTeamRanks(const Form& panel);
    void showScores(const Form& panel);
    void showScoreRanks(const Form& panel);
    void showVictories();
    void showRules(const Form& panel);

private:
    TemplateList m_teamRanks;
    GrowingList m_scores;
    TemplateList m_scoreRanks;
    TemplateList m_victories;
};
