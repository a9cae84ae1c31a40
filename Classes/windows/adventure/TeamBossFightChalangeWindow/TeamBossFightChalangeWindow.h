#pragma once

#include <vector>

#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/adventure/TeamBossFightChalangeWindow/ChalangeBossItem.h"
#include "windows/adventure/TeamBossLabels.h"

// The board of the team boss, on which both teams hunt: a card for each boss, the player's battle points to
// fight them with, and what his next score brings. Others come by themselves after a while, or for diamonds.
class TeamBossFightChalangeWindow : public IWindow {
public:
    TeamBossFightChalangeWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void onBoardChanged();
    void updateBossList();
    ChalangeBossItem* itemOf(int battleId);  // null when that one has gone
    void updateDpsRankList();
    void closeRanking(int battleId);
    void showNextReward();
    void showRefresh();
    void askForBoard();
    void askForMatch();
    void startBattle();

    TeamBossHeader m_header;
    TemplateList m_bosses;
    std::vector<ChalangeBossItem> m_items;
    bool m_hasAskedForBoard = false;
};
