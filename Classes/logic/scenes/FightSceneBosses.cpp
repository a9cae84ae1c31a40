// The story's battles: bosses, what fallen monsters leave, and the little map of the way.

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Find.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/FightScene.h"
#include "records/Journey.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "tables/JourneyTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "ui/AnimationEx.h"
#include "ui/UISystem.h"
#include "ui/WidgetItemIcon.h"

using engine::call;
using engine::delay;
using engine::sequence;
using engine::Vec2;

namespace {

// With this condition m_nWinParameter is an x in the scene, which littleMapTick takes as the
// length of the way.
constexpr int kReachPlace = 3;  // JourneySingleData::m_nWinCondition
// MonsterItemData::m_nBossKind.
constexpr int kWithStory = 1;
// Both kinds have a story, but of different sorts: bossStoryOf gives kWithStory the kBoss one and
// kWithEntrance the kGreatBoss one.
constexpr int kWithEntrance = 2;

// Looks up the table row by template id, not by object id. bossStoryOf tests the result for null
// before it reads the kind.
const MonsterItemData* monsterOf(const FighterObject& fighter) {
    return MonsterDataManager::m_pMySelf->GetDataById(fighter.m_Prop.m_nTemplateId);
}

}  // namespace

// A boss's story comes when he can be seen.
void FightScene::bossLogicTick() {
    for (int64_t id : bossTopBarTick()) {
        const FighterObject* boss = objects().GetPlayerFighterById(id);
        if (!boss) continue;
        // The point tested lies half a body width to the right of his position, so a boss 120 wide
        // at x 900 tells his story once x 960 is in view.
        const Vec2 edge = boss->getPosition() + Vec2(float(boss->m_Prop.m_nBodyWidth / 2), 0);
        const int story = m_pSceneCamera->isInShowRect(edge) ? bossStoryOf(id) : 0;
        if (story > 0) AddStory(story, nullptr);
    }
}

// Gives 0 for a fighter who is gone, for one without a table row and for one of any other kind.
// Callers take 0 as "nothing to tell".
int FightScene::bossStoryOf(int64_t objectId) const {
    const FighterObject* fighter = objects().GetPlayerFighterById(objectId);
    const MonsterItemData* monster = fighter ? monsterOf(*fighter) : nullptr;
    if (!monster) return 0;
    if (monster->m_nBossKind == kWithStory) return storyOf(kBoss);
    return monster->m_nBossKind == kWithEntrance ? storyOf(kGreatBoss) : 0;
}

// onDone is called on both ways, after the story or at once when there is none. makeEntrance
// counts on this, because its onDone lets the held fight go on.
void FightScene::bossStory(int64_t objectId, std::function<void()> onDone) {
    const int story = bossStoryOf(objectId);
    if (story > 0)
        AddStory(story, std::move(onDone));
    else
        onDone();
}

// Holds the fight, announces the boss and waits 2.3 seconds. Then onEntered runs before
// makeEntrance, so whatever it does to the boss is done when he is looked up. The hold ends only
// in makeEntrance, by letFightGoOn.
bool FightScene::bossEnter(int64_t objectId, std::function<void()> onEntered) {
    holdFight();
    EventSystem::m_pMySelf->PushEvent(EventId::kBossEnters);
    after(2.3f, [this, objectId, onEntered = std::move(onEntered)] {
        if (onEntered) onEntered();
        makeEntrance(objectId);
    });
    return true;
}

void FightScene::makeEntrance(int64_t objectId) {
    if (m_eFightType == eFightType_Stage6) hideForStory();
    // Each way through the entrance has to end here, or the hold taken in bossEnter would stay. In
    // stage 6 the scripted scene starts right after the fight is released and stops the fighters
    // again by itself.
    const auto goOn = [this, objectId] {
        letFightGoOn();
        if (m_eFightType == eFightType_Stage6) tellStage6(objectId);
    };
    FighterObject* boss = objects().GetPlayerFighterById(objectId);
    if (!boss) return goOn();
    // The flag stays set while the Enter command plays, and is taken back when he has arrived.
    boss->SetIsAniCtrl(true);
    boss->PushCommand(
        AvatarData::Enter,
        [this, objectId, goOn] {
            // He is looked up again by id, because he may have gone while the animation was
            // playing. If so, bossStory finds no story and calls goOn at once.
            if (FighterObject* arrived = objects().GetPlayerFighterById(objectId)) {
                arrived->SetFighterState(FighterObject::eFighterState_Stand);
                arrived->SetIsAniCtrl(false);
                arrived->PlayStand();
            }
            bossStory(objectId, goOn);
        },
        false);
}

