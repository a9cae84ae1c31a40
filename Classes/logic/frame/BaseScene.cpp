/*
 * Runs a battle from loading to leaving. Init builds map, camera, logic and layers; the first
 * three ticks load the monsters, load the heroes and announce the battle, and from then on Tick
 * drives logic and camera while m_bSceneActivity is set. The steps of the fight go through
 * enterState, which refuses to enter the present state twice, and tell the rest of the game by
 * events. Stories hold the fight by a counter, so that nested ones release it together. Costly
 * looks are spread over frames by a queue.
 */
#include "logic/frame/BaseScene.h"

#include <algorithm>
#include <cstdlib>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/FighterTopBar.h"
#include "logic/scenes/BattleModes.h"
#include "systems/EventSystem.h"
#include "systems/TimeSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/StartEvents.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetStoryBoard.h"
#include "ui/WidgetTheatre.h"

namespace {

constexpr int kShakeTag = 9999;
constexpr int kVictoryEffect = 1044;
constexpr int kLooksInOneFrame = 20;
constexpr uint64_t kFirstFrames = 3;  // by then everybody is there
constexpr float kLongestWait = 1;     // for their pictures, in seconds

void push(std::initializer_list<int> eventIds) {
    for (int id : eventIds)
        EventSystem::m_pMySelf->PushEvent(id);
}

// One line marked as theatre is enough to make the whole story one.
bool isTheatre(int storyId) {
    const auto& dialogues = *TDataManager<DialogueData>::m_pMySelf;
    for (unsigned int i = 0; i < dialogues.GetDataNumber(); ++i) {
        const DialogueData* line = dialogues.GetDataByIndex(i);
        if (line->m_nDialogueId == storyId && line->m_bTheatre) return true;
    }
    return false;
}

}  // namespace

// The cast is unchecked, so the current scene has to be a battle when this is called; with no
// scene at all the result is null.
BaseScene* currentBattle() {
    return static_cast<BaseScene*>(SceneManager::m_pMySelf->GetCurrentScene());
}

float battleFrameRate() {
    const float wanted = float(TimeSystem::GetFPS());
    const BaseScene* battle = currentBattle();
    // Until the logic's gone time reaches 2, the wanted rate is used instead of the measured one.
    // After that the lower of both counts: 30 wanted and 24 measured give 24, but 60 measured give
    // 30.
    const bool isMeasured = battle && battle->getSceneLogic() && battle->getSceneLogic()->getGoneTime() >= 2;
    return isMeasured ? std::min(wanted, engine::Director::get().getFrameRate()) : wanted;
}

BaseScene::~BaseScene() = default;

bool BaseScene::Init(eSceneSubType subType) {
    engine::log("BaseScene ---- ::Init");
    // Has to be set before the check below, because mode() looks the battle up by it.
    m_eSceneSubType = subType;
    if (mode().sceneType != m_eSceneType) {
        engine::log("BaseScene: scenes of type %d have no battle %d", int(m_eSceneType), int(subType));
        return false;
    }
    InitSceneData();
    InitSceneBase();
    InitSceneMap();
    InitSceneEffect();
    InitMapEffect();
    InitSceneLast();
    watchForPictures();
    return true;
}

const BattleMode& BaseScene::mode() const {
    return battleMode(m_eSceneSubType);
}

int BaseScene::getFormationType() const {
    return mode().formation;
}

std::vector<int64_t> BaseScene::getParty() const {
    return m_party.empty() ? mode().getParty() : m_party;
}

void BaseScene::InitSceneData() {
    m_PassStoryList.clear();
}

void BaseScene::InitSceneBase() {
    addChild(engine::Node::create());
    // The map has a root of its own so that ShakeScene can move it without the controls and the UI
    // layer.
    m_pMapRoot = engine::Node::create();
    m_pSceneMap = FightingSceneMap::create();
    m_pMapRoot->addChild(m_pSceneMap);
    addChild(m_pMapRoot);
    m_pFrontEffectLayer = engine::Node::create();
    addChild(m_pFrontEffectLayer);
}

