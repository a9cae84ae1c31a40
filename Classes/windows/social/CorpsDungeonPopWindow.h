#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// The lists of the corps dungeon, a page for each: which corps have cleared a stage, who has hurt its boss
// most, what members have won on the way, the rules, and what the ranks bring.
class CorpsDungeonPopWindow : public IWindow {
public:
    CorpsDungeonPopWindow();

protected:
    void onLoad() override;

private:
    enum Page { ClearedBy, Damage, Records, Rules, RankRewards, Count };

    void updateBoard();
    void showClears();
    void showDamage();
    void showRecords();

    int m_page = ClearedBy;
    GrowingList m_ranking;
    GrowingList m_records;
    TemplateList m_rewards;
};
