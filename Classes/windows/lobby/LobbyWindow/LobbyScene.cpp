/*
 * Builds the scrolling town, reacts to touches on its buildings and keeps their effects in step
 * with the player's state. load() comes first, as it sets the root and the scroll view;
 * addBuildings() then swaps in the buildings and fills m_buildings, the array that touches, ticks
 * and reminders share. tick() shifts the layers and draws the view back from the ends, while
 * tickBuildings() handles the boss label, two dots and the pulse at the arena. remind() and
 * showMail() apply news from outside. When the boss appears, tickBuildings() merely pushes an
 * event instead of calling remind().
 */
#include "windows/lobby/LobbyWindow/LobbyScene.h"

#include "engine/Clock.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/SpriteFrames.h"
#include "messages/Session.pb.h"
#include "state/FunctionOpen.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/RedDots.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/DeviceGrade.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/IWindow.h"
#include "ui/Sounds.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

enum Effects {
    kArenaPulse = 3006,
    kBossWaits = 1026,
    kBossRuns = 1115,
    kLetterWaits = 1103,
    kNoMail = 1104,
    kLotteryShines = 1086,
    kSuitesShine = 3049,
};
enum TextId { kNoTeamBoss = 222, kToGo = 373, kBossIsHere = 374 };
constexpr int kPulseLevel = 40;  // from here on nobody has to be led to the arena
const char* const kDoubleRewards = "ql_resource/image/marketactivity/icon_shuangbei02.png";
const Vec2 kCentre{-1, -1}, kCorner{0, 0};

// On devices that draw everything the layers move at different speeds: how far each goes against the ground
// while the scene scrolls from end to end. Those before the ground hurry, the far ones lag.
constexpr float kLayerWays[] = {0, -425, -278, -400, -323, -260, -70, -264, -118, 174, 350, 40, 233, 448};
// Layers from this index on have no entry in the table, and tick() does not move them.
constexpr size_t kStillLayer = std::size(kLayerWays);

// Where this is false load() leaves m_layers unfilled, so tick() finds nothing to shift, and
// placeBuildings() positions the buildings itself.
bool hasMovingLayers() {
    return UtilityHelpFunction::getOptimizeGrade() > 1;
}

float sceneWidth() {
    return hasMovingLayers() ? 2025 : 2040;
}

// What the buildings do

template <Place place>
void go() {
    // The place is a template argument so that each instance fits Row::open, which takes none.
    enterIfOpen(place);
}

// A tutorial has pointed at the building.
template <Place place>
void goGuided() {
    // If the place is closed the tutorial stays at its step, because Next() is not reached.
    if (!isOpenOrTell(place)) return;
    enter(place);
    GuideSystem::m_pMySelf->Next();
}

void openShops() {
    IWindow::PushEvent(EventId::kShowShopChoice);
}

void openRanking() {
    IWindow::PushEvent(EventId::kShowRanking);
}

}  // namespace

void LobbyScene::openTeamBoss() {
    // Two refusals one after the other: the function may still be closed for this player, or it is
    // open but the activity is not running. The request is sent after both have been passed.
    if (!isOpenOrTell(Place::TeamBoss)) return;
    if (!teamBoss().m_bActivityOpen) return WidgetTip::ShowTip(kNoTeamBoss);
    CS21003 state;
    state.set_reqtype(0);
    sendQuietly(state);
    enter(Place::TeamBoss);
}

// The buildings, in the order in which they are bound. A lock hangs before one as long as none of its
// functions is open.
struct LobbyScene::Row {
    Building which;
    const char* name;
    void (*open)();
    int normalEffect, pressedEffect;
    Vec2 place;                  // of all effects
    // Null means that the building is open from the start.
    const char* lock = nullptr;  // its picture
    // Ids for isFunctionOpen(). A row with a lock needs at least one, or it would stay closed for
    // good.
    std::vector<int> functions = {};
    // An additional effect while the building is open; 0 for none.
    int decoration = 0;

