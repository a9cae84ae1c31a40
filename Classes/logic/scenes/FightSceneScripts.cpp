// The stages of the story that are told in a way of their own.

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Config.h"
#include "engine/Director.h"
#include "logic/effects/EffectCallMonster.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/ControlLayers.h"
#include "logic/scenes/FightScene.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetTheatre.h"

using engine::Vec2;

namespace {

constexpr int kCountedMonster = 1010103;  // of stage 1: the eighth death calls for help
constexpr int kKilledForHelp = 8;
constexpr int kFocusMaskZ = 3000;  // before everybody but the two whom all look at

// Gives the fighters in the order of the object list, and the dead too while they are still in it.
// The scripts that take back() therefore get the last match in that list.
std::vector<FighterObject*> fightersOf(std::initializer_list<int> templateIds) {
    std::vector<FighterObject*> result;
    for (const auto& object : objects().GetObjectList()) {
        FighterObject* fighter = static_cast<FighterObject*>(object.get());
        for (int id : templateIds)
            if (fighter->m_Prop.m_nTemplateId == id) result.push_back(fighter);
    }
    return result;
}

bool isFriendAmong(const std::vector<FighterObject*>& fighters) {
    return std::any_of(fighters.begin(), fighters.end(), [](const FighterObject* one) {
        return one->GetFighterCamp() == FighterObject::eFighterCamp_Own && !one->IsDead();
    });
}

// Can give null, so callers test the result before they use it.
FighterObject* callFriend(int monsterId, Vec2 position) {
    return EffectCallMonster::CallMonster(monsterId, FighterObject::eFighterCamp_Own, position, -1,
                                          eCallMonsterMode_Monster, 1, FighterObject::eFighterFace_Right);
}

}  // namespace

void FightScene::hideControls() {
    if (!m_pControlLayer) return;
    m_pControlLayer->setActivity(false);
    m_pControlLayer->setVisible(false);
}

void FightScene::showControls() {
    if (!m_pControlLayer) return;
    m_pControlLayer->setActivity(true);
    m_pControlLayer->setVisible(true);
}

// Scripts call this again in the callback of a story, when the hidden state has to go on after it.
// showAfterStory is the way back.
void FightScene::hideForStory() {
    WidgetTheatre::ShowTheatreMode();
    hideUI();
    EventSystem::m_pMySelf->PushEvent(EventId::kBattleWindowAway);
    hideControls();
}

void FightScene::showAfterStory() {
    WidgetTheatre::HideTheatreMode();
    showControls();
    showUI();
    EventSystem::m_pMySelf->PushEvent(EventId::kBattleWindowBack);
}

// Mostly follows ActiveAllFighter(false), so that only the named ones move. With wakeUp their
// state machines are switched on as well; stage 1 wants that, stages 4 and 19 do not.
void FightScene::activate(std::initializer_list<int> templateIds, bool wakeUp) {
    for (FighterObject* fighter : fightersOf(templateIds)) {
        fighter->SetIsActive(true);
        if (wakeUp) fighter->SetStateMachineState(true);
    }
}

void FightScene::onScriptedDeath(int templateId) {
    // The counter grows only for the counted monster, because the id is tested first. It starts
    // again at 0 after the eighth death.
    if (templateId == kCountedMonster && ++m_nSpecialKillCount >= kKilledForHelp) {
        m_nSpecialKillCount = 0;
        tellStage1();
    }
    // No stage is asked for here: the template ids alone decide whether anything happens.
    onStage19Death(templateId);
}

// --- New skills: the first two stages ---

void FightScene::ShowSkillOpen() {
    // Controls and fighters stand still from here until SkillOpenEnd, so every way out of this
    // method has to lead there. Other stages go there at once.
    if (m_pControlLayer) m_pControlLayer->setActivity(false);
    objects().setAcivity(false);
    if (m_eFightType != eFightType_Stage1 && m_eFightType != eFightType_Stage2) return SkillOpenEnd();

    addMaskRef();
    if (FighterObject* lead = objects().getMainHero()) lead->SetEnergy(1000);
    // Gives back the mask taken above, then ends the lesson. It is handed to the last skill shown,
    // so it runs once.
    const auto end = [this] {
        releaseMaskRef();
        SkillOpenEnd();
    };
    // Stage 1 shows skills 1 and 2, the second when the first has landed. Stage 2 shows only skill
    // 3.
    if (m_eFightType == eFightType_Stage1)
        ShowSkillOpenAction(1, [this, end] { ShowSkillOpenAction(2, end); });
    else
        ShowSkillOpenAction(3, end);
}

