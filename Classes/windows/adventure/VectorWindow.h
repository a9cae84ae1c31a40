#pragma once

#include "logic/scenes/BattleModes.h"
#include "tables/GoodsItem.h"
#include "ui/DynamicLabel.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// A battle is won: the heroes who fought and what they have done, what it has brought, and whatever else the
// mode has to tell. Team and world bosses show it in any case. Before the player can go, new heroes present
// themselves, a new level is celebrated and the stage's own rewards are shown.
class VectorWindow : public IWindow {
public:
    VectorWindow();

protected:
    void onLoad() override;
    void onClose() override { m_rewards.clear(); }

private:
    bool isJourney() const { return m_mode.isStory && !m_bGoldTrial; }

    void takeRewards();
    void playVictory();
    void playJourneyVictory();
    void flyHeroesIn();
    void flyRewardsIn();
    void countUp();
    void arrive();

    void showHeroes();
    void showRewardList(const char* list);
    void showJourney();
    void showOther();  // the page of modes without a list of rewards
    void showArena();
    void showBoss(const char* panel);
    void showGoldTrial();

    // What follows, one after the other.
    void showNewHeroes();
    void showLevelUp();
    void showStageReward();
    void showJourneyReward();
    void showCumulativeReward();
    void letHimGo();

    void leave();

    BattleMode m_mode;
    BattleMode::Outcome m_outcome;
    bool m_bGoldTrial = false;
    int m_nHeroes = 0;
    int64_t m_llHeroExp = 0;
    int64_t m_llGold = 0;
    int m_nSeconds = 0;
    std::vector<GoodsItem> m_rewards;
    TemplateList m_list;
    TemplateList m_dungeonList;
    engine::Weak<DynamicLabel> m_pGold;  // both count up in the story only
    engine::Weak<DynamicLabel> m_pTime;
    int m_nToArrive = 0;  // heroes and rewards: 2, 1, 0
};
