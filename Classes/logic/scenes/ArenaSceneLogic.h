#pragma once

#include "logic/scenes/ModeSceneLogic.h"

// The referee of all fights of an ArenaScene. Time runs out after 90 seconds, and the player has lost then;
// only in the mirror space they fight to the end.
class ArenaSceneLogic : public ModeSceneLogic {
public:
    explicit ArenaSceneLogic(BaseScene& scene) : ModeSceneLogic(&scene) {}

    float getLeftTime() const override;
    void DeadCallFun(int64_t fighterId) override { m_llLastDeadId = fighterId; }
    void fightWin(int how) override { end(true, m_llLastDeadId, 0, true); }
    void fightFailed(int how) override { end(false, m_llLastDeadId, 1, false); }
    void giveUp() override;

protected:
    bool failedCondition() const override;
    void battleFinish(bool won) override;
    void sendResult(bool won) override;

private:
    int64_t m_llLastDeadId = 0;  // the camera stays with him
};
