/*
 * Plays a scripted battle in which each step starts the next through a timer or a story's
 * callback. DeadCallFun counts fallen heralds and calls the boss; bossEnter tells his story,
 * introduceBoss lets him settle, darken brings the friends in one by one, and lighten gives the
 * fight and the controls back. The party is made through one running index, so the order of the
 * calls decides who comes. At the end the referee asks for a victory only, and ShowWin chooses the
 * next procedure.
 */
#include "logic/scenes/FightDisplayScene.h"

#include <algorithm>

#include "engine/Actions.h"
#include "logic/effects/EffectCallMonster.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/fighters/PlayerObject.h"
#include "logic/frame/FightDisplayManager.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/ControlLayers.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/JourneySceneDataManager.h"
#include "state/Music.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/Procedures.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"
#include "tables/MediaTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Sounds.h"

using engine::Vec2;

namespace {

constexpr int kBossTemplate = 8006;
constexpr int64_t kBossId = 87654321;
constexpr int kHeralds[] = {8008, 8010};  // when so many of them have fallen, the boss comes
constexpr int kHeraldsToFall = 5;
const Vec2 kBossPlace{1040, 153};
const Vec2 kMiddle{568, 320};
constexpr int kWalkLesson = 3;
// Indexed by the place in the party. LoadHeroData makes the first hero without AddHero, so those
// who join later arrive with 10, 40 and 70.
constexpr int kEnergyOnArrival[] = {0, 10, 40, 70};

enum Story { kBossSeen = 2, kBossSpeaks = 3, kFriendsSpeak = 4, kBossFrozen = 5 };
enum Effect {
    kEntrance = 1008,
    kScenery = 1254,
    kBossWarning = 1255,
    kAttackGlow = 1265,
    kArrivalFront = 1506,
    kArrivalBack = 1507,
    kDark = 1508,
    kLight = 1509,
    kLastBlow = 1512
};
enum Sound { kDefeat = 3, kCrash = 164, kRoar = 1003, kArrival = 1020 };

engine::Node* makeEffect(int id, Vec2 position) {
    engine::Node* effect = AnimationEx::CreateBuilderEffect(id);
    // An effect that can't be made is replaced by an empty node, so callers can place and add the
    // result without a check.
    if (!effect) effect = engine::Node::create();
    effect->setPosition(position);
    return effect;
}

// Null when there is no lead or he is of another class, so callers have to test it.
PlayerObject* leadFighter() {
    return dynamic_cast<PlayerObject*>(getLeadFighter());
}

}  // namespace

// --- What is there at the start ---

void FightDisplayScene::InitSceneData() {
    FightScene::InitSceneData();
    Platform::get().logEventRecord(EventRecord::kDemoFightStarted);
}

void FightDisplayScene::InitMapEffect() {
    FightScene::InitMapEffect();
    AddSceneBackGroundEffectChild(makeEffect(kScenery, kMiddle));
}

SceneLogic* FightDisplayScene::AddSceneLogic() {
    return new FightDisplaySceneLogic(*this);
}

IControlLayer* FightDisplayScene::AddControlLayer() {
    return ControlLayer_FightDisplay::create();
}

void FightDisplayScene::LoadHeroData() {
    if (const FightDisplayManager* demo = FightDisplayManager::m_pMySelf) m_party = demo->GetFormation();
    // Only the first hero is made now; the others wait for AddHero. The controls nevertheless get
    // the whole party.
    createNextHero();
    if (m_pControlLayer) m_pControlLayer->setHeroList(m_party);
}

FighterObject* FightDisplayScene::createNextHero() {
    if (m_nHeroIndex >= m_party.size()) return nullptr;
    // The index moves on before the hero is made, so one without data is passed over and the next
    // call takes the one after him.
    const size_t index = m_nHeroIndex++;
    const HeroData* hero = FightDisplayManager::m_pMySelf->GetDataByUId(m_party[index]);
    FighterObject* fighter = hero ? FighterFactory::CreateHero(*hero) : nullptr;
    if (!fighter) return nullptr;
    const std::vector<Vec2>& places = stage().m_vecHeroPosition;
    // For a party larger than the stage has places for: index 3 would stand at 140, 190.
    const Vec2 besides(140, 100 + 30 * float(index));
    fighter->setPosition(index < places.size() ? places[index] : besides);
    return fighter;
}