    bool isOpen() const {
        // One open function is enough: the expeditions are unlocked by the first of 29, 31, 30, 42
        // and 41.
        return !lock || std::any_of(functions.begin(), functions.end(), UtilityHelpFunction::isFunctionOpen);
    }
};
// kAllFunctions has to stand before kExpeditions, because decorate() copies the label of the
// former to the latter. Both lead to the same place.
const LobbyScene::Row LobbyScene::kRows[] = {
    {kAllFunctions, "lobby/scene/1/allFunctions", goGuided<Place::AllFunctions>, 1160, 0, kCentre},
    {kTowerDefence, "lobby/scene/1/pve", go<Place::TowerDefence>, 1219, 1220, kCentre, "boss", {13}, 1090},
    {kExpeditions,
     "lobby/scene/1/journey",
     goGuided<Place::AllFunctions>,
     1217,
     1218,
     kCentre,
     "zhanyi",
     {29, 31, 30, 42, 41},
     1087},
    {kLottery, "lobby/scene/1/lottery", go<Place::Lottery>, 1129, 0, kCentre},
    {kTrials,
     "lobby/scene/1/shop",
     goGuided<Place::Trials>,
     1209,
     1210,
     kCentre,
     "richangshilian",
     {14, 15, 16, 17},
     1089},
    {kShops, "lobby/scene/jingjichang/rank", openShops, 1221, 1222, kCorner},
    {kArena,
     "lobby/scene/1/arena",
     goGuided<Place::ArenaMenu>,
     1223,
     1224,
     kCorner,
     "jingjichang",
     {19, 43},
     1088},
    {kRanking, "lobby/scene/1/rank", openRanking, 1213, 1214, kCorner},
    {kCorps, "lobby/scene/4/kuafuzhan", goGuided<Place::Corps>, 1211, 1212, kCorner, "kuafuzhan", {28}, 1236},
    {kWays, "lobby/scene/1/wanfa", [] {}, 0, 0, kCentre},
    {kTeamBoss, "lobby/scene/6/huodong", openTeamBoss, 1225, 1226, kCorner, "huodong", {18}},
    {kMail, "lobby/scene/1/mail", go<Place::Mail>, 1227, 1228, kCentre},
};

// Building it

void LobbyScene::load(Widget* root, int scrollX) {
    setRoot(root);
    // Index 0 is left out here and in tick(); it is the ground against which the others move.
    if (hasMovingLayers())
        for (size_t i = 1; i < m_layers.size(); i++)
            m_layers[i] = find(numbered("lobby/scene/", int(i)));
    m_scroll = find<ScrollView>("lobby/scene/scrollnode");
    m_scroll->setInnerPosition({float(scrollX), 0});
    // Puts the layers where the restored scroll position wants them before the first frame is
    // drawn.
    tick();
    addTrees();
}

void LobbyScene::addTrees() {
    // The trees come in three versions: animated above grade 2, a still picture at grade 2 and
    // none below.
    if (UtilityHelpFunction::getOptimizeGrade() > 2) {
        Widget* trees = find("lobby/scene/5/bg");
        trees->addChild(CreateEffectEx(1139, 2, {}));
        CreateEffectNode(1085, 2, trees, trees->getMiddle() + Vec2(190, 0));
    } else if (UtilityHelpFunction::getOptimizeGrade() == 2) {
        SpriteFrames::get().add("ql_resource/ui/lobby/lobbytree.plist");
        Sprite* tree = Sprite::createWithFrame("shu-2.png");
        if (!tree) return;
        tree->setScale(5 / 3.f);
        tree->setAnchorPoint({0, 0});
        tree->setPosition(1000, 202);
        find("lobby/scene/5/bg")->addChild(tree);
    }
}

void LobbyScene::addEffects() {
    if (UtilityHelpFunction::getOptimizeGrade() < 3) return;
    const std::pair<const char*, int> effects[] = {
        {"lobby/scene/8/bg", 1084}, {"lobby/scene/14/bg", 1137}, {"lobby/scene/4/bg", 1105}};
    for (auto [layer, effect] : effects)
        CreateEffectNode(effect, 0, find(layer));
}

void LobbyScene::addBuildings() {
    // Has to come before the loop: bind() looks up its widgets by name and must find the new
    // buildings, not the placeholders.
    placeBuildings();
    for (const Row& row : kRows)
        bind(row);
}

