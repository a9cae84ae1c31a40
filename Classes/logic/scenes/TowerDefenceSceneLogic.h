#pragma once

#include "logic/scenes/ModeSceneLogic.h"

class TowerDefenceScene;

// The referee of a wave. The player has lost when his base has fallen or none of his heroes stands; the
// report says how everybody has come out of it.
class TowerDefenceSceneLogic : public ModeSceneLogic {
public:
    explicit TowerDefenceSceneLogic(TowerDefenceScene& scene);

    void fightWin(int how) override { end(true, -1, 0, false); }
    void fightFailed(int how) override { end(false, -1, 1, false); }
    void giveUp() override;  // asks the server, whose reply ends the run

protected:
    bool winCondition() const override;
    bool failedCondition() const override;
    void sendResult(bool won) override;

private:
    const TowerDefenceScene& m_scene;
};