// The skill's button grows in the middle of the screen and flies to its place. Who comes back without a skill
// in that place has nothing to be shown.
void FightScene::ShowSkillOpenAction(int skillIndex, std::function<void()> done) {
    // Null when the control layer is of another kind, and empty later if it goes away during the
    // delays. Without controls or icon, done is called at once, so the chain of lessons never
    // stops here.
    const engine::Weak<ControlLayer_DynamicShowSkill> controls =
        dynamic_cast<ControlLayer_DynamicShowSkill*>(m_pControlLayer.get());
    const std::string icon = controls ? controls->getSkillIcon(skillIndex) : "";
    if (icon.empty()) return done();
    // Indexed by the skill's number, 1 to 3; the empty first entry only fills place 0.
    static const Vec2 kPlaces[] = {{}, {920, 150}, {985, 218}, {1082, 227}};
    const engine::Config& config = engine::Config::get();
    // It is copied into the delayed callback below. That works because its reference is to the
    // Config object itself, not to a local of this method.
    const auto value = [&config](const char* key) {
        return config.getFloat(std::string("skill.") + key, 0.3f);
    };
    const float wait = value("showicondelaytime"), grow = value("scalebigtime"),
                hold = value("scalebigdelaytime"), shrink = value("scalelittletime");
    const auto fly = [](engine::Action* scale, engine::Action* move, float rate) {
        return engine::spawn({engine::easeIn(scale, rate), engine::easeIn(move, rate)});
    };
    const engine::Size window = engine::Director::get().getWinSize();
    const Vec2 middle(window.width / 2, window.height / 2);
    if (engine::Node* light = CreateEffectEx(1230, 0, middle, false, true)) AddUIChild(light);

    after(value("effectdelaytime"), [=, done = std::move(done)] {
        PlayerSkillBt* button = PlayerSkillBt::create(0.25f, 0.1f);
        button->setPosition(middle);
        button->setTopIconImg(icon);
        AddUIChild(button);
        // The setting for y is negated, so a positive value moves the button down.
        const Vec2 aside(value("scalebigposx"), -value("scalebigposy"));
        button->runAction(
            engine::sequence({engine::delay(wait),
                              fly(engine::scaleTo(grow, value("scalebigvalue")), engine::moveBy(grow, aside),
                                  value("scalebigeasein")),
                              engine::delay(hold),
                              fly(engine::scaleTo(shrink, 1), engine::moveTo(shrink, kPlaces[skillIndex]),
                                  value("easelittlein")),
                              engine::call([=] {
                                  // The real button appears when the flying one lands, just before
                                  // that is removed, so there is no gap between the two.
                                  if (controls) controls->showSkill(skillIndex);
                                  ShakeScene();
                              }),
                              engine::removeSelf()}));
        // The same four times make up the sequence above, so done comes when the button has
        // landed. A step added there must be added here too: with 0.3 for each, it is 1.2 seconds.
        after(wait + grow + hold + shrink, done);
    });
}

void FightScene::SkillOpenEnd() {
    m_bTeaches = false;
    if (m_pControlLayer) m_pControlLayer->setActivity(true);
    // Everybody moves again, also when no tutorial follows. If one starts, the fighters are
    // stopped once more below.
    objects().setAcivity(true);

    // The tutorial of a stage that is new to the player: he learns on a battle that stands still.
    const JourneySceneDataManager& journey = *JourneySceneDataManager::m_pMySelf;
    const int stage = m_pJourneySingleData->m_nId, type = journey.getCurrentJourneyType();
    // Newest means that the stage belongs to the type being played, that this is Normal or Elite,
    // and that no higher stage of the type has been reached.
    const bool isNewest = m_pJourneySingleData->m_Group.m_nType == type &&
                          (type == JourneyType::Normal || type == JourneyType::Elite) &&
                          stage == journey.getMaxJourneyId(type);
    const int guide = stage == 1 ? 5 : stage == 2 ? 7 : -1;
    // The order matters: StartGuide is called only for a newest stage that has a guide. If it
    // refuses, the battle simply goes on.
    if (!isNewest || guide == -1 || !GuideSystem::m_pMySelf->StartGuide(guide)) return;
    if (FighterObject* lead = objects().getMainHero()) lead->AddEnergy(1000);
    objects().setAcivity(false);
    // Who is just striking has no skills, and nothing ends his stroke before he uses one.
    if (m_pControlLayer) m_pControlLayer->setProtagonistSkillEnabled(true);
}

