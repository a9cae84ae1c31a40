/*
 * Runs at most one scene at a time, as a child of a root node that Init hangs into the engine's
 * current screen. RunScene ends the old scene, then asks the creator registered for the type to
 * make the next one. It and OnExit both end a scene through removeScene. Init has to come before
 * the first RunScene, because new scenes are attached to the root node.
 */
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
    // The local Ref keeps the scene alive until its Tick returns, even if that call ends the scene
    // and clears m_CurrentScene.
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
        // This path gives the old scene OnFinish and Destroy but not OnExit. A scene that already
        // had OnFinish through the manager gets it again here.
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
    // During Destroy the scene is still attached, and GetCurrentScene still answers it.
    scene->Destroy();
    scene->removeFromParent();
    m_CurrentScene = nullptr;
}

int SceneManager::getCurrentSceneFormationType() const {
    return m_CurrentScene ? m_CurrentScene->getFormationType() : -1;
}

std::vector<int64_t> SceneManager::getCurrentSceneFormationList() const {
    return m_CurrentScene ? m_CurrentScene->getParty() : std::vector<int64_t>();
}

std::vector<int64_t> SceneManager::getCurrentSceneLastBattleFormationList() const {
    return getCurrentSceneFormationList();
}
