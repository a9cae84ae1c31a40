#include "logic/scenes/WorldBossBattleScene.h"

#include "engine/Actions.h"
#include "logic/scenes/FightSign.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/SettingKeys.h"

namespace {

// The camera stays where it is: there is nobody to run after. When the time is over, it ends at once.
class Referee : public SharedBossLogic {
public:
    using SharedBossLogic::SharedBossLogic;
    void fightWin(int how) override { end(true, -1, 0, true); }
    void fightFailed(int how) override { end(false, -1, 1, false); }
};

}  // namespace

SceneLogic* WorldBossBattleScene::AddSceneLogic() {
    return new Referee(this);
}

void WorldBossBattleScene::InitSceneData() {
    SharedBossScene::InitSceneData();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, true);
}

void WorldBossBattleScene::Destroy() {
    SharedBossScene::Destroy();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, false);
}

void WorldBossBattleScene::OnEnter() {
    constexpr float kSignTime = 1.16f;
    SharedBossScene::OnEnter();
    worldBoss().m_llSentDamage = 0;
    if (engine::Node* sign = createFightSign()) AddSceneFrontEffectChild(sign);
    runAction(engine::sequence({engine::delay(kSignTime), engine::call([this] { FightBegin(); })}));
}

// The way back leads over the server. When it refuses, the player goes all the same.
void WorldBossBattleScene::onRefused() {
    SharedBossScene::onRefused();
    if (GetFightState() == eFightState_finish) SetActiveProcedure(Procedure::Lobby);
}

// To the beach, or into the town when the server lets nobody onto it any more.
void WorldBossBattleScene::OnFinish() {
    SharedBossScene::OnFinish();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossLeft, worldBoss().m_bCanEntryScene);
}
