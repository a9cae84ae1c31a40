#pragma once

#include <vector>

#include "logic/fighters/FighterObject.h"
#include "logic/frame/SceneLogic.h"

// The referee of the battles beside the story, by the rules of the mode's row. He looks for a victory first:
// who wins with his last breath has won. A mode says how each end is shown.
class ModeSceneLogic : public SceneLogic {
public:
    using SceneLogic::SceneLogic;

    void Tick(float dt) override;
    void DeadCallFun(int64_t fighterId) override;  // somebody whom nobody knows gets a line in the log
    float getLeftTime() const override;

    // Each mode ends the fight in its own way: see end().
    virtual void fightWin(int how) = 0;
    virtual void fightFailed(int how) = 0;
    void giveUp() override;  // the player leaves in the middle of it

protected:
    virtual bool winCondition() const;  // nobody of the other side is left
    virtual bool failedCondition() const;
    virtual void battleFinish(bool won) {}
    virtual void sendResult(bool won);  // the report, after the last poses

    // The arguments are those of BaseScene::FightEnd. Which end it is goes to battleFinish and sendResult.
    void end(bool won, int64_t fighterId, int result, bool slowMotion);

    void isFighterCanBeEnd();  // ends the fight when it is decided
    static std::vector<FighterObject*> aliveOf(FighterObject::eFighterCamp camp);
    bool isPartyGone() const;  // nobody lives on the player's side but the base and its main buildings
};
