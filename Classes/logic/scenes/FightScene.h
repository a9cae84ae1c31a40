#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "engine/Widget.h"
#include "logic/scenes/ModeScene.h"

class FightSceneLogic;
class FighterObject;
struct JourneyEventPoint;
struct JourneyPointEvent;
struct JourneySingleData;

// A battle of the story. The stage's row and its map say who waits where; on the way to the right, the party
// meets points where something happens. Five stages are told in a way of their own (FightSceneScripts.cpp).
class FightScene : public ModeScene {
public:
    enum eFightType {
        eFightType_First = 0,   // never won before
        eFightType_Replay = 1,  // no stories, and it can be skipped
        eFightType_Stage1 = 2,  // the stages that teach and tell
        eFightType_Stage2 = 3,
        eFightType_Stage4 = 4,
        eFightType_Stage6 = 5,
        eFightType_Stage19 = 6,
    };

    explicit FightScene(eSceneType type = eSceneType_Fight) : ModeScene(type) {}
    ~FightScene() override;
    static FightScene* create(eSceneSubType subType) { return engine::make<FightScene>(subType); }
    bool Init(eSceneSubType subType) override;  // false when no stage is selected

    FightSceneLogic* getFightLogic() const;
    bool isEventDone() const;  // all points of the way have been met
    void AddStory(int storyId, std::function<void()> onDone, float delay = 0) override;
    bool isInFocus(const FighterObject& fighter) const override;
    bool isSureOfHits(const FighterObject& fighter) const override;
    bool holdsEverybody() const override;  // until all look at one of them

    bool bossEnter(int64_t objectId, std::function<void()> onEntered) override;

    void ShowMonsterReward(int64_t objectId);  // what he leaves flies to the player

    void FightBegin() override;
    void FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone) override;
    void DeadCallFun(int64_t fighterId) override;
    void OnFinish() override;

    // Agreed with callers elsewhere
    int GetFightType() const { return m_eFightType; }

protected:
    void InitSceneData() override;
    SceneCamera* AddSceneCamera() override;
    SceneLogic* AddSceneLogic() override;
    IControlLayer* AddControlLayer() override;
    int monsterFor(int64_t objectId, int monsterId) const override;
    void LoadMonsterData() override;
    void LoadHeroData() override;
    void OnEnter() override;
    void LogicTick(float dt) override;

    const JourneySingleData& stage() const { return *m_pJourneySingleData; }
    // The scripted battle has none. Of a stage it takes only its place, who waits there, and its first
    // points.
    const std::vector<JourneyEventPoint>& delayedPoints() const;
    void after(float seconds, std::function<void()> next);

private:
    // When a story of the stage is told.
    enum eStoryKind { kAtStart = 1, kGreatBoss = 2, kAfterVictory = 3, kBoss = 4 };
    // The first one; 0 none. A great boss has one for his entrance, and the next when the fight goes on.
    int storyOf(eStoryKind kind) const;
    bool canTellOfFocus() const;
    int bossStoryOf(int64_t objectId) const;
    void bossStory(int64_t objectId, std::function<void()> onDone);
    void makeEntrance(int64_t objectId);
    void bossLogicTick();

    void addPointEventEffect();
    void pointEventTick();
    void beginEventId(int eventId, bool delayed);
    void spawnNext(const JourneyPointEvent& event, size_t index, bool delayed);
    void spawn(const JourneyPointEvent& event, size_t index);
    void playPointEffect(const JourneyPointEvent& event);
    void tellPointStory(const JourneyPointEvent& event);
    void flyReward(engine::Vec2 from, engine::Vec2 to, const FighterObject& fallen, int id, int type,
                   int count);
    void FlyDropReward(int type, int count);
    void addLittleMap();
    void littleMapTick();
    void leaveStage();

    // The stages that are told in their own way.
    void hideControls();
    void showControls();
    void hideForStory();  // bars, window and controls
    void showAfterStory();
    void activate(std::initializer_list<int> templateIds, bool wakeUp);
    void onScriptedDeath(int templateId);
    void ShowSkillOpen();
    void ShowSkillOpenAction(int skillIndex, std::function<void()> done);
    void SkillOpenEnd();
    void SpecialLogic_1_4();
    void SpecialLogic_2_9();
    bool isTeaching() const;
    void tellStage1();
    void tellStage6(int64_t bossId);
    void endDuel();
    void onStage19Death(int templateId);

    eFightType m_eFightType = eFightType_Replay;
    const JourneySingleData* m_pJourneySingleData = nullptr;
    std::set<float> m_setPointMet;                                // by x
    int m_nMonstersToCome = 0;                                    // of points that have been met
    std::map<float, engine::Ref<engine::Node>> m_PointEffectMap;  // what lies there beforehand

    int64_t m_nLittleMapTargetId = -1;
    engine::Ref<engine::Widget> m_pLittleMap;  // null without one
    engine::LoadingBar* m_pLittleMapBar = nullptr;
    engine::Widget* m_pLittleMapMonster = nullptr;
    engine::Widget* m_pLittleMapHero = nullptr;

    bool m_bSpecialFocusArmed = false;
    bool m_bSpecialFocusDone = false;
    int m_nSpecialKillCount = 0;
    bool m_bTeaches = false;  // from the point where a new skill is met until it has been shown
};