void BaseScene::InitSceneLast() {
    m_pSceneCamera.reset(AddSceneCamera());
    m_pSceneLogic.reset(AddSceneLogic());
    m_pControlLayer = AddControlLayer();
    if (m_pControlLayer) {
        // Stays hidden until FightBegin. A battle may have no control layer at all, hence the null
        // checks wherever it is used.
        m_pControlLayer->setVisible(false);
        addChild(m_pControlLayer);
    }
    m_pUILayer = engine::Node::create();
    addChild(m_pUILayer);
    objects().ResumeAllObject();
}

void BaseScene::Tick(float dt) {
    watchForPictures();
    // A paused scene doesn't count frames either, so loading goes on later at the very step where
    // it stopped.
    if (m_bScenePause) return;
    if (m_nFrameCount == 0) LoadMonsterData();
    if (m_nFrameCount == 1) LoadHeroData();
    if (m_nFrameCount == 2) OnEnter();
    if (m_nFrameCount > 2 && m_bSceneActivity) LogicTick(dt);
    m_dSceneTime += dt;
    ++m_nFrameCount;
    showWaiting();
}

// The map, or somebody on it, may be drawn some frames later than the rest, and all of them again after the
// drawing surface was lost.
void BaseScene::watchForPictures() {
    engine::Director& director = engine::Director::get();
    const int surface = engine::Renderer::surface();
    // A surface of 0 is skipped and not remembered: going from 1 to 0 and back to 1 starts
    // nothing, but from 1 to 2 the waiting begins anew.
    if (surface != 0 && std::exchange(m_nSurface, surface) != surface) {
        m_bAppearing = true;
        m_bAllDrawn = false;
        director.showOnlyComplete(kLongestWait);
    } else if (m_bAllDrawn && director.renderer().isComplete()) {
        m_bAppearing = false;
    }
}

void BaseScene::visit(engine::Renderer& renderer) {
    if (!m_bAppearing) return IScene::visit(renderer);
    renderer.beginComplete();
    IScene::visit(renderer);
    renderer.endComplete();
    // A complete picture doesn't count before the third frame, as the fighters are still being
    // loaded; until then a miss is reported by hand.
    m_bAllDrawn = m_nFrameCount >= kFirstFrames;
    if (!m_bAllDrawn) engine::Director::get().missSomething();
}

void BaseScene::ShowSoon(std::function<void()> look) {
    // A look is shown at once only if nobody is waiting, which keeps the order of the calls. Of 25
    // in one frame, 20 are shown and 5 queued; the next tick shows those 5 and leaves room for 15
    // more.
    if (m_waitingLooks.empty() && m_nLooks < kLooksInOneFrame) {
        ++m_nLooks;
        look();
    } else {
        m_waitingLooks.push_back(std::move(look));
    }
}

// The fighters act after the scene: what they show in this frame counts as well.
void BaseScene::showWaiting() {
    for (m_nLooks = 0; m_nLooks < kLooksInOneFrame && !m_waitingLooks.empty(); ++m_nLooks) {
        // Taken out of the queue before it is called, because a look may itself call ShowSoon and
        // change the queue.
        const std::function<void()> look = std::move(m_waitingLooks.front());
        m_waitingLooks.pop_front();
        look();
    }
}

void BaseScene::LogicTick(float dt) {
    m_fLogicTime += dt;
    if (m_pSceneLogic) m_pSceneLogic->Tick(dt);
    if (m_pSceneCamera) m_pSceneCamera->Tick(dt);
}

// Refuses nothing but the present state; whether a step makes sense after the one before is up to
// the callers. They return on false, so a repeated call pushes no second event.
bool BaseScene::enterState(eFightState state, const char* operation, const char* stateName) {
    if (m_eFightState == state) {
        engine::log("BaseScene::%s m_eFightState is already == eFightState_%s", operation, stateName);
        return false;
    }
    m_eFightState = state;
    return true;
}

