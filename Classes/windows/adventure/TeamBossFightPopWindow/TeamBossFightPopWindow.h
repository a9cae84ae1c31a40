#pragma once

#include "ui/IWindow.h"
#include "windows/adventure/TeamBossFightPopWindow/BattlePointPages.h"
#include "windows/adventure/TeamBossFightPopWindow/RankingPages.h"
#include "windows/adventure/TeamBossFightPopWindow/RewardPages.h"

// Whatever the team boss has to say in a pop-up: each TeamBossPage is a panel of one layout, filled in by its
// family in this folder. Behind a fight's result come the rewards for scores that the player has reached with
// it, one after the other.
class TeamBossFightPopWindow : public IWindow {
public:
    TeamBossFightPopWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    struct Page {
        int number;  // a TeamBossPage
        const char* panel;
        void (*show)(TeamBossFightPopWindow& window, const Form& panel, int about);
    };
    static const Page kPages[];

    void showPage(int number, int about);
    void showBattleScore(const Form& panel);
    void showReachedScore(const Form& panel);
    void showBattlePointItems();
    void introduceTeam(const Form& panel);
    void endIntroduction();

    int m_page = 0;
    bool m_isIntroducing = false;
    RankingPages m_rankings;
    RewardPages m_rewards;
    BattlePointPages m_points;
};
