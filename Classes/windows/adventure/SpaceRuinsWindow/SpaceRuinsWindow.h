#pragma once

#include <vector>

#include "state/RivalHeroes.h"
#include "ui/IWindow.h"
#include "windows/adventure/SpaceRuinsWindow/RuinsChest.h"

// The space ruins: floor below floor, each guarded by another player's heroes. The player's own keep their
// wounds from one fight to the next. With tickets he sweeps through floors that he knows.
class SpaceRuinsWindow : public IWindow {
public:
    SpaceRuinsWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum StageState { NewStage = 1, Beaten = 2, Rewarded = 3 };

    // --- The floor ---
    void update();
    void showTitle();
    void showLayerTip(int place);
    void showNewStage();
    void showBeatenStage();
    void needNext();
    void showAllPassed();
    void enterNextStage();
    void showRewardPreview();
    void showRedDots();
    void setChallenge(bool possible);

    // --- Its guards ---
    void showEnemies(bool leaving);
    void showEnemiesOneByOne(size_t next);
    void showEnemy(size_t place, bool leaving);
    void hideEnemies();

    // --- What the player does ---
    void challenge();
    void checkFormation();
    void reset();
    void showSweep();
    void bindArrow(const std::string& name, int step);
    void moveSweepTarget(int step);
    void sweep();
    void leave();

    RuinsChest m_chest;
    int m_nSweepTarget = 0;
    engine::Weak<engine::Node> m_pChallengeEffect;
};