// --- Stage 1: help arrives ---

bool FightScene::isSureOfHits(const FighterObject& fighter) const {
    return m_eFightType == eFightType_Stage1 && fighter.GetFighterCamp() == FighterObject::eFighterCamp_Own;
}

// A new skill is met, shown or tried: the next lesson may follow at its end.
bool FightScene::isTeaching() const {
    if (m_bTeaches || GuideSystem::m_pMySelf->IsGuiding()) return true;
    const FighterObject* lead = objects().getMainHero();
    // A dead lead holds up no story; otherwise a pending skill of his could keep tellStage1
    // waiting.
    return lead && !lead->IsDead() && (lead->m_bPassiveSkillPending || lead->IsSkillCasting());
}

// Who arrives ends the fight alone, and the party looks on. When no friend is among them, it goes on itself.
// A lesson comes first.
void FightScene::tellStage1() {
    if (isTeaching())
        return after(0.5f, [this] {
            // Asks again every half second until the lesson is over, and gives up when the battle
            // has been decided meanwhile.
            if (m_pSceneLogic->isActive()) tellStage1();
        });
    // All stop now. After 1 second the camera changes and the bars go, at 1.5 seconds 1010107
    // wakes, and at 3 seconds story 8 is asked for, with a delay of 0.6.
    objects().ActiveAllFighter(false);
    after(1, [this] {
        if (auto* camera = dynamic_cast<FightSceneCamera1_1*>(m_pSceneCamera.get()))
            camera->SetSpecialCamera(true);
        hideForStory();
        after(0.5f, [this] {
            activate({1010107}, true);
            after(1.5f, [this] {
                AddStory(
                    8,
                    [this] {
                        const auto help = {1010108, 1010101, 1010105};
                        // All the helpers are woken before anybody asks for a friend, so they
                        // fight even if the party goes on itself.
                        activate(help, true);
                        if (!isFriendAmong(fightersOf(help))) return;
                        hideForStory();
                        objects().ActiveAllFighter(false);
                        // Needed a second time, because the line before stopped the helpers along
                        // with everybody else.
                        activate(help, true);
                    },
                    0.6f);
            });
        });
    });
}

// --- Stage 4: everybody looks at one of them ---

bool FightScene::isInFocus(const FighterObject& fighter) const {
    const int id = fighter.m_Prop.m_nTemplateId;
    return m_eFightType == eFightType_Stage4 && (id == 1010401 || id == 1010405);
}

void FightScene::SpecialLogic_1_4() {
    // Happens once in a battle, and only after it has been armed.
    if (!m_bSpecialFocusArmed || m_bSpecialFocusDone) return;
    const auto candidates = fightersOf({1010405});
    // Nothing has been marked as done yet, so the next call tries again until he is there.
    if (candidates.empty()) return;
    for (FighterObject* fighter : candidates)
        fighter->SetEnergy(100);
    FighterObject* focus = candidates.back();
    m_bSpecialFocusDone = true;
    // The cast is unchecked: stage 4 has to run with this camera.
    auto* camera = static_cast<FightSceneCamera1_4*>(m_pSceneCamera.get());
    camera->SetCameraFocus(focus);
    objects().ActiveAllFighter(false);
    hideForStory();
    // Must follow ActiveAllFighter(false), which stops these two as well.
    activate({1010401, 1010405}, false);

    engine::ImageView* dark = engine::ImageView::create("ql_resource/image/common/black_block.png");
    dark->setNineSlice(true, {3, 3, 1, 1});
    dark->setAnchorPoint({0, 0});
    // Reaches 50 beyond the scene on both sides: for a width of 2000 it goes from x -50 to 2050.
    // The anchor at the lower left corner makes that simple.
    dark->setContentSize({getSceneWidth() + 100, getSceneHeight() + 100});
    dark->setPosition(-50, 0);
    dark->setOpacity(0);
    dark->runAction(engine::fadeIn(0.5f));
    // It shares the parent of the focused fighter, so that its z is compared with those of the
    // fighters.
    focus->getParent()->addChild(dark, kFocusMaskZ);

    // The Ref keeps the dark picture alive through the 5 seconds and the story. The callback then
    // undoes everything done above: darkness, camera, bars and standstill.
    after(5, [this, camera, dark = engine::Ref<engine::ImageView>(dark)] {
        AddStory(20, [this, camera, dark] {
            dark->runAction(engine::sequence({engine::fadeOut(0.5f), engine::removeSelf()}));
            camera->SetCameraFocus(nullptr);
            showAfterStory();
            objects().ActiveAllFighter(true);
        });
    });
}