void BaseScene::OnEnter() {
    if (enterState(eFightState_ready, "OnEnter", "ready"))
        push({EventId::kBattleEntered, EventId::kCloseLoading});
}

void BaseScene::FightBegin() {
    if (!enterState(eFightState_fighting, "FightBegin", "fighting")) return;
    m_bSceneActivity = true;
    if (m_pControlLayer) {
        m_pControlLayer->setActivity(true);
        m_pControlLayer->setVisible(true);
    }
    if (m_pSceneLogic) m_pSceneLogic->SetActivity(true);
    ObjectManager& objects = *ObjectManager::m_pMySelf;
    objects.ActiveAllFighter(true);
    objects.ResetFighterDamageAfford();
    objects.setAcivity(true);
    objects.SetCanPlayerHpEnergyChanged(true);
    push({EventId::kBattleBegins});
}

// The logic's own activity stays on here, unlike in FightEnd; onRefused tells a paused fight from
// a finished one by that.
void BaseScene::FightPause() {
    if (!enterState(eFightState_pause, "FightPause", "pause")) return;
    stopFighters();
    push({EventId::kBattlePaused});
}

// The fight stands still: nobody is steered, acts or loses anything.
void BaseScene::stopFighters() {
    m_bSceneActivity = false;
    if (m_pControlLayer) {
        m_pControlLayer->setActivity(false);
        m_pControlLayer->setVisible(false);
    }
    objects().ActiveAllFighter(false);
    objects().SetCanPlayerHpEnergyChanged(false);
}

void BaseScene::FightResume() {
    if (!enterState(eFightState_fighting, "FightResume", "fighting")) return;
    m_bSceneActivity = true;
    if (m_pControlLayer) {
        m_pControlLayer->setActivity(true);
        m_pControlLayer->setVisible(true);
    }
    objects().ActiveAllFighter(true);
    objects().SetCanPlayerHpEnergyChanged(true);
    push({EventId::kBattleResumed});
}

void BaseScene::holdFight() {
    // Only the first hold may remember this, since FightPause clears m_bSceneActivity and a second
    // hold would find it false.
    if (m_nHolds++ == 0) m_bActiveBeforeHold = m_bSceneActivity;
    FightPause();
}

void BaseScene::letFightGoOn() {
    // After two holds the first release brings the count to 1 and changes nothing; the second
    // brings it to 0 and restores what was there before the first hold. Each hold therefore needs
    // exactly one release.
    if (--m_nHolds > 0) return;
    if (m_bActiveBeforeHold)
        FightResume();
    else
        FightPause();
}

void BaseScene::FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone) {
    if (!enterState(eFightState_end, "FightEnd", "end")) return;
    if (m_pSceneLogic) m_pSceneLogic->SetActivity(false);
    // Called directly, not by FightPause, which would replace the end state with pause.
    stopFighters();
    push({EventId::kJumpOverGuide, EventId::kFightEnded});

    // Runs after this method has returned, so result and callback are kept by value. The fighters
    // hear the result after 1 second, and onDone follows 1.5 seconds later, 2.5 in total.
    const auto close = [this, result, onDone = std::move(onDone)] {
        runAction(engine::sequence({engine::delay(1),
                                    engine::call([result] { objects().NotifyPlayerWinorLose(result); }),
                                    engine::delay(1.5f), engine::call([onDone] {
                                        if (onDone) onDone();
                                    })}));
    };
    if (!slowMotion) return close();

    FighterObject* last = objects().GetPlayerFighterById(fighterId);
    // The victory effect needs the result 0 and a last fighter who can still be found; otherwise
    // the slow motion goes without it.
    if (result == 0 && last) {
        engine::Action* play = nullptr;
        if (engine::Node* effect = CreateEffectBody(kVictoryEffect, false, &play)) {
            last->AddEffect(effect, "st-1", 1, true);
            if (play) effect->runAction(play);
        }
    }
    // The closing steps start when the slow motion is over, not beside it.
    DoSlowMotion(close);
}

