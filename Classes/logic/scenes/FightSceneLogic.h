#pragma once

#include <vector>

#include "logic/frame/SceneLogic.h"

class FightScene;
struct JourneySingleData;

// The referee of the story's battles. The stage says when the player has won and when he has lost; he gets up
// to three stars: for winning, for losing nobody, and for being quick.
class FightSceneLogic : public SceneLogic {
public:
    explicit FightSceneLogic(FightScene& scene);

    void Tick(float dt) override;
    void DeadCallFun(int64_t fighterId) override;
    float getLeftTime() const override;
    void giveUp() override { fightFailed(); }
    void skip() override { fightWin(1); }

    bool getWinConditionStar(int which) const;  // 1 to 3: as things stand
    int getWinStar() const { return m_nWinStar; }
    void fightWin(int how);  // 0 fought, 1 skipped
    void fightFailed();      // also when the player gives up

    // Those whose death costs a star. In an awakening challenge the main hero fights alone.
    bool isOnFormation(int64_t heroId) const;

    // Agreed with callers elsewhere
    const std::vector<int>& getWinStarType() const { return m_vecWinStarType; }

protected:
    virtual void isFighterCanBeEnd();
    bool winCondition() const;

private:
    bool isFirstWinConditionHasGet() const;
    bool failedCondition() const;
    bool failedAddCondition() const;
    void calcWinStar();
    void sendResult(bool won) const;

    FightScene& m_fightScene;
    const JourneySingleData* m_pStage;
    int m_nWinStar = 0;
    int m_nOwnDieNum = 0;
    int m_nEnemyDieNum = 0;
    int64_t m_nLastDeadId = 0;
    std::vector<int> m_vecWinStarType;
};
