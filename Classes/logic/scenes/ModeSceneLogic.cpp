/*
 * Decides when a battle is over and passes the outcome on. Each Tick of an active fight checks the
 * living fighters and the clock, and calls the derived class's fightWin or fightFailed. Those can
 * use end(), which hands the scene a callback that sends the result.
 */
#include "logic/scenes/ModeSceneLogic.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/BattleModes.h"
#include "state/LocalPlayerDataManager.h"

std::vector<FighterObject*> ModeSceneLogic::aliveOf(FighterObject::eFighterCamp camp) {
    std::vector<FighterObject*> fighters;
    objects().GetAliveObjectList(fighters, camp);
    return fighters;
}

void ModeSceneLogic::Tick(float dt) {
    SceneLogic::Tick(dt);
    if (m_bActivity) isFighterCanBeEnd();
}

void ModeSceneLogic::DeadCallFun(int64_t fighterId) {
    // Only the log depends on this; the end of a fight is found by counting the living in Tick.
    if (!objects().GetPlayerFighterById(fighterId))
        engine::log("the dead object id %lld is not in object manager", static_cast<long long>(fighterId));
}

void ModeSceneLogic::isFighterCanBeEnd() {
    if (winCondition())
        fightWin(0);
    else if (failedCondition())
        fightFailed(2);
}

bool ModeSceneLogic::winCondition() const {
    return aliveOf(FighterObject::eFighterCamp_Enemy).empty();
}

bool ModeSceneLogic::failedCondition() const {
    const int64_t lead = localPlayer().GetMainHeroID();
    if (mode().needsLead && !objects().GetAliveFighterById(lead)) return true;
    // Running out of time loses the fight only where the row has both a limit and timeDecides;
    // otherwise the limit just feeds the clock.
    return isPartyGone() || (mode().timeLimit > 0 && mode().timeDecides && getGoneTime() >= mode().timeLimit);
}

float ModeSceneLogic::getLeftTime() const {
    return mode().timeLimit > 0 ? std::max(mode().timeLimit - getGoneTime(), 0.0f)
                                : SceneLogic::getLeftTime();
}

void ModeSceneLogic::giveUp() {
    if (!mode().isWatched) fightFailed(1);
}

void ModeSceneLogic::sendResult(bool won) {
    mode().report(won);
}

bool ModeSceneLogic::isPartyGone() const {
    const auto friends = aliveOf(FighterObject::eFighterCamp_Own);
    // Three fixed ids do not count as party. An empty list also answers true, so the party is gone
    // when nobody at all is left.
    return std::all_of(friends.begin(), friends.end(), [](const FighterObject* fighter) {
        const int64_t id = fighter->GetObjectId();
        return id == 100001 || id == 100010 || id == 100100;
    });
}

void ModeSceneLogic::end(bool won, int64_t fighterId, int result, bool slowMotion) {
    // Runs at once, while sendResult waits for the scene to call back.
    battleFinish(won);
    m_pScene->FightEnd(fighterId, result, slowMotion, [this, won] { sendResult(won); });
}