void FightScene::ShowMonsterReward(int64_t objectId) {
    // Offsets from the feet, one for each reward in turn. The ninth reward (i = 8) uses the first
    // offset again, 100 to the right.
    static const Vec2 kWays[] = {{100, 0},  {47, -55},   {47, 55},   {-30, -70},
                                 {-30, 70}, {-102, -55}, {-102, 55}, {-150, 0}};
    const FighterObject* fighter = objects().GetPlayerFighterById(objectId);
    if (!fighter) {
        engine::log("the dead object id %lld is not in object manager", static_cast<long long>(objectId));
        return;
    }
    // Null means that this monster leaves nothing. The fighter himself must still be in the object
    // manager, since his position, height and z order are read below.
    const PB_MonsterInfo* left = journey().getMonsetReward(objectId);
    if (!left) return;
    const Vec2 feet = fighter->getPosition();
    const Vec2 start = feet + Vec2(0, float(fighter->m_Prop.m_nBodyHeight / 2));
    for (int i = 0; i < left->droprewards_size(); ++i) {
        const PB_Reward& reward = left->droprewards(i);
        Vec2 landing = feet + kWays[size_t(i) % std::size(kWays)];
        // A chest that would land out of view falls at his feet instead, so that the player sees
        // it open.
        if (!m_pSceneCamera->isInShowRect(landing)) landing = feet;
        flyReward(start, landing, *fighter, reward.rewardvalue(), reward.type(), reward.amount());
    }
}

// A chest jumps out, opens, and goes when what was in it has flown to its counter.
void FightScene::flyReward(Vec2 from, Vec2 to, const FighterObject& fallen, int id, int type, int count) {
    engine::Ref<engine::Widget> chest = engine::Widget::create();
    chest->setPosition(from);
    AddObject(chest, fallen.getLocalZ(), fallen.getTag());
    engine::Ref<engine::ImageView> closed =
        engine::ImageView::create("ql_resource/image/battlewiget/icon_baoxiang_01.png");
    chest->addChild(closed);
    // The icon is in the chest from the start, but at scale 0, so nothing shows until the chest
    // has opened. Cascading opacity lets the later fadeOut reach its children too.
    engine::Ref<WidgetItemIcon> icon = WidgetItemIcon::create(id, type, WidgetItemIcon::Medium);
    icon->setCascadeOpacity(true);
    icon->setScale(0);
    chest->addChild(icon, 9999);

    // Places on the screen, not in the scene: one for gold and one for everything else.
    const Vec2 counter = type == PB_Reward::gold ? Vec2(289, 593) : Vec2(454, 594);
    // The icon ends its flight in the UI layer, outside this scene, so the callback must not count
    // on the scene still being there.
    const engine::Weak<FightScene> scene(this);
    const auto flyToCounter = [scene, icon, counter, type, count] {
        // The place is measured while the icon still hangs in the chest, since it depends on the
        // parents. The captured Ref keeps the icon alive between removeFromParent and addChild.
        const Vec2 place = icon->toWorldFromAnchor({});
        icon->removeFromParent();
        icon->setPosition(place);
        UISystem::m_pMySelf->GetUILayer()->addChild(icon);
        // Scaling (0.2 + 0.3), moving and fading all take 0.5 seconds. The reward is counted only
        // after that, when the icon has arrived, and then the icon goes.
        icon->runAction(sequence(
            {engine::spawn({sequence({engine::scaleTo(0.2f, 0.6f), engine::scaleTo(0.3f, 0.2f)}),
                            engine::easeOut(engine::moveTo(0.5f, counter), 0.5f), engine::fadeOut(0.5f)}),
             call([scene, type, count] {
                 if (scene) scene->FlyDropReward(type, count);
             }),
             engine::removeSelf()}));
    };
    // The jump takes 0.5 seconds and the pause after it 0.3 to 0.7, as lrand48() % 5 + 3 gives 3
    // to 7 tenths. The lid goes 0.2 seconds before the icon rises, and the icon leaves 0.4 seconds
    // after it began to rise. The chest is removed 0.5 seconds later.
    chest->runAction(sequence(
        {engine::jumpTo(0.5f, to, 20, 2), delay(float(lrand48() % 5 + 3) * 0.1f),
         call([chest = chest.get()] { CreateEffectBodyEx(1046, chest, 0, {}, false, true); }),
         call([closed] { closed->removeFromParent(); }), delay(0.2f), call([icon] {
             icon->runAction(engine::spawn({engine::scaleTo(0.2f, 0.6f), engine::moveBy(0.2f, {0, 50})}));
         }),
         delay(0.4f), call(flyToCounter), delay(0.5f), engine::removeSelf()}));
}

