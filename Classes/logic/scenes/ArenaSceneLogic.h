#pragma once

#include "logic/scenes/ModeSceneLogic.h"

// The referee of all fights of an ArenaScene.
class ArenaSceneLogic : public ModeSceneLogic {
public:
    using ModeSceneLogic::ModeSceneLogic;

    void DeadCallFun(int64_t fighterId) override { m_llLastDeadId = fighterId; }
    void fightWin(int how) override { end(true, m_llLastDeadId, 0, true); }
    void fightFailed(int how) override { end(false, m_llLastDeadId, 1, false); }

protected:
    void battleFinish(bool won) override;

private:
    int64_t m_llLastDeadId = 0;  // the camera stays with him
};