void FightDisplayScene::AddHero() {
    // Must be read before createNextHero moves it on, otherwise each hero would get the energy of
    // the one after him.
    const size_t index = m_nHeroIndex;
    FighterObject* hero = createNextHero();
    if (!hero) return;
    hero->AddEffect(makeEffect(kArrivalFront, {}), "root", 1, true);
    hero->AddEffect(makeEffect(kArrivalBack, {}), "root", 0, true);
    playSound(kArrival, SoundSystem::kBattle);
    // Whoever comes after the end of the table keeps the energy he was made with.
    if (index < std::size(kEnergyOnArrival)) hero->SetEnergy(kEnergyOnArrival[index]);
}

// --- The fight ---

void FightDisplayScene::FightBegin() {
    FightScene::FightBegin();
    GuideSystem::m_pMySelf->StartGuide(kWalkLesson);
}

// The controls stay: lessons point at them.
void FightDisplayScene::FightPause() {
    // The base version isn't called, so all that a pause needs is here. FightResume undoes the
    // same things in the same order: a change in one belongs in the other too.
    m_bSceneActivity = false;
    m_eFightState = eFightState_pause;
    objects().ActiveAllFighter(false);
    EventSystem::m_pMySelf->PushEvent(EventId::kBattlePaused);
}

void FightDisplayScene::FightResume() {
    m_bSceneActivity = true;
    m_eFightState = eFightState_fighting;
    objects().ActiveAllFighter(true);
    EventSystem::m_pMySelf->PushEvent(EventId::kBattleResumed);
}

void FightDisplayScene::DeadCallFun(int64_t fighterId) {
    FightScene::DeadCallFun(fighterId);
    const FighterObject* fallen = objects().GetPlayerFighterById(fighterId);
    const int* end = std::end(kHeralds);
    if (!fallen || std::find(std::begin(kHeralds), end, fallen->m_Prop.m_nTemplateId) == end) return;
    // Equality makes the fifth death the only one that calls: the fourth is too early, and a sixth
    // does nothing.
    if (++m_nFallen == kHeraldsToFall) callBoss();
}

void FightDisplayScene::callBoss() {
    PlayerObject* lead = leadFighter();
    // Nothing happens when the demo isn't running, or when the lead already has his mark, which is
    // set further down and keeps a second call from bringing another boss.
    if (!VariableSystem::m_pMySelf->GetVariable(SettingKey::kDemoFightRunning) ||
        (lead && lead->m_bDemoHitDone))
        return;
    // The cast holds because AddControlLayer makes exactly this class; another layer there would
    // have to be matched here.
    auto& controls = static_cast<ControlLayer_FightDisplay&>(*m_pControlLayer);
    for (int i = 0; i < 4; ++i)
        controls.GetPlayerSkillBtn(i)->setTouchEnabled(true);
    if (lead) {
        lead->m_bDemoHitDone = true;
        lead->m_PinnedPosition = lead->getPosition();
        // The lead stands pinned for two seconds. The weak reference lets the timer find out that
        // he is gone by then instead of touching a destroyed fighter.
        const engine::Weak<PlayerObject> held(lead);
        after(2, [held] {
            if (held) held->m_PinnedPosition = {-1, -1};
        });
    }
    EffectCallMonster::CallMonster(kBossTemplate, FighterObject::eFighterCamp_Enemy, kBossPlace, -1,
                                   eCallMonsterMode_Monster, 1, FighterObject::eFighterFace_None);
    playSound(kRoar, SoundSystem::kBattle);
    if (engine::Node* warning = CreateEffectBody(kBossWarning, false, nullptr, true)) {
        warning->setPosition(kMiddle);
        AddSceneFrontEffectChild(warning);
    }
    // The controls stay hidden through the boss's entrance, the stories and the dark; lighten
    // shows them again. The hint made below hangs on the attack button and is removed three
    // seconds after that.
    controls.setActivity(false);
    controls.setVisible(false);
    m_pAttackHint = CreateEffectNode(kAttackGlow, 2, controls.GetNormalAttackBtn());
    after(2.3f, [] {
        SoundSystem::m_pMySelf->RecoverBackgroundMusic();
        music::play("ql_resource/media/begin_battle2.mp3");
    });
}

// --- The boss, and the friends who come in the dark ---