// The buildings have a layout of their own. Each takes the place of the widget with its name in the scene.
// Where the layers move it keeps its own place on them.
void LobbyScene::placeBuildings() {
    const char* const file = "ql_resource/ui/lobby_Building.LayoutJson";
    int64_t start = Clock::microseconds();
    // Holds the layout while its children move out; what found no place in the scene is released
    // with it.
    Ref<Widget> layout(layout::load(file));
    log("load and analysis json file: %s cost time: %f", "Build",
        double(Clock::microseconds() - start) / 1e6);
    if (!layout) return;
    for (const Ref<Node>& building : layout->getAddedChildren()) {
        std::string name = building->getName();
        // The names in the layout are two characters longer than those in the scene, so "arena_1"
        // would look for "arena". The minimum keeps a name shorter than that from making the
        // unsigned length wrap around.
        name.resize(name.size() - std::min<size_t>(name.size(), 2));
        Widget* placeholder = Form(m_scroll).findIfThere(name);
        if (!placeholder) {
            log("the lobby has no place for %s", name.c_str());
            continue;
        }
        Node* parent = placeholder->getParent();
        Vec2 position = placeholder->getPosition();
        placeholder->removeFromParent();
        // The Ref in the list of children keeps the building alive between leaving the layout and
        // joining the scene.
        building->removeFromParent(false);
        building->setName(name);
        if (!hasMovingLayers()) building->setPosition(position);
        parent->addChild(building, 3);
    }
}

void LobbyScene::bind(const Row& row) {
    const Building which = row.which;
    // The plate of the shops lies under another path than their button; for the rest it is found
    // below the button's own name.
    const std::string plate =
        which == kShops ? "lobby/scene/1/jingjichang/label/bg" : std::string(row.name) + "/label/bg";
    ButtonItem& building = m_buildings[which];
    building.button = find(row.name);
    building.labelPlate = find(plate);
    std::vector<Ref<Node>> words = building.labelPlate->getAddedChildren();
    // Null if the plate is empty or its first child is no text, so every use has to test it.
    building.labelText = words.empty() ? nullptr : dynamic_cast<Text*>(words[0].get());
    if (building.labelText) building.labelText->setLocalZ(1);
    building.hidesWhenPressed = which == kTeamBoss || which == kWays;
    // The button merely catches touches; what the player sees comes from the effects and the
    // label.
    building.button->setOpacity(0);
    building.button->setTouchEnabled(true);
    // The handler keeps a pointer to this scene, which therefore has to live as long as the button
    // can be touched.
    building.button->setTouchHandler([this, which, open = row.open](Widget*, TouchPhase phase) {
        touch(which, phase);
        if (phase == TouchPhase::Ended) open();
    });
    // These two stay hidden and get no effects, but they are entered in m_buildings all the same:
    // the expeditions borrow the label text of kAllFunctions.
    if (which == kWays || which == kAllFunctions) {
        building.button->setVisible(false);
        building.labelPlate->setVisible(false);
        return;
    }
    decorate(row);
}

void LobbyScene::decorate(const Row& row) {
    ButtonItem& building = m_buildings[row.which];
    building.addLabelOn();
    if (row.which == kTowerDefence || row.which == kArena) {
        Size plate = building.labelPlate->getContentSize();
        if (ImageView* mark = ImageView::create(kDoubleRewards)) {
            building.doubleMark = mark;
            // On a plate of 100 by 30 a mark 20 high goes to (50, 37). With its anchor in the
            // middle it starts at 27 and overlaps the plate by 3.
            mark->setPosition(plate.width / 2, mark->getContentSize().height / 2 + plate.height - 3);
            building.labelPlate->addChild(mark);
        }
    }
    if (row.which == kExpeditions) {
        const Text* name = m_buildings[kAllFunctions].labelText;
        if (name && building.labelText) building.labelText->setString(name->getString());
    }
    // A row without a lock counts as open, so row.lock cannot be null in the other branch.
    if (row.isOpen())
        enliven(row);
    else
        building.addBuildMask("ql_resource/image/buildingMask/" + std::string(row.lock) + ".png");
}

// What moves on an open one.
void LobbyScene::enliven(const Row& row) {
    ButtonItem& building = m_buildings[row.which];
    building.applyBtnEffect(row.normalEffect, row.pressedEffect, row.place);
    if (row.decoration) building.addEffect(row.decoration, row.place);
    if (row.which == kLottery) {
        // For the lottery this effect is feedback to a touch: touch() shows it while the building
        // is pressed.
        if (building.normalEffect) building.normalEffect->setVisible(false);
        m_lotterySuitEffect = building.addEffect(kSuitesShine);
        m_lotteryEffect = building.addEffect(kLotteryShines);
        // The ordinary shine is the one to start with, until remind() chooses between the two.
        if (m_lotterySuitEffect) m_lotterySuitEffect->setVisible(false);
    } else if (row.which == kTeamBoss) {
        setShown("lobby/scene/6/huodong/show/bg", true);
        // Starts out as waiting; remind() exchanges it when the match state differs from
        // m_bossRunsShown.
        m_bossEffect = building.addEffect(kBossWaits, row.place);
    } else if (row.which == kMail) {
        m_mailEffect = building.addEffect(kNoMail);
    }
}

