/*
 * Implements the helpers that the reply handlers share: rewards, sounds, links and the way back
 * into a running battle. They look up the current scene afresh, because the player may have left
 * it before an answer arrives.
 */
#include "handlers/Replies.h"

#include "engine/Log.h"
#include "state/RewardShowDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SoundSystem.h"
#include "tables/MediaTables.h"

void gainRewards(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards, const PB_RewardsResult& result,
                 std::function<void()> onClosed) {
    RewardShowDataManager::m_pMySelf->setRewardShowData(rewards);
    localPlayer().LoadRewardsResultData(result);
    Screen::get().ShowGain(toGoods(rewards), std::move(onClosed));
}

void playSound(int soundId) {
    if (SoundSystem::m_pMySelf) SoundSystem::m_pMySelf->PlayEffect(SoundSystem::kReward, soundFile(soundId));
}

void arriveByLink() {
    if (!answersPoll()) LinkToSystem::m_pMySelf->closeStartingWindow();
}

IScene* runningScene(SceneKinds kinds) {
    IScene* scene = SceneManager::m_pMySelf ? SceneManager::m_pMySelf->GetCurrentScene() : nullptr;
    if (!scene || answersPoll()) return nullptr;
    // Count serves as a yes or no: zero matches give null, anything else the scene.
    return std::count(kinds.begin(), kinds.end(), scene->getSceneSubType()) ? scene : nullptr;
}

void showBattleResult(SceneKinds kinds, bool isWon) {
    // Without any scene nothing happens, not even a log line.
    if (IScene* scene = runningScene(kinds))
        isWon ? scene->ShowWin() : scene->ShowFailed();
    else if (SceneManager::m_pMySelf && SceneManager::m_pMySelf->GetCurrentScene())
        engine::log("A battle's result has come, but the battle that runs is of another mode");
}

// Holds the last value given to noteError, so the error must be noted before battleRefused runs
// for it.
static bool g_errorLeadsElsewhere = false;

void noteError(bool leadsElsewhere) {
    g_errorLeadsElsewhere = leadsElsewhere;
}

void battleRefused() {
    IScene* scene = SceneManager::m_pMySelf ? SceneManager::m_pMySelf->GetCurrentScene() : nullptr;
    // The scene is left alone if the error leads the player away or the refusal answers a poll.
    if (scene && !g_errorLeadsElsewhere && !answersPoll()) scene->onRefused();
}
