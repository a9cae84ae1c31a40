#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "engine/Node.h"

// A battle, or a map on which the player walks: what the floors below the battles know of it. BaseScene
// derives from this.
class IScene : public engine::Node {
public:
    enum eSceneType {
        eSceneType_None = -1,
        eSceneType_Fight = 0,  // the story
        eSceneType_TowerDefence = 1,
        eSceneType_TeamBoss = 2,
        eSceneType_Arena = 3,  // every fight against another line-up
        eSceneType_WorldBoss = 4,
        eSceneType_WorldBossBattle = 5,
        eSceneType_FightDisplay = 6,
        eSceneType_CorpsDungeon = 7,
    };
    enum eSceneSubType {
        eSceneSubType_None = -1,
        eSceneSubType_JourneyCommon = 0,  // type Fight up to Wanted
        eSceneSubType_JourneyElite = 1,
        eSceneSubType_JourneyTrial = 2,
        eSceneSubType_Awaken = 3,
        eSceneSubType_Wanted = 4,
        eSceneSubType_TowerDefence = 5,
        eSceneSubType_TeamBoss = 6,
        eSceneSubType_WorldBoss = 7,
        eSceneSubType_WorldBossBattle = 8,
        eSceneSubType_Arena = 9,  // type Arena, as the next two
        eSceneSubType_MirrorSpace = 10,
        eSceneSubType_SpaceRuins = 11,
        eSceneSubType_FightDisplay = 12,
        eSceneSubType_CloneBattle = 13,  // type Arena
        eSceneSubType_CorpsDungeon = 14,
        eSceneSubType_HeroLeague = 15,  // type Arena
        eSceneSubType_Count
    };

    eSceneSubType getSceneSubType() const { return m_eSceneSubType; }
    // Whose heroes fight here: the number of their line-up and they themselves; -1 and nobody without any.
    virtual int getFormationType() const { return -1; }
    virtual std::vector<int64_t> getParty() const { return {}; }

    virtual void Tick(float dt) = 0;  // every frame, in seconds
    virtual void OnFinish() = 0;      // the battle is over, the scene stays
    virtual void OnExit() = 0;        // the player leaves the scene
    virtual void Destroy() = 0;       // the last call: gives back what the scene holds

    // The server has judged the battle.
    virtual void ShowWin() {}
    virtual void ShowFailed() {}
    // The server has refused what the battle waits for: its result, or to let the player go.
    virtual void onRefused() {}
    // The boss that many players fight has this much life left.
    virtual void changeMonsterHpValue(long long hp) {}
    // The last report of the damage done to him was refused.
    virtual void onDamageReportLost() {}
    virtual void ResetCampDieNumber() {}  // counts the dead anew, for the next wave

    // Agreed with callers elsewhere
    eSceneType getSceneType() const { return m_eSceneType; }

protected:
    eSceneType m_eSceneType = eSceneType_None;
    eSceneSubType m_eSceneSubType = eSceneSubType_None;
};

// Owns the one scene that is running. Procedures run it and end it; replies and windows ask for it.
class SceneManager : public vestra_win::Singleton<SceneManager> {
public:
    using Creator = IScene* (*)(IScene::eSceneSubType);

    bool Init();
    void Tick();
    void Destroy();

    void ProvideScene(IScene::eSceneType type, Creator create) {
        m_creators[type] = create;
    }  // the battles do

    // Ends the running scene, then creates and answers the new one; null for eSceneType_None and when the
    // scene cannot be made.
    IScene* RunScene(IScene::eSceneType type, IScene::eSceneSubType subType);
    IScene* GetCurrentScene() const { return m_CurrentScene; }  // null when none runs
    void OnFinish();
    void OnExit();  // the scene is gone afterwards

    // Whose heroes fight in the running scene, or have fought there until its result is left; an empty list
    // when nobody's do.
    std::vector<int64_t> getCurrentSceneFormationList() const;
    std::vector<int64_t> getCurrentSceneLastBattleFormationList() const;

    // Agreed with callers elsewhere
    int getCurrentSceneFormationType() const;  // of the same heroes; -1 when nobody's fight

private:
    void removeScene(IScene* scene);

    std::map<IScene::eSceneType, Creator> m_creators;
    engine::Ref<engine::Node> m_root;
    engine::Ref<IScene> m_CurrentScene;
};