// The player has risen while he was in the town.
void LobbyScene::unlock() {
    for (const Row& row : kRows) {
        ButtonItem& building = m_buildings[row.which];
        // The test for the mask keeps buildings that are already open from getting their effects a
        // second time, so this may run with every reminder.
        if (!building.masked || !row.isOpen()) continue;
        building.removeBuildMask();
        enliven(row);
    }
}

void LobbyScene::touch(Building which, TouchPhase phase) {
    // kAllFunctions is invisible, so a touch on it shows on the expeditions.
    const ButtonItem& touched = m_buildings[which == kAllFunctions ? kExpeditions : which];
    // Any phase but the first counts as letting go, so a finger that starts to move also releases
    // the building.
    const bool isPressed = phase == TouchPhase::Began;
    if (isPressed) playClickSound();
    // The lottery does without showPressed(): it shrinks to 0.97 and lights its effect and name
    // while pressed.
    if (which != kLottery) return touched.showPressed(isPressed);
    touched.button->setScale(isPressed ? 0.97f : 1);
    if (touched.normalEffect) touched.normalEffect->setVisible(isPressed);
    touched.lightName(isPressed);
}

// Every frame

int LobbyScene::scrollX() const {
    // Negative once the town is scrolled, and load() takes it back in the same form.
    return int(m_scroll->getInnerPosition().x);
}

void LobbyScene::jumpTo(int guideId) {
    const GuidePositionData* place = TDataManager<GuidePositionData>::m_pMySelf->GetDataByID(guideId);
    // -1 means no jump, be it because the row is missing or because the table says so. Other
    // values are distances from the left edge and change sign below: 700 becomes an inner position
    // of -700.
    float x = !place ? -1 : hasMovingLayers() ? place->m_fX : place->m_fXSlowDevice;
    if (m_scroll && x != -1) m_scroll->setInnerPosition({-x, 0});
}

void LobbyScene::tick() {
    const float x = m_scroll->getInnerPosition().x;
    // Halfway along a width of 2025 the factor is 0.5, and layer 1 with its way of -425 stands at
    // -212.5.
    for (size_t i = 1; i < kStillLayer; i++)
        if (m_layers[i]) m_layers[i]->setPositionX(-x / sceneWidth() * kLayerWays[i]);
    springBack();

    // While a tutorial runs, the buildings stay where they are.
    const bool isFree = !GuideSystem::m_pMySelf->IsGuiding();
    m_scroll->setTouchEnabled(isFree);
    m_scroll->getInnerContainer()->setTouchEnabled(isFree);
    for (const ButtonItem& building : m_buildings)
        if (building.button) building.button->setPassTouchesToParents(isFree);
}

// There is more at both ends than the player should see.
void LobbyScene::springBack() {
    constexpr float kFirst = 360, kLast = 100, kSeconds = 0.1f;
    m_sinceSpring += TimeSystem::m_pMySelf->GetLastTickTime();
    const float x = m_scroll->getInnerPosition().x;
    // With moving layers the view is kept between 360 and 1925. At an inner position of -200 the
    // nearest allowed place is 360, so the scene scrolls there.
    const float place = std::clamp(-x, kFirst, sceneWidth() - kLast);
    // Nothing happens within one unit of the goal or while a finger holds the scene. The time
    // since the last spring keeps the short scroll from being started anew in each frame.
    if (std::abs(place + x) <= 1 || m_scroll->isPressed() || m_scroll->isDragging() ||
        m_sinceSpring <= kSeconds)
        return;
    const float way = m_scroll->getInnerSize().width - m_scroll->getContentSize().width;
    // The larger of the two as divisor keeps the percentage at 100 or below, and it cannot be zero
    // because place is at least 360. A way of 1500 and a place of 360 give 24 percent.
    m_scroll->scrollToPercent(place / std::max(way, place) * 100, kSeconds);
    m_sinceSpring = 0;
}

