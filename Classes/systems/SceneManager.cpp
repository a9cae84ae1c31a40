#include "systems/SceneManager.h"

#include "engine/Director.h"
#include "engine/Log.h"
#include "systems/LoggerSystem.h"
#include "systems/TimeSystem.h"

using engine::Ref;

bool SceneManager::Init() {
    m_root = engine::Node::create();
    if (engine::Node* screen = engine::Director::get().getScene()) screen->addChild(m_root);
    LoggerSystem::LogInfo("Init SceneManager Success\n");
    return true;
}

void SceneManager::Tick() {
    Ref<IScene> scene = m_CurrentScene;
    if (scene) scene->Tick(TimeSystem::m_pMySelf->GetLastTickTime());
}

void SceneManager::Destroy() {
    m_CurrentScene = nullptr;
    if (m_root) m_root->removeFromParent();
    m_root = nullptr;
    LoggerSystem::LogInfo("Destroy SceneManager Success\n");
}

IScene* SceneManager::RunScene(IScene::eSceneType type, IScene::eSceneSubType subType) {
    engine::log("SceneManager ---- ::RunScene");
    if (Ref<IScene> before = m_CurrentScene) {
        engine::log("SceneManager ---- ::m_CurrentScene");
        before->OnFinish();
        removeScene(before);
    }
    auto create = m_creators.find(type);
    if (create != m_creators.end()) {
        m_CurrentScene = create->second(subType);
        if (m_CurrentScene) m_root->addChild(m_CurrentScene);
    } else if (type != IScene::eSceneType_None) {
        engine::log("SceneManager: nobody has provided scenes of type %d", int(type));
    }
    engine::log("SceneManager ---- ::RunScene   end");
    return m_CurrentScene;
}

void SceneManager::OnFinish() {
    Ref<IScene> scene = m_CurrentScene;
    if (scene) scene->OnFinish();
}

void SceneManager::OnExit() {
    Ref<IScene> scene = m_CurrentScene;
    if (!scene) return;
    scene->OnExit();
    removeScene(scene);
}

void SceneManager::removeScene(IScene* scene) {
    // What the scene did at its end may have removed it already.
    if (m_CurrentScene != scene) return;
    scene->Destroy();
    scene->removeFromParent();
    m_CurrentScene = nullptr;
}

int SceneManager::getCurrentSceneFormationType() const {
    if (!m_CurrentScene) return -1;
    switch (m_CurrentScene->getSceneSubType()) {
        case IScene::eSceneSubType_Awaken:
            return 0;
        case IScene::eSceneSubType_TowerDefence:
            return 2;
        case IScene::eSceneSubType_SpaceRuins:
            return 9;
        case IScene::eSceneSubType_FightDisplay:
            return -1;
        default:
            return 1;
    }
}

std::vector<int64_t> SceneManager::getCurrentSceneFormationList() const {
    if (!m_CurrentScene) return {};
    if (!m_lineUps) {
        engine::log("SceneManager: nobody knows the player's line-ups");
        return {};
    }
    switch (m_CurrentScene->getSceneSubType()) {
        case IScene::eSceneSubType_Awaken:
            return {m_lineUps->GetMainHeroID()};
        case IScene::eSceneSubType_FightDisplay:
            return {};
        case IScene::eSceneSubType_CloneBattle:
            return m_lineUps->GetCloneBattleFormationList();
        case IScene::eSceneSubType_HeroLeague:
            return m_lineUps->GetFormationList(m_lineUps->GetHeroLeagueFormation());
        default:
            return m_lineUps->GetFormationList(getCurrentSceneFormationType());
    }
}

std::vector<int64_t> SceneManager::getCurrentSceneLastBattleFormationList() const {
    bool isInRuins = m_CurrentScene && m_CurrentScene->getSceneSubType() == IScene::eSceneSubType_SpaceRuins;
    return isInRuins && m_lineUps ? m_lineUps->GetSpaceRuinsFormationList() : getCurrentSceneFormationList();
}