// --- Stage 6: a friend comes against the boss ---

void FightScene::tellStage6(int64_t bossId) {
    hideForStory();
    objects().ActiveAllFighter(false);
    const auto setBossActive = [bossId](bool active) {
        if (FighterObject* boss = objects().GetPlayerFighterById(bossId)) boss->SetIsActive(active);
    };
    // The boss alone moves for half a second and then stands still with the rest.
    setBossActive(true);
    after(0.5f, [setBossActive] { setBossActive(false); });
    after(3.6f, [this] {
        objects().ActiveAllFighter(false);
        // At 3.6 seconds the ally is placed but held still until story 27, which starts 1.4
        // seconds later, has been told. He is held weakly, since he may be gone by then; the story
        // goes on without him.
        const engine::Weak<FighterObject> ally(callFriend(1010611, {2432, 270}));
        if (ally) ally->SetIsActive(false);
        after(1.4f, [this, ally] {
            AddStory(27, [this, ally] {
                objects().ActiveAllFighter(false);
                hideForStory();
                if (ally) ally->SetIsActive(true);
                // The ally has 1.8 seconds to himself before the others move and the bars come
                // back.
                after(1.8f, [this] {
                    objects().ActiveAllFighter(true);
                    showAfterStory();
                });
            });
        });
    });
}

// --- Stage 19: a duel, and who comes after it ---

void FightScene::SpecialLogic_2_9() {
    if (!m_bSpecialFocusArmed || m_bSpecialFocusDone) return;
    const auto candidates = fightersOf({1020909});
    if (candidates.empty() || fightersOf({1020910}).empty()) return;  // nobody would end their duel
    // The camera follows 1020909, while only 1020910 is set active below. Stage 19 has to run with
    // this camera, as the cast is unchecked.
    static_cast<FightSceneCamera2_9*>(m_pSceneCamera.get())->SetCameraFocus(candidates.back());
    m_bSpecialFocusDone = true;
    objects().ActiveAllFighter(false);
    hideForStory();
    activate({1020910}, false);
}

// Undoes what SpecialLogic_2_9 set up. The camera is tested here, because the deaths that lead to
// this are told apart by template id, not by stage.
void FightScene::endDuel() {
    if (auto* camera = dynamic_cast<FightSceneCamera2_9*>(m_pSceneCamera.get()))
        camera->SetCameraFocus(nullptr);
    objects().ActiveAllFighter(true);
    showAfterStory();
}

void FightScene::onStage19Death(int templateId) {
    // The death of 1020910 brings story 40, then the ally 1020912, then story 41, after which the
    // ally alone is active. The death of 1020909 brings story 42, and only then does everybody
    // fight again.
    if (templateId == 1020910) {
        AddStory(40, [this] {
            if (FighterObject* ally = callFriend(1020912, {700, 240})) ally->SetEnergy(100);
            AddStory(
                41,
                [this] {
                    if (fightersOf({1020912}).empty()) return endDuel();  // not every package has him
                    objects().ActiveAllFighter(false);
                    hideForStory();
                    activate({1020912}, false);
                },
                1);
        });
    } else if (templateId == 1020909) {
        AddStory(
            42,
            [this] {
                endDuel();
                // Set only after the duel. From then on the 1020911 notice opponents by a range of
                // 500.
                for (FighterObject* fighter : fightersOf({1020911}))
                    fighter->m_Prop.m_nDiscoverRange = 500;
            },
            1);
    }
}
