#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "logic/frame/SceneCamera.h"
#include "logic/frame/SceneLogic.h"
#include "logic/frame/SceneMap.h"
#include "logic/hud/IControlLayer.h"
#include "systems/SceneManager.h"

class BossTopBar;
struct BattleMode;

// The base of all battle scenes: a map with a camera, the fighters on it, a referee, the controls. It loads
// monsters and heroes in its first frames, announces every step of the fight as events, and knows the great
// moments: slow motion, a shaking screen, stories. A mode derives, says what is made and whom it loads, and
// calls FightBegin when its opening is over.
class BaseScene : public IScene {
public:
    enum eFightState {
        eFightState_none = -1,
        eFightState_ready = 0,
        eFightState_fighting = 1,
        eFightState_pause = 2,
        eFightState_end = 3,
        eFightState_result = 4,
        eFightState_finish = 5,
        eFightState_exit = 6,
    };

    explicit BaseScene(eSceneType type) { m_eSceneType = type; }
    ~BaseScene() override;

    virtual bool Init(eSceneSubType subType);                   // calls the steps below
    bool init(eSceneSubType subType) { return Init(subType); }  // for engine::make
    void Tick(float dt) override;
    void visit(engine::Renderer& renderer) override;
    void Destroy() override {}
    int getFormationType() const override;
    std::vector<int64_t> getParty() const override;
    virtual const BattleMode& mode() const;  // what kind of battle it is: see logic/scenes/BattleModes.h

    // --- The fight ---
    virtual void FightBegin();
    virtual void FightPause();
    virtual void FightResume();
    // Somebody has won: result 0 is the player. After the poses, `onDone` sends the report.
    virtual void FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone);
    void ShowWin() override;
    void ShowFailed() override;
    void onRefused() override;
    void OnFinish() override;
    void OnExit() override;
    void ResetCampDieNumber() override;
    virtual eFightState GetFightState() const { return m_eFightState; }
    virtual bool IsSceneActivity() const { return m_bSceneActivity; }
    virtual void onHurt(const FighterObject& fighter, int amount) {}
    virtual void DeadCallFun(int64_t fighterId);
    // What scripted stages grant: he stands before everybody else; he never misses.
    virtual bool isInFocus(const FighterObject& fighter) const { return false; }
    virtual bool isSureOfHits(const FighterObject& fighter) const { return false; }
    virtual bool holdsEverybody() const { return false; }  // as they are: nobody wakes up or falls asleep

    // Everything stands still; the fight's state stays.
    virtual void ScenePause();
    virtual void SceneResume();

    // --- Its parts; those that a mode lacks are null ---
    SceneLogic* getSceneLogic() const { return m_pSceneLogic.get(); }
    IControlLayer* getControlLayer() const { return m_pControlLayer; }
    FightingSceneMap* getSceneMap() const { return m_pSceneMap; }
    int getMapId() const { return m_pSceneMap ? m_pSceneMap->getMapId() : 0; }
    virtual float getSceneWidth() const;
    virtual float getSceneHeight() const;
    engine::Vec2 getNodeMapPosition(engine::Vec2 world) const;  // a point of the screen on the map
    engine::Vec2 getNodeWorldPosition(engine::Vec2 point) const;

    // --- Layers: fighters and what flies between them, the battle's texts, effects before and behind all ---
    virtual void AddObject(engine::Node* node, int z, int tag);
    void AddObject(engine::Node* node) { AddObject(node, node->getLocalZ(), node->getTag()); }
    void AddObject(engine::Node* node, int z) { AddObject(node, z, node->getTag()); }
    virtual void AddUIChild(engine::Node* node, int z = 0);
    virtual BossTopBar* addBossTopBar(int64_t fighterId) { return nullptr; }  // null: no bar for him here
    virtual void AddSceneFrontEffectChild(engine::Node* node, int z = 0);
    virtual void AddSceneBackGroundEffectChild(engine::Node* node, int z = 0);
    // For what is only seen and heard of a blow. Where hundreds land in one frame, most of it follows in the
    // next ones: nobody can tell, and no frame takes long.
    void ShowSoon(std::function<void()> look);
    void hideUI();
    void showUI();
    virtual void addMaskRef();  // darkens the map while somebody casts
    virtual void releaseMaskRef();

    // --- Great moments ---
    virtual void ShakeScene();
    virtual void StopShakeScene();
    // A dialogue, once in a scene; the fight waits. `onDone` comes in any case.
    virtual void AddStory(int storyId, std::function<void()> onDone, float delay = 0);
    virtual bool StoryHasPass(int storyId) const;
    // A boss who was called during the fight makes an entrance; `entered` lets him move. False: the mode has
    // none.
    virtual bool bossEnter(int64_t bossId, std::function<void()> entered) { return false; }
    virtual void DoSlowMotion(std::function<void()> done);  // without a camera nothing happens

    // Agreed with callers elsewhere
    SceneCamera* GetSceneCameraNode() const { return m_pSceneCamera.get(); }

protected:
    // The steps of Init, in their order. The first and the last make the layers: overriders call them.
    virtual void InitSceneData();
    virtual void InitSceneBase();
    virtual void InitSceneMap() {}
    virtual void InitSceneEffect() {}
    virtual void InitMapEffect() {}
    virtual void InitSceneLast();
    virtual SceneCamera* AddSceneCamera() { return nullptr; }  // the caller owns what these two answer
    virtual SceneLogic* AddSceneLogic() { return nullptr; }
    virtual IControlLayer* AddControlLayer() { return nullptr; }
    // The first frames.
    virtual void LoadMonsterData() {}
    virtual void LoadHeroData() {}
    virtual void OnEnter();            // ready
    virtual void LogicTick(float dt);  // every frame of the fight

    // False and a log line when the scene is in that state already.
    bool enterState(eFightState state, const char* operation, const char* stateName);
    void stopFighters();
    // Stories and entrances stop the fight, and may do so at the same time: it goes on after the last of
    // them.
    void holdFight();
    void letFightGoOn();

    bool m_bScenePause = false;
    bool m_bSceneActivity = false;
    eFightState m_eFightState = eFightState_none;
    engine::Ref<FightingSceneMap> m_pSceneMap;
    engine::Ref<IControlLayer> m_pControlLayer;
    std::unique_ptr<SceneCamera> m_pSceneCamera;
    std::unique_ptr<SceneLogic> m_pSceneLogic;
    uint64_t m_nFrameCount = 0;
    double m_dSceneTime = 0;
    float m_fLogicTime = 0;
    engine::Ref<engine::Node> m_pMapRoot;  // it shakes
    engine::Ref<engine::Node> m_pUILayer;
    engine::Ref<engine::Node> m_pFrontEffectLayer;
    std::vector<int> m_PassStoryList;
    std::vector<int64_t> m_party;  // as it has come

private:
    void tellStory(int storyId, bool theatre, const std::function<void()>& onDone);
    void showWaiting();
    void watchForPictures();

    // It has to be seen as a whole: until then the picture before it stays.
    bool m_bAppearing = false;
    bool m_bAllDrawn = false;  // there has been a picture with everybody in it, which may lack their pictures
    int m_nSurface = -1;       // on which it has appeared
    int m_nHolds = 0;
    bool m_bActiveBeforeHold = false;
    std::deque<std::function<void()>> m_waitingLooks;
    int m_nLooks = 0;  // that this frame has shown
};

// The battle that is running; null when there is none.
BaseScene* currentBattle();

// Frames per second that movements count with: as configured, and once the battle runs the measured rate if
// that is lower, so that nobody slows down when frames are dropped.
float battleFrameRate();
