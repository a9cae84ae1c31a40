#pragma once

#include <vector>

#include "logic/fighters/FighterObject.h"
#include "logic/frame/SceneLogic.h"

// The referee of the battles beside the story. He looks for a victory first: who wins with his last breath
// has won. A mode says when the player has lost, how each end is shown, and what is reported.
class ModeSceneLogic : public SceneLogic {
public:
    using SceneLogic::SceneLogic;

    void Tick(float dt) override;
    void DeadCallFun(int64_t fighterId) override;  // somebody whom nobody knows gets a line in the log

    // Each mode ends the fight in its own way: see end().
    virtual void fightWin(int how) = 0;
    virtual void fightFailed(int how) = 0;
    virtual void giveUp() { fightFailed(1); }  // the player leaves in the middle of it

protected:
    static constexpr float kTimeLimit = 90;  // seconds, of the modes that have one

    virtual bool winCondition() const;  // nobody of the other side is left
    virtual bool failedCondition() const = 0;
    virtual void battleFinish(bool won) {}
    virtual void sendResult(bool won) = 0;  // the report, after the last poses

    // The arguments are those of BaseScene::FightEnd. Which end it is goes to battleFinish and sendResult.
    void end(bool won, int64_t fighterId, int result, bool slowMotion);

    void isFighterCanBeEnd();  // ends the fight when it is decided
    static std::vector<FighterObject*> aliveOf(FighterObject::eFighterCamp camp);
    bool isPartyGone() const;  // nobody lives on the player's side but the base and its main buildings
};