void BaseScene::DoSlowMotion(std::function<void()> done) {
    if (m_pSceneCamera) m_pSceneCamera->doSlowMotion(0.2f, 2, std::move(done));
}

void BaseScene::ShowWin() {
    if (enterState(eFightState_result, "ShowWin", "result"))
        push({EventId::kBattleJudged, mode().victoryPage});
}

void BaseScene::ShowFailed() {
    if (enterState(eFightState_result, "ShowFailed", "result"))
        push({EventId::kBattleJudged, mode().defeatPage});
}

// Nobody may be left standing on the battlefield. Who wanted to give up fights on, whose result doesn't count
// has lost, and who was on his way out leaves all the same.
void BaseScene::onRefused() {
    if (m_eFightState == eFightState_end) return ShowFailed();
    if (m_eFightState != eFightState_pause && m_eFightState != eFightState_result) return;
    // An active logic means that the fight was merely paused, so it goes on; otherwise it had
    // ended already and the scene is left.
    if (m_pSceneLogic && m_pSceneLogic->isActive())
        FightResume();
    else
        OnFinish();
}

namespace {

// The fighters are made inactive before they are deleted. OnFinish and OnExit both come here, so
// it may run on a registry that is already empty.
void emptyRegistry() {
    ObjectManager& objects = *ObjectManager::m_pMySelf;
    objects.ActiveAllFighter(false);
    objects.setAcivity(false);
    objects.DeleteAllObject();
    objects.ResetFighterDamageAfford();
    objects.ResetCampDieNumber();
}

}  // namespace

void BaseScene::OnFinish() {
    if (!enterState(eFightState_finish, "OnLeave", "finish")) return;
    m_bSceneActivity = false;
    push({EventId::kBattleFinished});
    emptyRegistry();
    WidgetTheatre::HideTheatreMode();
}

void BaseScene::OnExit() {
    // Stands before the check so that a slowed clock doesn't outlast the battle, even if the exit
    // state was entered before.
    engine::Director::get().scheduler().setTimeScale(1);
    if (!enterState(eFightState_exit, "OnExit", "exit")) return;
    m_bSceneActivity = false;
    push({EventId::kBattleLeft});
    emptyRegistry();
    WidgetStoryBoard::getInstance()->ForceHide();
    GuideSystem::m_pMySelf->Stop();
    WidgetTheatre::HideTheatreMode();
}

void BaseScene::ResetCampDieNumber() {
    objects().ResetCampDieNumber();
}

void BaseScene::DeadCallFun(int64_t fighterId) {
    // Deaths while the fight stands still aren't passed to the logic.
    if (m_bSceneActivity && m_pSceneLogic) m_pSceneLogic->DeadCallFun(fighterId);
}

// Stops the scene as a whole without touching m_eFightState, so SceneResume finds the fight in the
// state it was in. FightPause, by contrast, is a step of the fight and lets Tick go on.
void BaseScene::ScenePause() {
    m_bScenePause = true;
    pause();
    objects().PauseAllObject();
}

void BaseScene::SceneResume() {
    m_bScenePause = false;
    resume();
    objects().ResumeAllObject();
}

float BaseScene::getSceneWidth() const {
    return m_pSceneMap ? m_pSceneMap->getSceneSize().width : 0;
}

float BaseScene::getSceneHeight() const {
    return engine::Director::get().getWinSize().height;
}

engine::Vec2 BaseScene::getNodeMapPosition(engine::Vec2 world) const {
    return m_pSceneMap->toLocal(world);
}

engine::Vec2 BaseScene::getNodeWorldPosition(engine::Vec2 point) const {
    return m_pSceneMap->toWorld(point);
}

void BaseScene::AddObject(engine::Node* node, int z, int tag) {
    m_pSceneMap->addObjectToLayer(node, z, tag, SceneMap::kGround);
}

void BaseScene::AddUIChild(engine::Node* node, int z) {
    m_pUILayer->addChild(node, z);
}