bool FightDisplayScene::bossEnter(int64_t objectId, std::function<void()> onEntered) {
    // Remembered now, because the scene may have been stopped or started by the time the story is
    // over. introduceBoss uses it to choose between FightResume and FightPause.
    const bool wasActive = m_bSceneActivity;
    engine::Action* play = nullptr;
    if (engine::Node* entrance = CreateEffectBody(kEntrance, false, &play, true)) {
        entrance->setPosition(kMiddle);
        AddUIChild(entrance);
        if (play) entrance->runAction(play);
    }
    // The story waits 2.3 seconds for the entrance, even if that effect couldn't be made.
    // onEntered is called before the boss is introduced.
    after(2.3f, [this, objectId, wasActive, onEntered = std::move(onEntered)] {
        AddStory(kBossSeen, [this, objectId, wasActive, onEntered] {
            if (onEntered) onEntered();
            introduceBoss(objectId, wasActive);
        });
    });
    return true;
}

void FightDisplayScene::introduceBoss(int64_t objectId, bool wasActive) {
    // Two things run side by side from here: the boss's own command, which ends with him standing,
    // and the timer below, which goes on to the next story. If the boss isn't found, the timer
    // still carries the script on.
    if (FighterObject* boss = objects().GetPlayerFighterById(objectId)) {
        boss->SetIsAniCtrl(true);
        boss->PushCommand_FightDisplay(
            [this, objectId, wasActive] {
                // Looked up again by id, since the command ends later and the fighter from above
                // may no longer exist. The scene is resumed or paused whether he is found or not.
                if (FighterObject* arrived = objects().GetPlayerFighterById(objectId)) {
                    arrived->SetFighterState(FighterObject::eFighterState_Stand);
                    arrived->SetIsAniCtrl(false);
                    arrived->PlayStand();
                }
                wasActive ? FightResume() : FightPause();
            },
            false);
    }
    after(3.7f, [this] {
        objects().ActiveAllFighter(false);
        AddStory(kBossSpeaks, [this] {
            // Stopped again after the story, so that everybody stands still while it gets dark.
            // They stay so until lighten wakes them.
            objects().ActiveAllFighter(false);
            after(0.5f, [this] { darken(); });
        });
    });
}

void FightDisplayScene::darken() {
    constexpr float kMore = 100, kPause = 0.8f;
    if (FighterObject* lead = getLeadFighter()) {
        // The mask is 100 wider than the scene and starts at -50, so it reaches 50 beyond each
        // side.
        SkillMaskLayer* dark =
            SkillMaskLayer::create({0, 0, 0, 255}, getSceneWidth() + kMore, getSceneHeight() + kMore);
        dark->setPosition(-kMore / 2, 0);
        dark->setVisible(true);
        // Starts out invisible, otherwise the dark would be there at once and the fade would have
        // nothing to show.
        dark->setOpacity(0);
        dark->runAction(engine::fadeIn(0.5f));
        m_pDark = dark;
        m_pDarkEffect = makeEffect(kDark, {});
        lead->getParent()->addChild(m_pDark, 0);
        lead->getParent()->addChild(m_pDarkEffect, 1);
    }
    hideUI();
    // The friends come at 0, 0.8 and 1.6 seconds, and the story begins at 2.4, one pause after the
    // last of them. This runs without a lead too; only the mask is missing then.
    for (int i = 0; i < 3; ++i)
        after(kPause * float(i), [this] { AddHero(); });
    after(kPause * 3, [this] { AddStory(kFriendsSpeak, [this] { lighten(); }); });
}

void FightDisplayScene::lighten() {
    objects().ActiveAllFighter(true);
    // Both are null if there was no lead when it got dark. Clearing them also drops the last hold
    // on the removed nodes.
    for (engine::Ref<engine::Node>* node : {&m_pDark, &m_pDarkEffect}) {
        if (*node) (*node)->removeFromParent();
        *node = nullptr;
    }
    if (FighterObject* lead = getLeadFighter()) lead->getParent()->addChild(makeEffect(kLight, {}), 1);
    showUI();
    m_pControlLayer->setVisible(true);
    m_pControlLayer->setActivity(true);
    after(3, [this] {  // by then he has seen where to strike
        if (m_pAttackHint) m_pAttackHint->removeFromParent();
        m_pAttackHint = nullptr;
    });
}

// --- The end ---