// Gold adds its amount, while any other reward counts as one thing whatever its amount: 500 gold
// adds 500, five pieces of an item add 1.
void FightScene::FlyDropReward(int type, int count) {
    JourneySceneDataManager::PickedUp& pickedUp = journey().getPickedUp();
    const bool isGold = type == PB_Reward::gold;
    if (isGold)
        pickedUp.m_llGold += count;
    else
        ++pickedUp.m_llOther;
    EventSystem::m_pMySelf->PushEvent(isGold ? EventId::kGoldPickedUp : EventId::kThingPickedUp);
}

void FightScene::addLittleMap() {
    if (!mode().isStory) return;
    m_nLittleMapTargetId = m_pJourneySingleData->m_llLittleMapTarget;
    // A negative target means that the stage has no little map. The widget pointers then stay
    // null, and littleMapTick returns at its first line.
    if (m_nLittleMapTargetId < 0) return;
    m_pLittleMap = engine::layout::load("ql_resource/ui/LittleMap.LayoutJson");
    if (!m_pLittleMap) return;
    addChild(m_pLittleMap, 10);
    m_pLittleMapMonster = engine::find<engine::Widget>(m_pLittleMap, "Image_monster");
    m_pLittleMapHero = engine::find<engine::Widget>(m_pLittleMap, "Image_hero");
    m_pLittleMapBar = engine::find<engine::LoadingBar>(m_pLittleMap, "ProgressBar_bar");
    if (m_pLittleMapBar) m_pLittleMapBar->setPercent(0);
}

void FightScene::littleMapTick() {
    if (!m_pLittleMapBar || !m_pLittleMapMonster || !m_pLittleMapHero) return;
    const JourneySingleData& stage = *m_pJourneySingleData;
    // The way ends at the x to be reached if that is how the stage is won, and otherwise at the
    // end of the scene.
    const float way = stage.m_nWinCondition == kReachPlace ? float(stage.m_nWinParameter) : getSceneWidth();
    if (way <= 0) return;
    const float width = m_pLittleMapBar->getContentSize().width;
    // A share of 0 is the left end of the bar, 0.5 its middle and 1 its right end. With a bar 400
    // wide in a parent 500 wide, a share of 0.25 puts the marker at 250 - 100 = 150.
    const auto place = [width](engine::Widget& marker, float share) {
        const float middle = marker.getParent()->getContentSize().width / 2;
        marker.setPositionX(middle + width * (share - 0.5f));
    };
    const IObject* target = objects().GetObjectById(m_nLittleMapTargetId);
    // The target of a stage's little map has to be a fighter, as the cast takes it for one. On a
    // way of 4000, a target 200 wide at x 1900 stands at (1900 + 100) / 4000 = 0.5, and a hero at
    // x 1100 at (1100 - 100) / 4000 = 0.25.
    const int half = target ? static_cast<const FighterObject*>(target)->m_Prop.m_nBodyWidth / 2 : 0;
    // When the target is gone, its marker and the bar stay where they were last, and only the
    // hero's marker moves on.
    if (target) {
        const float share = (target->getPositionX() + float(half)) / way;
        place(*m_pLittleMapMonster, share);
        m_pLittleMapBar->setPercent(share * 100);
    }
    const FighterObject* hero = objects().getMainHero();
    // When the main hero has fallen or is missing, the marker follows the friend who is farthest
    // to the right.
    if (!hero || hero->IsDead()) hero = objects().getRightmostFriend(false);
    if (hero && !hero->IsDead()) place(*m_pLittleMapHero, (hero->getPositionX() - float(half)) / way);
}