void BaseScene::AddSceneFrontEffectChild(engine::Node* node, int z) {
    m_pFrontEffectLayer->addChild(node, z);
}

void BaseScene::AddSceneBackGroundEffectChild(engine::Node* node, int z) {
    m_pSceneMap->addObjectToBg(node, z, node->getTag());
}

void BaseScene::hideUI() {
    m_pUILayer->setVisible(false);
}

void BaseScene::showUI() {
    m_pUILayer->setVisible(true);
}

void BaseScene::addMaskRef() {
    if (m_pSceneMap) m_pSceneMap->addSkillRef();
}

void BaseScene::releaseMaskRef() {
    if (m_pSceneMap) m_pSceneMap->releaseSkillRef();
}

void BaseScene::ShakeScene() {
    // A shake that is still running is ended first, so that two never pull at the map together.
    StopShakeScene();
    const engine::Vec2 origin = getPosition();
    std::vector<engine::Action*> steps;
    for (int i = 0; i < 6; ++i) {
        // Even steps give x from 4 to 11, odd ones from -3 to 4, and y lies between -10 and -1.
        // Six steps of a thirtieth of a second last 0.2 seconds.
        const float x = 4 + (i % 2 == 0 ? 1.0f : -1.0f) * float(lrand48() % 8);
        const float y = float(lrand48() % 10) - 10;
        steps.push_back(engine::delay(1 / 30.0f));
        steps.push_back(engine::place(origin + engine::Vec2(x, y)));
    }
    steps.push_back(engine::place(origin));
    engine::Action* shake = engine::sequence(steps);
    shake->setTag(kShakeTag);
    m_pMapRoot->runAction(shake);
}

void BaseScene::StopShakeScene() {
    m_pMapRoot->stopActionByTag(kShakeTag);
    // A shake that is cut short never reaches its last step, so the map has to be put back here.
    m_pMapRoot->setPosition(0, 0);
}

bool BaseScene::StoryHasPass(int storyId) const {
    return std::find(m_PassStoryList.begin(), m_PassStoryList.end(), storyId) != m_PassStoryList.end();
}

void BaseScene::AddStory(int storyId, std::function<void()> onDone, float delay) {
    // A story is told once in a battle; asked for again, it goes straight to what follows it.
    if (StoryHasPass(storyId)) {
        if (onDone) onDone();
        return;
    }
    const bool theatre = isTheatre(storyId);
    if (theatre) {
        // A theatre story stops the fight at once, before the delay; for another one the fight
        // goes on until the dialogue has started.
        holdFight();
        hideUI();
        push({EventId::kBattleWindowAway});
        WidgetTheatre::ShowTheatreMode();
    }
    if (delay <= 0) return tellStory(storyId, theatre, onDone);
    runAction(
        engine::sequence({engine::delay(delay), engine::call([=] { tellStory(storyId, theatre, onDone); })}));
}

void BaseScene::tellStory(int storyId, bool theatre, const std::function<void()>& onDone) {
    const engine::Weak<BaseScene> scene(this);  // the player may leave while they talk
    WidgetStoryBoard::getInstance()->DoDialogue(
        storyId,
        [scene, theatre](bool started) {
            // The theatre has its hold from AddStory already; a second one here would never be
            // released.
            if (started && !theatre && scene) scene->holdFight();
        },
        [scene, storyId, theatre, onDone](bool shown) {
            if (!scene) return;
            // Releases the one hold that was taken. A plain story that was refused took none, so
            // the fight is left alone.
            if (shown || theatre) {  // a refused one has stopped the fight as well
                scene->letFightGoOn();
                scene->showUI();
                push({EventId::kBattleWindowBack});
                WidgetTheatre::HideTheatreMode();
            }
            // A refused story counts as told too, and onDone runs either way, so whatever waits
            // for the story isn't stuck.
            scene->m_PassStoryList.push_back(storyId);
            if (onDone) onDone();
        });
}