void FightDisplaySceneLogic::isFighterCanBeEnd() {
    constexpr int kBeatOne = 2, kKillSome = 4;
    // Used without a check, as FightScene::Init refuses to start when no stage is selected.
    const JourneySingleData& stage = *journey().getJourneySingleData();
    if (stage.m_nWinCondition == kBeatOne) {  // he may come late
        const FighterObject* target = objects().GetPlayerFighterById(stage.m_nWinParameter);
        // Once seen alive he counts as seen for good. Until then the win condition isn't even
        // asked; after his death the flag is still set, and the check below can decide.
        m_bTargetSeen = m_bTargetSeen || (target && !target->IsDead());
        if (!m_bTargetSeen) return;
    }
    if (!winCondition()) return;
    // In these two cases enemies may still be standing when the battle is won, so their whole camp
    // is told to die.
    if (stage.m_nWinCondition == kBeatOne || stage.m_nWinCondition == kKillSome)
        objects().NotifyFighterDie(FighterObject::eFighterCamp_Enemy);
    EventSystem::m_pMySelf->PushEvent(EventId::kStarsDecided);
    // Result 0 is a victory, and -1 stands in for a fighter's id. There is no branch for a defeat,
    // which is why this battle can't be lost here.
    m_scene.FightEnd(-1, 0, true, [this] { m_scene.ShowWin(); });
}

void FightDisplayScene::FightEnd(int64_t fighterId, int result, bool slowMotion,
                                 std::function<void()> onDone) {
    FightScene::FightEnd(fighterId, result, slowMotion, std::move(onDone));
    Platform::get().logEventRecord(EventRecord::kDemoFightEnded);
}

// The boss freezes in the middle of his fall, and the ground shakes.
void FightDisplayScene::DoSlowMotion(std::function<void()> done) {
    if (!m_pSceneCamera) return;
    GuideSystem::m_pMySelf->Next();
    m_pSceneCamera->doSlowMotion(0.2f, 2, nullptr);
    const auto setBossSpeed = [](float scale) {
        // Looked up at each call, because a story lies between the two calls and the boss may be
        // gone after it.
        if (FighterObject* boss = objects().GetPlayerFighterById(kBossId)) boss->SetSkeletonTimeScale(scale);
    };
    // The fall runs for 0.4 seconds, then the boss stands frozen for as long as the story takes.
    // Only afterwards does he move again, with the crash and the shaking, and done follows a
    // second later.
    after(0.4f, [this, setBossSpeed, done = std::move(done)] {
        setBossSpeed(0);
        AddStory(kBossFrozen, [this, setBossSpeed, done] {
            setBossSpeed(1);
            playSound(kCrash, SoundSystem::kBattle);
            AddSceneFrontEffectChild(makeEffect(kLastBlow, {695, 380}));
            ShakeSceneUpDown();
            after(1, done);
        });
    });
}

void FightDisplayScene::ShakeSceneUpDown() {
    constexpr int kShaking = 9999, kSteps = 48;
    // An earlier shake is ended first, otherwise two would move the same node against each other.
    // It may have left the map 20 too low, so the origin is read from the scene and not from the
    // map.
    m_pMapRoot->stopActionByTag(kShaking);
    const Vec2 origin = getPosition();
    m_pMapRoot->setPosition(origin);
    std::vector<engine::Action*> steps;
    for (int step = 1; step <= kSteps; ++step) {
        steps.push_back(engine::delay(1.0f / 24));
        // Odd steps are 20 lower, even ones back at the origin: 48 steps of 1/24 second make two
        // seconds. The last place after the loop brings the map home even if the number of steps
        // becomes odd.
        steps.push_back(engine::place(step % 2 ? origin + Vec2(0, -20) : origin));
    }
    steps.push_back(engine::place(origin));
    engine::Action* shaking = engine::sequence(steps);
    shaking->setTag(kShaking);
    m_pMapRoot->runAction(shaking);
}

void FightDisplayScene::ShowWin() {
    m_eFightState = eFightState_result;
    // Noted before the procedure changes, so that whatever comes next already finds the demo
    // marked as seen.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kDemoFightSeen, true);
    SetActiveProcedure(AppServices::get().m_bFightDisplayAfterLogin ? Procedure::CreatePlayer
                                                                    : Procedure::Update);
}

void FightDisplayScene::ShowFailed() {
    m_eFightState = eFightState_result;
    playSound(kDefeat);
    EventSystem::m_pMySelf->PushEvent(EventId::kShowBattleDefeat);
}