void LobbyScene::tickBuildings() {
    showBossTime();
    setDot("lobby/tishi/lottery", RedDot::Lottery);
    setDot("lobby/tishi/arena", RedDot::Arena);

    const ButtonItem& arena = m_buildings[kArena];
    // Whatever is added after this line no longer runs for players from level 40 on.
    if (localPlayer().GetPlayerLevel() >= kPulseLevel) return;
    // At 60 frames per second each 300th call gets through. The counter stands first in the
    // condition so that it also advances while the arena is locked.
    if (++m_arenaFrame % (5 * TimeSystem::GetFPS()) != 0 || arena.masked || !arena.normalEffect) return;
    if (Node* pulse = CreateEffectNode(kArenaPulse, 0, arena.normalEffect))
        pulse->runAction(sequence({delay(5), removeSelf()}));
}

void LobbyScene::showBossTime() {
    const int64_t left = teamBoss().m_llNextMonsterStartTime / 1000 - TimeSystem::GetCurrentSecond();
    const bool isComing = left > 0 && !teamBoss().m_bInMatch;
    setText("lobby/scene/6/huodong/showLabel",
            isComing ? utility::time::to_format_time(int(left), "hh:mm:ss") + langText(kToGo)
                     : langText(kBossIsHere));
    // The difference stays 0 for a whole second of ticks; m_bossRunsShown, which remind() sets
    // once the building is open, ends the repetition.
    if (left != 0 || m_bossRunsShown) return;
    // Set before the event is pushed, since remind() reads it to choose the effect.
    teamBoss().m_bInMatch = true;
    IWindow::PushEvent(EventId::kRemindersChanged);
}

// What the player's state says

void LobbyScene::remind() {
    // Comes first because the rest asks for masks: a building that has just opened gets its boss
    // effect or its dot in the same call.
    unlock();
    const bool bossRuns = teamBoss().m_bInMatch;
    if (UtilityHelpFunction::isFunctionOpen(FunctionId::TeamBoss) && !m_buildings[kTeamBoss].masked &&
        bossRuns != m_bossRunsShown) {
        // Remembered so that the effect is exchanged on a change alone; while the building is
        // locked the old value stays and the change is caught up on later.
        m_bossRunsShown = bossRuns;
        replace(m_bossEffect, m_buildings[kTeamBoss], bossRuns ? kBossRuns : kBossWaits, kCorner);
    }

    setDot("lobby/scene/1/jingjichang/tishi", RedDot::Shops);
    setDot("lobby/tishi/allFunctions", RedDot::Expeditions);
    setDot("lobby/tishi/zhanyi", RedDot::Expeditions);
    const std::tuple<const char*, RedDot, Building> behindLocks[] = {
        {"lobby/tishi/towerdefence", RedDot::TowerDefence, kTowerDefence},
        {"lobby/scene/1/shop/node/tishi", RedDot::Trials, kTrials},
        {"lobby/scene/1/kuafuzhan/tishi", RedDot::Corps, kCorps},
    };
    for (auto [widget, dot, building] : behindLocks) {
        // A locked building shows no dot, even if there is something to do behind the lock.
        if (m_buildings[building].masked)
            setShown(widget, false);
        else
            setDot(widget, dot);
    }

    const PB_ActStrongView& doubled = localPlayer().getPbActStrongView();
    const std::pair<Node*, bool> signs[] = {
        {m_buildings[kTowerDefence].doubleMark, doubled.istdspar()},
        {m_buildings[kArena].doubleMark, doubled.isarena()},
        {m_lotteryEffect, !doubled.isuit()},
        {m_lotterySuitEffect, doubled.isuit()},
    };
    // Signs are null where a picture or an effect was not created.
    for (auto [sign, isShown] : signs)
        if (sign) sign->setVisible(isShown);
}

void LobbyScene::showMail(bool isUnread) {
    replace(m_mailEffect, m_buildings[kMail], isUnread ? kLetterWaits : kNoMail, kCentre);
    setShown("lobby/tishi/mail", isUnread);
}

// The pointer is passed by reference so that the caller's member follows the exchange. Without a
// button it becomes null instead of pointing at the node just removed.
void LobbyScene::replace(Node*& effect, const ButtonItem& building, int effectId, Vec2 position) {
    if (effect) effect->removeFromParent();
    effect = building.button ? building.addEffect(effectId, position) : nullptr;
}
